#include "engine/device/Preferences.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"

#include <chrono>
#include <functional>
#include <map>
#include <optional>
#include <variant>

namespace Preferences {
namespace {

using Moment = std::chrono::steady_clock::time_point;
using Value = std::variant<int, std::string>;

constexpr std::chrono::seconds SaveDelay{1};

std::string File() { return Folders::Persistent() + "/preferences.json"; }

struct Store {
    std::map<std::string, Value, std::less<>> Values;
    std::optional<Moment> ChangedAt;  // the oldest change that is not saved

    Store() {
        const std::string file = File();
        if (!Files::Exists(file))
            return;
        try {
            const Json json = Json::Parse(Files::ReadBytes(file));
            for (const auto& [key, value] : json.Members()) {
                if (value.IsText())
                    Values[key] = std::string(value.Text());
                else
                    Values[key] = static_cast<int>(value.Integer());
            }
        } catch (const std::exception& error) {
            SetAside(file, error.what());
        }
    }

    // The game goes on with what could be read; the file stays for whoever wants to look at it.
    static void SetAside(const std::string& file, const std::string& reason) {
        const std::string aside = file + ".damaged";
        Log::Error("The stored preferences are damaged and start anew; the old file is now " + aside + ": " + reason);
        try {
            Files::Move(file, aside);
        } catch (const FileError& error) {
            Log::Error(error.what());
        }
    }

    void Set(std::string_view key, Value value) {
        const auto known = Values.find(key);
        if (known == Values.end())
            Values.emplace(key, std::move(value));
        else if (known->second != value)
            known->second = std::move(value);
        else
            return;
        NoteChange();
    }

    void NoteChange() {
        if (!ChangedAt)
            ChangedAt = std::chrono::steady_clock::now();
    }
};

Store& Current() {
    static Store store;
    return store;
}

template <class T>
const T* Find(std::string_view key) {
    const auto& values = Current().Values;
    const auto value = values.find(key);
    return value == values.end() ? nullptr : std::get_if<T>(&value->second);
}

}  // namespace

bool Has(std::string_view key) { return Current().Values.contains(key); }

int GetInt(std::string_view key, int fallback) {
    const int* value = Find<int>(key);
    return value ? *value : fallback;
}

std::string GetText(std::string_view key, std::string_view fallback) {
    const std::string* value = Find<std::string>(key);
    return value ? *value : std::string(fallback);
}

void SetInt(std::string_view key, int value) { Current().Set(key, value); }
void SetText(std::string_view key, std::string_view value) { Current().Set(key, std::string(value)); }

void Delete(std::string_view key) {
    auto& values = Current().Values;
    if (const auto value = values.find(key); value != values.end()) {
        values.erase(value);
        Current().NoteChange();
    }
}

void SaveIfDue() {
    const auto& changedAt = Current().ChangedAt;
    if (changedAt && std::chrono::steady_clock::now() - *changedAt >= SaveDelay)
        Save();
}

void Save() {
    Store& store = Current();
    if (!store.ChangedAt)
        return;
    Json json = Json::Object();
    for (const auto& [key, value] : store.Values)
        std::visit([&](const auto& content) { json.Set(key, content); }, value);
    try {
        Files::Write(File(), json.WriteIndented());
        store.ChangedAt.reset();
    } catch (const FileError& error) {
        Log::Error(std::string("The preferences cannot be saved: ") + error.what());
        store.ChangedAt = std::chrono::steady_clock::now() + std::chrono::minutes(1);  // not a line a frame
    }
}

}  // namespace Preferences
