#pragma once

#include "client/config/json/JsonValue.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

// One row of a table: cells by column name. A table has only one, which shows whatever row was asked for last, so
// read it at once and copy what is to be kept.
class ConfigRow {
public:
    // The cell as it is; null when there is none of this name.
    const Json& operator[](std::string_view column) const;
    // Nothing for an absent or empty cell. One of another kind than the one asked for is a TypeError: bool,
    // std::int64_t, double, std::string, std::string_view, Json for any kind, and for lists a span of their elements.
    template <class T> std::optional<T> Get(std::string_view column) const;

    // Whatever can be read as an integer; 0 for an absent or empty cell.
    int GetInt(std::string_view column) const;
    // A copy of a list. An absent or empty cell gives nothing, with an error line.
    std::optional<std::vector<Json>> GetList(std::string_view column) const;

    bool Contains(std::string_view column) const;  // also when the cell is empty
    void Add(std::string_view column, Json value);  // KeyError when there is one already
    void Clear();

private:
    friend class ConfigTable;

    const Json* Find(std::string_view column) const;

    // Showing another row of a table is no more than another number here.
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
