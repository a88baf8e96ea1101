#include "client/assets/EncryptKeyConfig.h"

#include "client/config/json/JsonManager.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"
#include "engine/pack/Resources.h"
#include "engine/pack/TextAsset.h"

#include <stdexcept>

namespace {

constexpr int NotMadeYet = -1;
int s_Key = NotMadeYet;

int ParseKey(std::string_view text) {
    if (const auto number = ParseInt32(text))
        return *number;
    // Doesn't log the text: it may be a key with a typing error.
    Log::Info("The text in encrypt_key can't be parsed to an integer: it is no decimal number of 32 bits.");
    return 0;
}

// 12345 becomes 120345. Data that players have saved depends on this, also on the overflow of large numbers.
int SpreadDigits(int number) {
    const std::int64_t wide = number;
    return static_cast<std::int32_t>(wide / 1000 * 10000 + wide % 1000);
}

int IntegerIn(const Json& entry, std::string_view name) {
    const Json* const member = entry.Find(name);
    if (!member)
        throw KeyError("An entry of the key table has no \"" + std::string(name) + "\".");
    return ToInt32(member->Integer());
}

}  // namespace

EncryptKeyConfig& EncryptKeyConfig::Instance() {
    static EncryptKeyConfig instance;
    return instance;
}

int EncryptKeyConfig::GetKey() {
    if (s_Key != NotMadeYet)
        return s_Key;
    const auto* const text = Resources::Load<TextAsset>("encrypt_key");
    if (!text) {
        Log::Info("Can't find encrypt_key.txt, pleasse check it!");
        throw std::runtime_error("This build has no encrypt_key.");
    }
    return s_Key = SpreadDigits(ParseKey(text->Text()));
}

int EncryptKeyConfig::RecordEncyptKey(int id) {
    LoadKeyTable(Folders::Data() + "/VantorFramework/diff_Config/client/encrypt_key.json");
    const auto known = m_IdToKey.find(id);
    Log::Info("The encrypt key of id " + ToText(id) + " was looked up.");
    return known == m_IdToKey.end() ? id : known->second;
}

bool EncryptKeyConfig::LoadKeyTable(const std::string& path) {
    Clear();
    try {
        const auto list = JsonManager::DeserializeFile<std::vector<Json>>(path);
        FillKeyTable(list ? &*list : nullptr);
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error.what());
        return false;
    }
}

void EncryptKeyConfig::FillKeyTable(const std::vector<Json>* list) {
    if (!list)
        return DebugLog::LogError("Encypt key parse error:base node is not dictionary!");
    for (const Json& entry : *list) {
        const int id = IntegerIn(entry, "id");
        if (m_IdToKey.contains(id))
            DebugLog::LogErrorFormat("Repeating id in Encypt_key.json, which is {0},please chech it.", id);
        else
            m_IdToKey.emplace(id, IntegerIn(entry, "key"));
    }
}
