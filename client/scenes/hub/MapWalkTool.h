#pragma once

#include "engine/frame/Routine.h"
#include "engine/object/Ref.h"
#include "engine/script/Callback.h"
#include "engine/tween/Tween.h"

#include <map>
#include <memory>
#include <vector>

class DollControl;
class Manager;

// Moves dolls in straight lines from point to point, regardless of the ground. A walk goes on when its scene is left,
// for as long as its doll exists.
class MapWalkTool : public std::enable_shared_from_this<MapWalkTool> {
public:
    float AniFadeTime = 0.12f;
    float MinTurnaroundTime = 0.2f;  // how many seconds a turn takes; dolls don't turn for a way that takes less time
    float WalkSpeed = 8;

    static Manager* GameMgr();  // runs the walks, which are routines

    void AddDoll(int dollId, DollControl* doll);
    void RemoveDoll(int dollId) { DollById.erase(dollId); }
    DollControl* FindDoll(int dollId) const;  // logs a warning and returns null when the doll wasn't added or was destroyed

    // Moves the doll along these points of the world, three numbers each, and then calls back, also if the doll is destroyed on the
    // way. If the doll is on another walk, that ends at once, and its callback is never called. Without such a doll, does nothing.
    void MovePlayer(int dollId, const std::vector<float>& path, const Callback<void()>& onFinish);

private:
    struct Walk {
        RoutineHandle Run;
        Tween::Handle Move, Turn;
    };

    Routine WalkPath(std::shared_ptr<Walk> walk, int dollId, Ref<DollControl> doll, std::vector<Vector3> waypoints,
                     Callback<void()> onFinish);

    std::map<int, std::shared_ptr<Walk>> WalkById;  // walks under way
    std::map<int, Ref<DollControl>> DollById;
};
