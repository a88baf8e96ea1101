#include "engine/device/Preferences.h"

#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/device/Folders.h"
#include "engine/device/StoredValues.h"
#include "engine/log/Log.h"

#include <chrono>
#include <exception>

namespace Preferences {
namespace {

constexpr std::chrono::seconds SaveDelay{1};

std::string File() { return Folders::Persistent() + "/preferences.json"; }

bool Write(const StoredValues::Changes& changes) {
    const std::string file = File();
    try {
        const Files::FolderLock lock(Files::FolderOf(file));
        Files::WriteSynced(file, changes.AddTo([&] { return Json::Parse(Files::ReadBytes(file)); }).WriteIndented());
        return true;
    } catch (const FileError& error) {
        Log::Error(std::string("The preferences cannot be saved: ") + error.what());
        return false;
    }
}

// Renames a damaged file: the game goes on without it, and it can still be looked at.
void SetAside(const std::string& file, const std::string& reason) {
    const std::string aside = file + ".damaged";
    Log::Error("The stored preferences are damaged and start anew; the old file is now " + aside + ": " + reason);
    try {
        Files::Move(file, aside);
    } catch (const FileError& error) {
        Log::Error(error.what());
    }
}

Json Read() {
    const std::string file = File();
    if (!Files::Exists(file) && !Files::FolderExists(file))
        return {};
    try {
        Json json = Json::Parse(Files::ReadBytes(file));
        if (!json.IsObject())
            throw FormatError("it is no object");
        for (const auto& [key, value] : json.Members())
            if (!value.IsText())
                value.Integer();
        return json;
    } catch (const std::exception& error) {
        SetAside(file, error.what());
        return {};
    }
}

StoredValues& Current() {
    static StoredValues values(Read(), Write, SaveDelay);
    return values;
}

}  // namespace

bool Has(std::string_view key) { return !Current()[key].IsNull(); }

int GetInt(std::string_view key, int fallback) {
    const Json& value = Current()[key];
    return value.GetKind() == Json::Kind::Integer ? static_cast<int>(value.Integer()) : fallback;
}

std::string GetText(std::string_view key, std::string_view fallback) {
    const Json& value = Current()[key];
    return std::string(value.IsText() ? value.Text() : fallback);
}

void SetInt(std::string_view key, int value) { Current().Set(key, value); }
void SetText(std::string_view key, std::string_view value) { Current().Set(key, value); }
void Delete(std::string_view key) { Current().Set(key, nullptr); }

void SaveIfDue() { Current().SaveIfDue(); }
void Save() { Current().Save(); }

}  // namespace Preferences
