#pragma once

#include "engine/math/Vector.h"

#include <map>
#include <memory>
#include <vector>

template <class T> class Class;

// The places of all characters in a battle. Scripts set them; effects, moves and cameras use them and the points between them.
//
// Each side, called a force, has the same number of rows and columns. Its places are numbered from 1, row by row, and column 1 is a
// row's front. A place stays as it was set, also in the next battle: if that has fewer rows or columns, the middles of its rows and sides
// are wrong.
class VantorBattleFormation {
public:
    // Sets how many rows and columns each force has, from 1 to 1000, and the usual distance between attacker and target. Call this
    // before SetFormationPos, which needs the number of columns.
    static void SetFormationSize(int rows, int columns, float defaultDistance);
    static void SetPlayerForce(int force) { s_PlayerForce = force; }
    // Sets where effects with the place SCENE_CENTER appear.
    static void SetSceneCenter(const Vector3& point) { s_SceneCenter = point; }
    static void SetFormationPos(int force, int id, float x, float y, float z);  // sets where a place of a force is in the world

    static int PlayerForce() { return s_PlayerForce; }  // the number of the player's side
    // The usual distance between attacker and target, as set by SetFormationSize.
    static float DefaultDis() { return s_DefaultDis; }
    static const Vector3& SceneCenter() { return s_SceneCenter; }

    // The middle of all places of a force; zero when it has none.
    static Vector3 GetFormationCenterPos(int force);
    // The middle of the row in which a place is. Set all places of the force first, or this throws a KeyError or returns a wrong
    // point.
    static Vector3 GetRowCenter(int force, int id);
    static Vector3 GetColumnFrontPos(int force, int id);  // the place in column 1 of the row in which this place is

    using Ids = std::shared_ptr<std::vector<int>>;
    static Ids GetSameRowIds(int id);  // the numbers of all places in the row of this place
    static Ids GetSameColIds(int id);  // the numbers of all places in the column of this place

private:
    static const Class<VantorBattleFormation> s_Class;

    struct FormationSlot {
        int Column, Row;  // from 1
    };
    using Columns = std::map<int, std::map<int, Vector3>>;  // by column, then by row

    static FormationSlot IdToSlot(int id);
    static int SlotToId(FormationSlot slot);
    static const Columns& ColumnsOf(int force);
    static const Vector3& PositionIn(const Columns& columns, int column, int row);

    static inline std::map<int, Columns> SlotPositions;
    static inline int RowCount = 2, ColumnCount = 2;
    static inline float s_DefaultDis = 0;
    static inline int s_PlayerForce = 0;
    static inline Vector3 s_SceneCenter;
    static inline Ids SameRowIdBuffer = std::make_shared<std::vector<int>>(ColumnCount);
    static inline Ids SameColIdBuffer = std::make_shared<std::vector<int>>(RowCount);
};
