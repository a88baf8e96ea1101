#pragma once

#include "client/config/json/JsonManager.h"
#include "engine/device/Preferences.h"

#include <optional>
#include <string_view>

// Stored preferences that hold any value, as JSON, or the time at which something happened.
class PlayerPrefsX {
public:
    template <class T> static void Set(std::string_view key, const T& value) { Preferences::SetText(key, JsonManager::Serialize(value)); }
    // Returns nothing when there is no such key, or its text is empty or null. Throws when the text can't be read. Scripts get a
    // stored table as a Json, not as a table.
    template <class T = Json> static std::optional<T> Get(std::string_view key) {
        if (!Preferences::Has(key))
            return std::nullopt;
        return JsonManager::Deserialize<T>(Preferences::GetText(key));
    }

    static bool HasKey(std::string_view key) { return Preferences::Has(key); }
    static void DeleteKey(std::string_view key) { Preferences::Delete(key); }

    static void SaveNowTickByKey(std::string_view key);   // stores the present local time
    static bool ChecIsNewDayByKey(std::string_view key);  // true on a later day than SaveNowTickByKey, and if that was never called

private:
    static const Class<PlayerPrefsX> s_Class;
};
