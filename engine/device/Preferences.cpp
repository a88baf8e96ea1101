#include "engine/device/Preferences.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"

#include "engine/device/StoredValues.h"

#include <chrono>
#include <future>
#include <optional>

namespace Preferences {
namespace {

using Moment = std::chrono::steady_clock::time_point;

constexpr std::chrono::seconds SaveDelay{1};

std::string File() { return Folders::Persistent() + "/preferences.json"; }

// False, with a log line, when the disk is full or the like.
bool Write(const std::string& file, const StoredValues::Changes& changes) {
    try {
        const Files::FolderLock lock(Files::FolderOf(file));
        Files::WriteSynced(file, changes.AddTo([&] { return Json::Parse(Files::ReadBytes(file)); }).WriteIndented());
        return true;
    } catch (const FileError& error) {
        Log::Error(std::string("The preferences cannot be saved: ") + error.what());
        return false;
    }
}

struct Store {
    StoredValues Values;
    std::optional<Moment> ChangedAt;  // the oldest change that is not saved
    // The disk may take longer than a frame.
    std::future<bool> Saving;
    StoredValues::Changes Saved;

    Store() {
        const std::string file = File();
        if (!Files::Exists(file) && !Files::FolderExists(file))
            return;
        try {
            Json json = Json::Parse(Files::ReadBytes(file));
            if (!json.IsObject())
                throw FormatError("it is no object");
            for (const auto& [key, value] : json.Members())
                if (!value.IsText())
                    value.Integer();
            Values = StoredValues(std::move(json));
        } catch (const std::exception& error) {
            SetAside(file, error.what());
        }
    }

    // The game goes on without it; the file stays for whoever wants to look at it.
    static void SetAside(const std::string& file, const std::string& reason) {
        const std::string aside = file + ".damaged";
        Log::Error("The stored preferences are damaged and start anew; the old file is now " + aside + ": " + reason);
        try {
            Files::Move(file, aside);
        } catch (const FileError& error) {
            Log::Error(error.what());
        }
    }

    void Set(std::string_view key, const Json& value) {
        Values.Set(key, value);
        if (Values.HasChanges() && !ChangedAt)
            ChangedAt = std::chrono::steady_clock::now();
    }

    void BeginSave() {
        Saved = Values.Take();
        ChangedAt.reset();
        Saving = std::async(std::launch::async, Write, File(), Saved);
    }

    void EndSave() {
        if (Saving.valid() && !Saving.get()) {
            Values.PutBack(Saved);
            ChangedAt = std::chrono::steady_clock::now() + std::chrono::minutes(1);  // not a line a frame
        }
    }
};

Store& Current() {
    static Store store;
    return store;
}

}  // namespace

bool Has(std::string_view key) { return !Current().Values[key].IsNull(); }

int GetInt(std::string_view key, int fallback) {
    const Json& value = Current().Values[key];
    return value.GetKind() == Json::Kind::Integer ? static_cast<int>(value.Integer()) : fallback;
}

std::string GetText(std::string_view key, std::string_view fallback) {
    const Json& value = Current().Values[key];
    return std::string(value.IsText() ? value.Text() : fallback);
}

void SetInt(std::string_view key, int value) { Current().Set(key, value); }
void SetText(std::string_view key, std::string_view value) { Current().Set(key, value); }
void Delete(std::string_view key) { Current().Set(key, nullptr); }

void SaveIfDue() {
    Store& store = Current();
    if (store.Saving.valid() && store.Saving.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        return;
    store.EndSave();
    if (store.ChangedAt && std::chrono::steady_clock::now() - *store.ChangedAt >= SaveDelay)
        store.BeginSave();
}

void Save() {
    Store& store = Current();
    store.EndSave();
    if (store.Values.HasChanges()) {
        store.BeginSave();
        store.EndSave();
    }
}

}  // namespace Preferences
