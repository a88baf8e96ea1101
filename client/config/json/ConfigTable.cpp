/*
 * Keeps a table as columns and shows its rows through one shared row object. ResetData must come
 * first: it stores the columns, the id list and the number of complete rows, on which the other
 * methods rely. Lookups by id turn the id into an index and then go on as lookups by index. The
 * Use methods redirect the shared row, whereas the Get methods build separate maps.
 */
#include "client/config/json/ConfigTable.h"

#include "engine/base/Errors.h"
#include "engine/log/Log.h"

#include <algorithm>
#include <climits>

bool ConfigTable::ResetData(Json columns) {
    *this = {};
    int completeRows = INT_MAX;
    // The shortest column sets the limit: with three ids and two names it is 2, so index 2 takes
    // the checked path in UseRowByIndex.
    for (const JsonMember& column : JsonValue::MembersOf(columns))
        completeRows = std::min(completeRows, static_cast<int>(JsonValue::ElementsOf(column.Value).size()));
    m_Columns = std::move(columns);
    m_CompleteRows = completeRows;
    m_Ids = m_Columns[IdKey];
    if (m_Ids.IsArray())
        return true;
    Log::Error("数据表中没有id列！！");
    return false;
}

int ConfigTable::IndexOf(int id) const {
    const std::span<const Json> ids = m_Ids.Elements();
    // Going backwards finds the later duplicate: in [5, 7, 5], id 5 gives 2.
    for (int i = Count() - 1; i >= 0; --i)
        if (ids[static_cast<std::size_t>(i)].Integer() == id)
            return i;
    return -1;
}

int ConfigTable::GetId(int index) const {
    if (index < 0)
        return 0;
    if (m_Ids.IsNull())
        throw TypeError("The table has no id column.");
    return ToInt32(m_Ids[index]);
}

ConfigRow* ConfigTable::UseRow(int id) {
    const int index = IndexOf(id);
    return index < 0 ? nullptr : &UseRowByIndex(index);
}

ConfigRow& ConfigTable::UseRowByIndex(int index) {
    if (index < 0 || index >= m_CompleteRows) {
        // CellAt throws at the first column that has no such cell. The row then has the cells of the columns before it.
        m_SharedRow.Clear();
        for (const JsonMember& column : JsonValue::MembersOf(m_Columns))
            m_SharedRow.Add(column.Name, CellAt(column, index));
        return m_SharedRow;
    }
    // The columns are copied into the row only when it is new or has added cells, which would
    // otherwise show up in the next row too. A plain step changes just the index.
    if (m_SharedRow.m_Columns.IsNull() || !m_SharedRow.m_Added.IsNull()) {
        m_SharedRow.Clear();
        m_SharedRow.m_Columns = m_Columns;
    }
    m_SharedRow.m_Index = static_cast<std::size_t>(index);
    return m_SharedRow;
}

std::optional<ConfigTable::Row> ConfigTable::GetRow(int id) const {
    const int index = IndexOf(id);
    if (index < 0)
        return std::nullopt;
    return GetRowByIndex(index);
}

ConfigTable::Row ConfigTable::GetRowByIndex(int index) const {
    Row row;
    for (const JsonMember& column : JsonValue::MembersOf(m_Columns))
        row.try_emplace(column.Name, CellAt(column, index));
    return row;
}

ConfigRows ConfigTable::Iterate() { return ConfigRows(*this); }

const Json& ConfigTable::CellAt(const JsonMember& column, int index) const {
    if (index < 0 || static_cast<std::size_t>(index) >= column.Value.Count())
        throw RangeError("The column \"" + column.Name + "\" has no row " + ToText(index) + ".");
    return column.Value[index];
}
