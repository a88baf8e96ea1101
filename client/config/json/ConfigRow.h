#pragma once

#include "client/config/json/JsonValue.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

// One row of a table: cells by column name. A table has only one ConfigRow, which changes to whatever row was asked for
// last: so read it at once, and copy what is to be kept.
class ConfigRow {
public:
    // The cell as it is; null when there is none of this name.
    const Json& operator[](std::string_view column) const;
    // Reads a cell. Returns nothing when it is missing or null. Throws TypeError when it isn't a T: bool, std::int64_t,
    // double, std::string, std::string_view, a span of Json for lists, or Json for any kind.
    template <class T> std::optional<T> Get(std::string_view column) const;

    // Converts a cell with ToInt32: a missing cell and null are 0.
    int GetInt(std::string_view column) const;
    // Returns a copy of a list. For a missing cell or null, returns nothing and logs an error.
    std::optional<std::vector<Json>> GetList(std::string_view column) const;

    bool Contains(std::string_view column) const;  // also when the cell is null
    void Add(std::string_view column, Json value);  // throws KeyError when the row has this column already
    void Clear();

private:
    friend class ConfigTable;

    const Json* Find(std::string_view column) const;

    // The columns of the whole table, and which row is shown: so another row only needs another index.
    Json m_Columns;
    std::size_t m_Index = 0;
    Json m_Added;
};

template <class T> std::optional<T> ConfigRow::Get(std::string_view column) const {
    const Json& cell = (*this)[column];
    if (cell.IsNull())
        return std::nullopt;
    if constexpr (std::is_same_v<T, Json>)
        return cell;
    else if constexpr (std::is_same_v<T, bool>)
        return cell.Bool();
    else if constexpr (std::is_same_v<T, std::int64_t>)
        return cell.Integer();
    else if constexpr (std::is_same_v<T, double>)
        return cell.Real();
    else if constexpr (std::is_same_v<T, std::span<const Json>>)
        return JsonValue::ElementsOf(cell);
    else
        return T(cell.Text());
}
