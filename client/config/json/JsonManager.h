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
    // One value, as anything that JsonValue knows: Deserialize<std::vector<Json>>(text). Nothing, with an error line, when
    // the text holds null or nothing. Throws for a text that is no JSON or no T.
    template <class T> static std::optional<T> Deserialize(std::string_view text) { return Read<T>(Json::Parse(text)); }

    // The same for orders and accounts of others, whose numbers may be longer than 64 bits: such a one is read as a text.
    template <class T> static std::optional<T> DeserializeWithDigits(std::string_view text) { return Read<T>(Json::ParseWithDigits(text)); }

    // Of a whole file. Whatever goes wrong is logged and gives nothing.
    template <class T> static std::optional<T> DeserializeFile(const std::string& path) {
        try {
            return Deserialize<T>(ReadFile(path));
        } catch (const std::exception& error) {
            LogFailure(path, error);
            return std::nullopt;
        }
    }

    // In one line, without spaces.
    template <class T> static std::string Serialize(const T& value) { return JsonValue::Write(value).Write(); }

    // A table to keep. What is no table is logged and gives nothing; one without ids is a table without rows.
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
    // Calls `read` for each row of a table that the game can do without. The first error ends this: it is logged with the table's name,
    // and the result is false. The rows before it count.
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
