/*
 * Looks up cells by column name for one row of a table. A row either holds the whole table's
 * columns and picks the element at its index, or has cells of its own that were added singly.
 * Reading, testing and adding all go through the same lookup.
 */
#include "client/config/json/ConfigRow.h"

#include "engine/base/Errors.h"
#include "engine/log/Log.h"

const Json* ConfigRow::Find(std::string_view column) const {
    if (const Json* cells = m_Columns.Find(column))
        return &(*cells)[m_Index];
    return m_Added.Find(column);
}

const Json& ConfigRow::operator[](std::string_view column) const {
    // Static, because the caller gets a reference that must outlive this call.
    static const Json none;
    const Json* const cell = Find(column);
    return cell ? *cell : none;
}

int ConfigRow::GetInt(std::string_view column) const { return ToInt32((*this)[column]); }

std::optional<std::vector<Json>> ConfigRow::GetList(std::string_view column) const {
    const auto elements = Get<std::span<const Json>>(column);
    if (!elements) {
        Log::Error(std::string(column) + " Can't convert to array.");
        return std::nullopt;
    }
    return std::vector<Json>(elements->begin(), elements->end());
}

bool ConfigRow::Contains(std::string_view column) const { return Find(column); }

void ConfigRow::Add(std::string_view column, Json value) {
    if (Contains(column))
        throw KeyError("The row has a cell \"" + std::string(column) + "\" already.");
    m_Added.Set(column, std::move(value));
}

void ConfigRow::Clear() { *this = {}; }
