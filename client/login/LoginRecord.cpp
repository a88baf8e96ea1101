/*
 * Keeps one list of zones and levels in memory and mirrors it to the preferences as a JSON array.
 * Access goes through GetAll, which loads the list on first use, and Add writes the whole list
 * back after each change.
 */
#include "client/login/LoginRecord.h"

#include "client/config/device/PlayerPrefsX.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Json.h"

#include <algorithm>
#include <exception>

namespace {

constexpr std::string_view Key = "LoginRecord";

// Whether a stored entry has both numbers. Others are ignored.
bool IsRecord(const Json& entry) {
    const auto isNumber = [&entry](const char* name) { return entry[name].GetKind() == Json::Kind::Integer; };
    return isNumber("zone") && isNumber("level");
}

}  // namespace

LoginRecord::List LoginRecord::GetAll() {
    if (!s_Records)
        Load();
    return s_Records;
}

LoginRecord::Data* LoginRecord::Find(int zone) {
    std::vector<Data>& records = *GetAll();
    const auto found = std::ranges::find(records, zone, &Data::zone);
    return found == records.end() ? nullptr : &*found;
}

const LoginRecord::Data* LoginRecord::Get(int zone) { return Find(zone); }

void LoginRecord::Add(const Data& record) {
    // Find also loads the list if needed, so s_Records isn't null below. With {3, 10} in the list,
    // adding {3, 12} changes the level to 12 and keeps the entry's place.
    if (Data* const known = Find(record.zone))
        known->level = record.level;
    else
        s_Records->push_back(record);
    Save();
}

void LoginRecord::Load() {
    // Made before reading, so that there is a list even if nothing is stored or reading fails.
    // Lists that were handed out earlier keep their old contents.
    s_Records = std::make_shared<std::vector<Data>>();
    try {
        const auto stored = PlayerPrefsX::Get(Key);
        if (!stored)
            return;
        for (const Json& entry : stored->Elements())
            if (IsRecord(entry))
                s_Records->push_back({ToInt32(entry["zone"]), ToInt32(entry["level"])});
    } catch (const std::exception& error) {
        DebugLog::LogErrorFormat("The stored login records can't be read: {0}", error.what());
    }
}

void LoginRecord::Save() {
    Json list = Json::Array();
    for (const Data& record : *GetAll()) {
        Json entry = Json::Object();
        entry.Set("zone", record.zone);
        entry.Set("level", record.level);
        list.Add(std::move(entry));
    }
    PlayerPrefsX::Set(Key, list);
}

void LoginRecord::Show() {
    for (const Data& record : *GetAll())
        DebugLog::LogErrorFormat("zone = {0}, level = {1}", record.zone, record.level);
}
