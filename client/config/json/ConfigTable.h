#pragma once

#include "client/config/json/ConfigRow.h"
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"

#include <cstddef>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>

class ConfigRows;

// A table of the game's content, column by column as its file has it:
//
//     {"id": [1, 2], "name": ["Sproutling", "Pebblet"], "skills": [[3, 4], []]}
//
// All rows are shown through one ConfigRow.
class ConfigTable {
public:
    static constexpr std::string_view IdKey = "id";

    // Replaces the table's content. Returns false and logs an error when there is no id column. Throws TypeError when
    // `columns` isn't an object of lists.
    bool ResetData(Json columns);

    int Count() const { return static_cast<int>(m_Ids.Count()); }
    int IndexOf(int id) const;  // of two rows with the same id the later one; -1: none
    int GetId(int index) const;  // 0 for a row that isn't there; throws TypeError when the table has no id column

    // Both set the table's ConfigRow to another row, and return it. UseRow returns null when there is no such id. UseRowByIndex throws
    // RangeError when a column has no cell there.
    ConfigRow* UseRow(int id);
    ConfigRow& UseRowByIndex(int index);

    // Like UseRow and UseRowByIndex, but return copies, which can be kept.
    using Row = OrderedMap<std::string, Json>;
    std::optional<Row> GetRow(int id) const;
    Row GetRowByIndex(int index) const;

    // All rows in turn: for (const ConfigRow& row : table.Iterate()).
    ConfigRows Iterate();

private:
    const Json& CellAt(const JsonMember& column, int index) const;

    Json m_Columns;
    Json m_Ids;
    int m_CompleteRows = 0;  // how many rows have a cell in every column
    ConfigRow m_SharedRow;
};

// The rows of a table, for use in a loop. Each step changes the table's ConfigRow to the next row.
class ConfigRows {
public:
    explicit ConfigRows(ConfigTable& table) : m_Table(&table) {}

    class Iterator {
    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = ConfigRow;
        using difference_type = std::ptrdiff_t;

        explicit Iterator(ConfigTable& table) : m_Table(&table), m_Count(table.Count()) { Show(); }
        ConfigRow& operator*() const { return *m_Row; }
        ConfigRow* operator->() const { return m_Row; }
        Iterator& operator++() {
            ++m_Index;
            Show();
            return *this;
        }
        void operator++(int) { ++*this; }
        bool operator==(std::default_sentinel_t) const { return m_Index >= m_Count; }

    private:
        void Show() {
            if (m_Index < m_Count)
                m_Row = &m_Table->UseRowByIndex(m_Index);
        }

        ConfigTable* m_Table;
        ConfigRow* m_Row = nullptr;
        int m_Index = 0;
        int m_Count;
    };

    Iterator begin() const { return Iterator(*m_Table); }
    std::default_sentinel_t end() const { return {}; }

private:
    ConfigTable* m_Table;
};
