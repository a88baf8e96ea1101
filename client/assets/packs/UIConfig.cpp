/*
 * Reads the tables of pictures and answers lookups by kind and id or by asset name. LoadUIConfig
 * must run first: it fills configDicList, where a table's position is its kind, and
 * configDicByName, which spans all kinds. Both share the same immutable entries, so an entry that
 * a caller holds stays valid after Clear.
 */
#include "client/assets/packs/UIConfig.h"

#include "client/assets/ResourceManager.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

namespace {

// The tables of pictures, in the order of UIConfigTypeEnum.
constexpr std::string_view ConfigFileNames[] = {
    "client/ABFileConfigHead", "client/ABFileConfigIcon", "client/ABFileConfigSkill", "client/ABFileConfigUI", "client/ABFileConfigReview",
};

}  // namespace

void UIConfig::Clear() {
    configDicByName.clear();
    configDicList.clear();
}

// Clearing first is essential, not just tidy: LoadUIConfigByName takes the kind from the length of
// the list, so a second load on top of the first would give wrong kinds. The review table is read
// only in IsIOSSPMode. It is last, so leaving it out shifts no other table.
void UIConfig::LoadUIConfig() {
    Clear();
    for (const std::string_view name : ConfigFileNames)
        if (Client::IsIOSSPMode || name.find("Review") == name.npos)
            LoadUIConfigByName(name);
}

void UIConfig::LoadUIConfigByName(std::string_view fileName) {
    // The number of tables read so far is the kind of this one: 0, Head, for the first, then 1,
    // Icon. That holds because each call that doesn't throw appends exactly one table.
    const auto kind = static_cast<UIConfigTypeEnum>(configDicList.size());
    std::unordered_map<int, Entry> rows;
    std::optional<int> repeated;
    const auto text = ResourceManager::LoadConfigBytes(fileName);
    if (text && !text->empty()) {
        // After a repeated id the remaining rows are passed over, and the exception is thrown only
        // once ReadRows has returned.
        JsonManager::ReadRows(fileName, *text, [&](const ConfigRow& row) {
            if (repeated)
                return;
            const auto entry = std::make_shared<const UIABConfigClass>(
                kind, row.GetInt("id"), row.Get<std::string>("ab_name").value_or(""), row.Get<std::string>("asset_name").value_or(""));
            if (!rows.try_emplace(entry->ID(), entry).second) {
                repeated = entry->ID();
            } else if (!entry->AssetName().empty()) {
                Entry& named = configDicByName[entry->AssetName()];
                // A new name has a null entry here and takes the picture. Later only an icon can
                // replace a picture of another kind: a name in Head, Icon and Skill ends up with
                // the icon, and a second icon doesn't replace the first.
                if (!named || (kind == UIConfigTypeEnum::Icon && named->Kind() != kind))
                    named = entry;
            }
        });
    } else {
        Log::Error(Format("LoadUIConfigByName error,[{0}] Can't find !", fileName));
    }
    if (repeated)
        throw RangeError(Format("{0} has two pictures with the id {1}", fileName, *repeated));
    configDicList.push_back(std::move(rows));  // also an empty table: the index in this list is the kind
}

UIConfig::Entry UIConfig::GetUIConfig(UIConfigTypeEnum kind, int id) {
    const int place = static_cast<int>(kind);
    std::string error;
    // Any int can arrive here through the overload that casts, so both ends are checked before
    // indexing. The list can also be shorter than Num: without the review table it has 4 entries,
    // and kind 4 ends in the second branch.
    if (kind >= UIConfigTypeEnum::Num) {
        error = Format("GetUIConfig error: type [{0}] < UIConfigTypeEnum.Num[{1}]", kind, UIConfigTypeEnum::Num);
    } else if (place < 0 || place >= std::ssize(configDicList)) {
        error = Format("GetUIConfig error: type [{0}] < configDicList.Count[{1}]", kind, configDicList.size());
    } else {
        const auto row = configDicList[static_cast<std::size_t>(place)].find(id);
        if (row != configDicList[static_cast<std::size_t>(place)].end())
            return row->second;
        error = Format("dic not ContainsKey type[{0}],id[{1}]", kind, id);
    }
    Log::Error(error);
    DebugLog::LogScriptStack(Log::Level::Warning);
    return nullptr;
}

// Unlike the lookup by id, a miss is silent and just gives null.
UIConfig::Entry UIConfig::GetUIConfig(std::string_view assetName) {
    const auto row = configDicByName.find(std::string(assetName));
    return row == configDicByName.end() ? nullptr : row->second;
}

// An empty result can mean that there is no such picture, which is logged, or that its row has no
// asset name.
std::string UIConfig::GetUIConfigName(int kind, int id) {
    const Entry row = GetUIConfig(kind, id);
    return row ? row->AssetName() : "";
}

// Registers the names of the values, which logs show.
static const Class<UIConfigTypeEnum> s_UIConfigTypes("UIConfigTypeEnum");
