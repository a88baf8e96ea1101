/*
 * Turns text into tables and reports what fails. A null document is logged by Parse and still
 * handed on, whereupon ResetData throws for it. Parse2Table and ReadRows catch such errors, while
 * a plain loop over FileRows passes them on.
 */
#include "client/config/json/JsonManager.h"

#include "engine/base/Files.h"
#include "engine/log/Log.h"

std::optional<ConfigTable> JsonManager::Parse2Table(std::string_view text) {
    try {
        ConfigTable table;
        table.ResetData(Parse(text));
        return table;
    } catch (const std::exception& error) {
        Log::Exception(error.what());
        return std::nullopt;
    }
}

ConfigRows::Iterator JsonManager::FileRows::begin() const {
    // Static, because the iterator keeps a pointer to the table after begin returns.
    static ConfigTable table;
    table.ResetData(Parse(m_Text));
    return table.Iterate().begin();
}

bool JsonManager::ReadRows(std::string_view table, std::string text, const std::function<void(const ConfigRow&)>& read) {
    int good = 0;
    try {
        for (const ConfigRow& row : ParseConfigRows(std::move(text))) {
            read(row);
            // Counted after `read`, so if the third row throws, the log names row 2 as the last
            // good one.
            ++good;
        }
        return true;
    } catch (const std::exception& error) {
        Log::Error("The table " + std::string(table) + " can't be read behind its row " + ToText(good) + ": " + error.what());
        return false;
    }
}

Json JsonManager::Parse(std::string_view text) {
    Json json = Json::Parse(text);
    if (json.IsNull())
        LogNothing();
    return json;
}

void JsonManager::LogNothing() { Log::Error("Json.Deserialize出错，得到null，请检查配置格式！！"); }

std::string JsonManager::ReadFile(const std::string& path) { return Files::ReadBytes(path); }

void JsonManager::LogFailure(const std::string& path, const std::exception& error) {
    Log::Error(path);
    Log::Exception(error.what());
}
