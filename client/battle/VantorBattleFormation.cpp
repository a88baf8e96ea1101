/*
 * Keeps the world position of each place in nested maps, by force, then column, then row, and
 * works out middles and neighbours from them. Callers name a place by one number, which IdToSlot
 * splits into column and row and SlotToId puts together again. Both depend on the present
 * ColumnCount, so the size has to be set before places are stored or asked for. The size and the
 * positions are static and shared by the whole game.
 */
#include "client/battle/VantorBattleFormation.h"

#include "engine/base/Errors.h"
#include "engine/object/Class.h"

#include <cstdint>
#include <string>

void VantorBattleFormation::SetFormationSize(int rows, int columns, float defaultDistance) {
    constexpr int Most = 1000;
    // Checked before anything is assigned, so a refused size leaves the old one in force. At least
    // one column is needed because IdToSlot divides by ColumnCount.
    if (rows < 1 || rows > Most || columns < 1 || columns > Most)
        throw RangeError("A formation has from 1 to " + std::to_string(Most) + " rows and columns.");
    RowCount = rows;
    ColumnCount = columns;
    s_DefaultDis = defaultDistance;
    // New lists instead of resized ones: a list that a caller still holds from before keeps its
    // numbers. A row has one place per column, hence the crossed sizes.
    SameRowIdBuffer = std::make_shared<std::vector<int>>(columns);
    SameColIdBuffer = std::make_shared<std::vector<int>>(rows);
}

void VantorBattleFormation::SetFormationPos(int force, int id, float x, float y, float z) {
    const FormationSlot slot = IdToSlot(id);
    // Creates the force, column and row as needed, and overwrites a place that was set before.
    SlotPositions[force][slot.Column][slot.Row] = {x, y, z};
}

Vector3 VantorBattleFormation::GetFormationCenterPos(int force) {
    const auto columns = SlotPositions.find(force);
    if (columns == SlotPositions.end())
        return {};
    Vector3 sum;
    int count = 0;
    for (const auto& [column, rows] : columns->second)
        for (const auto& [row, position] : rows) {
            sum += position;
            ++count;
        }
    // The count can't be 0 here, as a force gets its entry only together with a first position.
    // Only places that were set count, not RowCount times ColumnCount.
    return sum / static_cast<float>(count);
}

Vector3 VantorBattleFormation::GetRowCenter(int force, int id) {
    const Columns& columns = ColumnsOf(force);
    const int row = IdToSlot(id).Row;
    Vector3 sum;
    for (const auto& [column, rows] : columns)
        sum += PositionIn(columns, column, row);
    // With three columns at x = 0, 2 and 4, this gives 6 / 3 = 2. The sum runs over the stored
    // columns but is divided by ColumnCount, so both have to agree.
    return sum / static_cast<float>(ColumnCount);
}

Vector3 VantorBattleFormation::GetColumnFrontPos(int force, int id) { return PositionIn(ColumnsOf(force), 1, IdToSlot(id).Row); }

// Fills and returns one shared list, which the next call overwrites: copy the numbers to keep
// them. With 3 columns, place 5 gives 4, 5, 6.
VantorBattleFormation::Ids VantorBattleFormation::GetSameRowIds(int id) {
    const int row = IdToSlot(id).Row;
    SameRowIdBuffer->resize(ColumnCount);  // scripts have this list, too, and may change its size
    for (int column = 1; column <= ColumnCount; ++column)
        (*SameRowIdBuffer)[column - 1] = SlotToId({column, row});
    return SameRowIdBuffer;
}

// Shares its list between calls like GetSameRowIds. With 2 rows and 3 columns, place 5 gives 2, 5.
VantorBattleFormation::Ids VantorBattleFormation::GetSameColIds(int id) {
    const int column = IdToSlot(id).Column;
    SameColIdBuffer->resize(RowCount);
    for (int row = 1; row <= RowCount; ++row)
        (*SameColIdBuffer)[row - 1] = SlotToId({column, row});
    return SameColIdBuffer;
}

// With 3 columns, 5 has rest 2 and becomes column 2, row 1 + 1 = 2. 6 has rest 0, which means the
// last column, 3, and its row is 6 / 3 = 2 with nothing added.
VantorBattleFormation::FormationSlot VantorBattleFormation::IdToSlot(int id) {
    const int rest = id % ColumnCount;
    return {rest == 0 ? ColumnCount : rest, id / ColumnCount + (rest > 0)};
}

// The reverse of IdToSlot: column 3, row 2 of 3 columns is (2 - 1) * 3 + 3 = 6. The 64-bit 1 keeps
// the product from overflowing an int for very large ids.
int VantorBattleFormation::SlotToId(FormationSlot slot) {
    return static_cast<int>((slot.Row - std::int64_t{1}) * ColumnCount + slot.Column);
}

// Throws for an unknown force, where GetFormationCenterPos returns zero. Using find instead of []
// avoids creating an empty force just by asking.
const VantorBattleFormation::Columns& VantorBattleFormation::ColumnsOf(int force) {
    const auto columns = SlotPositions.find(force);
    if (columns == SlotPositions.end())
        throw KeyError("Force " + std::to_string(force) + " has no places yet.");
    return columns->second;
}

const Vector3& VantorBattleFormation::PositionIn(const Columns& columns, int column, int row) {
    if (const auto rows = columns.find(column); rows != columns.end())
        if (const auto position = rows->second.find(row); position != rows->second.end())
            return position->second;
    throw KeyError("Nobody has said where column " + std::to_string(column) + " of row " + std::to_string(row) + " is.");
}

const Class<VantorBattleFormation> VantorBattleFormation::s_Class("VantorBattleFormation", [](Builder<VantorBattleFormation>& c) {
    c.Function("SetSceneCenter", &VantorBattleFormation::SetSceneCenter);
    c.Function("SetFormationSize", &VantorBattleFormation::SetFormationSize);
    c.Function("SetPlayerForce", &VantorBattleFormation::SetPlayerForce);
    c.Function("SetFormationPos", &VantorBattleFormation::SetFormationPos);
    c.Function("GetFormationCenterPos", &VantorBattleFormation::GetFormationCenterPos);
    c.Function("GetColumnFrontPos", &VantorBattleFormation::GetColumnFrontPos);
    c.Function("GetRowCenter", &VantorBattleFormation::GetRowCenter);
    c.Function("GetSameRowIds", &VantorBattleFormation::GetSameRowIds);
    c.Function("GetSameColIds", &VantorBattleFormation::GetSameColIds);
    c.Property("PlayerForce", &VantorBattleFormation::PlayerForce);
    c.Property("DefaultDis", &VantorBattleFormation::DefaultDis);
});
