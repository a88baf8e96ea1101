#pragma once

#include "client/config/json/ConfigTable.h"
#include "client/config/json/JsonValue.h"

#include <exception>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

// Where the client reads and writes JSON. Bytes are decoded by their byte-order mark, else as UTF-8.
class JsonManager {
public:
    // Reads a T, which can be any type that JsonValue knows: Deserialize<std::vector<Json>>(text). Returns nothing and
    // logs an error when the text is empty or null. Throws for a text that is no JSON or no T.
    template <class T> static std::optional<T> Deserialize(std::string_view text) { return Read<T>(Json::Parse(text)); }

    // Like Deserialize, but reads an integer that doesn't fit 64 bits as a text, which keeps all its digits: numbers of
    // orders and accounts at other companies may be so long.
    template <class T> static std::optional<T> DeserializeWithDigits(std::string_view text) { return Read<T>(Json::ParseWithDigits(text)); }

    // Reads a T from a file. Returns nothing when anything goes wrong, and logs it.
    template <class T> static std::optional<T> DeserializeFile(const std::string& path) {
        try {
            return Deserialize<T>(ReadFile(path));
        } catch (const std::exception& error) {
            LogFailure(path, error);
            return std::nullopt;
        }
    }

    // Writes a value as JSON, in one line and without spaces.
    template <class T> static std::string Serialize(const T& value) { return JsonValue::Write(value).Write(); }

    // Reads a table that can be kept. Returns nothing and logs an error when the text is no table. A table without an
    // id column has no rows.
    static std::optional<ConfigTable> Parse2Table(std::string_view text);

    // Iterates over the rows of a table that isn't kept. The text is parsed when the loop begins:
    //
    //     for (const ConfigRow& row : JsonManager::ParseConfigRows(text))
    //         m_Names[row.GetInt("id")] = row.Get<std::string>("name").value_or("");
    //
    // All such loops share one table, so they can't be nested. Errors are thrown by the loop, not by ParseConfigRows.
    class FileRows {
    public:
        explicit FileRows(std::string text) : m_Text(std::move(text)) {}
        ConfigRows::Iterator begin() const;
        std::default_sentinel_t end() const { return {}; }

    private:
        std::string m_Text;
    };
    static FileRows ParseConfigRows(std::string text) { return FileRows(std::move(text)); }
    // Calls `read` for each row of a table that the game can do without. The first error ends the loop: it is logged
    // with the table's name, and the result is false. The rows before it were read.
    static bool ReadRows(std::string_view table, std::string text, const std::function<void(const ConfigRow& row)>& read);

private:
    template <class T> static std::optional<T> Read(const Json& json) {
        if (!json.IsNull())
            return JsonValue::Read<T>(json);
        LogNothing();
        return std::nullopt;
    }
    static Json Parse(std::string_view text);
    static void LogNothing();
    static std::string ReadFile(const std::string& path);
    static void LogFailure(const std::string& path, const std::exception& error);
};
