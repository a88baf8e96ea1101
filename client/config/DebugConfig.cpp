/*
 * Reads debug.json and answers questions about its switches. Load replaces the values and applies
 * two of them at once, the iOS mode and the languages; the getters look up their key at each call,
 * so they follow the latest document. They share a few readers, which differ in how they treat
 * null and numbers given as text. A missing key yields the getter's default, but a value that
 * can't be converted throws a TypeError, which the getters pass on to their caller. The URL for
 * payments is the exception: it is kept once found.
 */
#include "client/config/DebugConfig.h"

#include "client/config/ClientConfig.h"
#include "client/config/LanguageMgr.h"
#include "client/config/json/JsonManager.h"
#include "client/config/json/JsonMembers.h"
#include "client/framework/Client.h"
#include "client/framework/DebugLog.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/device/Folders.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <climits>

namespace {

constexpr const char* FileName = "debug.json";

// Converts the value of a key; `missing` when there is none. Errors name the key.
template <class T, class F> T Read(const Json* values, std::string_view key, T missing, const F& convert) {
    // No document and no such key are treated alike. A key whose value is null does count as
    // present and goes to `convert`, which decides what null means.
    const Json* const value = values ? values->Find(key) : nullptr;
    if (!value)
        return missing;
    // A failure in "languages" reads "debug.json.languages: It is no list." The file's name is
    // fixed, whatever path was loaded.
    try {
        return convert(*value);
    } catch (const std::exception& error) {
        throw TypeError(std::string(FileName) + "." + std::string(key) + ": " + error.what());
    }
}

std::string TextFormOf(const Json& value) {
    if (value.IsNull())
        throw TypeError("It is null.");
    return value.TextForm();
}

// Also reads an integer that is given as text. Everything else counts as 0, except for null, which throws TypeError.
int LenientIntegerOf(const Json& value) {
    const auto number = ParseInteger(TextFormOf(value));
    // A number that doesn't fit into an int is changed by the cast and so fails the comparison:
    // 4294967297 would turn into 1, but counts as 0.
    return number && *number == static_cast<int>(*number) ? static_cast<int>(*number) : 0;
}

std::string ReadText(const Json* values, std::string_view key) {
    // Null counts as an empty text here, whereas ReadTextForm throws on it.
    return Read(values, key, std::string(), [](const Json& value) { return std::string(value.IsNull() ? "" : value.Text()); });
}
std::string ReadTextForm(const Json* values, std::string_view key, std::string missing) {
    // `missing` is used only when the key is absent; null doesn't fall back to it.
    return Read(values, key, std::move(missing), TextFormOf);
}
int ReadInteger(const Json* values, std::string_view key, int missing) {
    return Read(values, key, missing, [](const Json& value) { return ToInt32(value); });
}
int ReadLenientInteger(const Json* values, std::string_view key, int missing) { return Read(values, key, missing, LenientIntegerOf); }

// Runs the step. Returns false when it throws; the error is logged.
template <class F> bool Succeeds(const F& step) try {
    // The handler belongs to the whole function. It catches what derives from std::exception;
    // anything else passes through.
    step();
    return true;
} catch (const std::exception& error) {
    Log::Exception(error.what());
    return false;
}

}  // namespace

DebugConfig& DebugConfig::Instance() {
    // Made at the first call. The language guarantees that this happens once, even if several
    // threads call at the same time.
    static const auto instance = std::make_shared<DebugConfig>();
    return *instance;
}

bool DebugConfig::Load(const std::string& path) {
    // Comes before the reading, so that a file that can't be read leaves no values of an earlier
    // one behind.
    Clear();
    std::optional<Json> document = JsonManager::DeserializeFile<Json>(path);
    // A document such as [1, 2] is proper JSON but has no keys, so it is treated like one that
    // couldn't be read.
    if (document && !document->IsObject())
        document.reset();
    return ApplyDocument(std::move(document));
}

void DebugConfig::Clear() {
    // Without a document there is nothing to empty, and the getters give their defaults in both
    // states.
    if (m_Values)
        m_Values = Json::Object();
}

bool DebugConfig::ApplyDocument(std::optional<Json> document) {
    if (!document) {
        DebugLog::LogError("Debug Parse Error:base node is not dictionary");
        // True doesn't mean that values were loaded: false is kept for an error in "config_type"
        // or "languages".
        return true;
    }
    // The values must be in place before the two steps, which read them through Values(). The iOS
    // mode is only ever switched on here: "ios_sp" anywhere in the type sets it, and a later
    // document without it doesn't take it back.
    m_Values = std::move(document);
    // Both are tried: an error in one doesn't keep the other from being read.
    const bool hasType = Succeeds([this] { Client::IsIOSSPMode |= GetConfigType().find("ios_sp") != std::string::npos; });
    const bool hasLanguages = Succeeds([this] { SetLanguages(); });
    return hasType && hasLanguages;
}

void DebugConfig::SetLanguages() const {
    // Read is used for its handling of a missing key and for its error text; the 0 is a dummy
    // result. Without the key, the supported languages stay as they are.
    Read(Values(), "languages", 0, [](const Json& languages) {
        if (!languages.IsArray())
            throw TypeError("It is no list.");
        LanguageMgr::Instance().SetSupport(JsonValue::Read<std::vector<std::string>>(languages), false);
        return 0;
    });
}

std::string DebugConfig::GetConfigType() const { return ReadText(Values(), "config_type"); }
std::string DebugConfig::GetDefaultUIConfigType() const { return ReadText(Values(), "default_ui_config_type"); }
int DebugConfig::LoginSceneType() const { return ReadInteger(Values(), "login_scene_type", 1); }
// Only 1 switches this on, as a number or as text; 2 or "yes" leaves it off.
bool DebugConfig::ShowLoginScene2DBG() const { return ReadLenientInteger(Values(), "show_login_scene_2dbg", 0) == 1; }
// On unless the file says 0: a missing key counts as 1, and -1 is on as well. PayDebugFlag, in
// contrast, needs exactly 1.
bool DebugConfig::HasLanguageType() const { return ReadInteger(Values(), "has_language_type", 1) != 0; }
int DebugConfig::GMViewFlag() const { return ReadInteger(Values(), "gm_view_flag", 0); }
int DebugConfig::LogViewFlag() const { return ReadInteger(Values(), "log_view_flag", 0); }
bool DebugConfig::PayDebugFlag() const { return ReadInteger(Values(), "pay_debug_flag", 0) == 1; }
std::string DebugConfig::GetPayDebugValue() const { return ReadTextForm(Values(), "pay_debug_flag_value", "1"); }
bool DebugConfig::IsOpenInternalPay() const { return ReadLenientInteger(Values(), "internalpay", 0) == 1; }
bool DebugConfig::IsThirdPayOpen() const { return ReadLenientInteger(Values(), "yompnovapay", 0) == 1; }
bool DebugConfig::IsWebActivityOpen() const { return ReadLenientInteger(Values(), "yomp_web_activity", 0) == 1; }
bool DebugConfig::IsGiftCenterActivityOpen() const { return ReadLenientInteger(Values(), "yomp_giftcenter_activity", 0) == 1; }
// The two fallbacks lie far apart: a missing key gives the highest int, but a value that is no
// integer, such as "x", gives 0.
int DebugConfig::GetBriskPayOpenLevel() const { return ReadLenientInteger(Values(), "brisk_pay_open_level", INT_MAX); }
std::string DebugConfig::GetCWRequestUrl() const { return ReadTextForm(Values(), "cw_requesturl", ""); }
std::string DebugConfig::BattleReplayIP() const {
    // The built-in address counts only when the key is absent.
    return ReadTextForm(Values(), "battle_replay_ip", Client::Client_Config().BattleReplayIP);
}
std::string DebugConfig::BattleErrorUploadIP() const {
    return ReadTextForm(Values(), "battle_error_upload_ip", Client::Client_Config().BattleErrorUploadIP);
}
bool DebugConfig::IsResLoadingShow() const { return ReadInteger(Values(), "Res_loading_show_img_type", 0) == 1; }
int DebugConfig::GetResLoadingShowNextImgTime() const { return ReadInteger(Values(), "Res_loading_show_next_img_time", 4); }

std::tuple<bool, int, std::string, std::string> DebugConfig::GetResLoadingShowBtnState() const {
    constexpr std::string_view TypeKey = "Res_loading_show_button_type";
    // The first element tells a missing key from a type of 0. {"Res_loading_show_button_type": 2}
    // alone gives {true, 2, "", ""}, and without that key the URLs aren't even looked at.
    if (!m_Values || !m_Values->Find(TypeKey))
        return {false, 0, "", ""};
    return {true, ReadInteger(Values(), TypeKey, 0), ReadText(Values(), "Res_loading_show_button_url_1"),
            ReadText(Values(), "Res_loading_show_button_url_2")};
}

std::string DebugConfig::GetPayCallbackUrl() const {
    // Both ids must match. A match without a URL is kept as an empty text and also ends the search
    // for later calls; without a match nothing is kept, and the next call goes through the list
    // again.
    if (!m_PayCallbackUrl && m_Values && m_Values->Find("channels"))
        JsonMembers(*m_Values, FileName).ForEach("channels", [this](const JsonMembers& channel) {
            if (channel.FindInteger("sdk_id") == Client::sdkid() && channel.FindInteger("channel_id") == Client::Channel())
                m_PayCallbackUrl = channel.FindText("pay_callback_url").value_or("");  // if several entries match, the last one counts
        });
    return m_PayCallbackUrl.value_or("");
}

const Class<DebugConfig> DebugConfig::s_Class("DebugConfig", [](Builder<DebugConfig>& c) {
    c.New<>();
    c.Property("Instance", [] { return &Instance(); });
    // Scripts' paths are first resolved by Folders::Readable; callers in C++ must pass a path that
    // can be opened as it is.
    c.Function("Load", [](DebugConfig& self, std::string path) { return self.Load(Folders::Readable(path)); });
    c.Function("Clear", &DebugConfig::Clear);
    c.Function("GetConfigType", &DebugConfig::GetConfigType);
    c.Function("GetDefaultUIConfigType", &DebugConfig::GetDefaultUIConfigType);
    c.Function("LoginSceneType", &DebugConfig::LoginSceneType);
    c.Function("ShowLoginScene2DBG", &DebugConfig::ShowLoginScene2DBG);
    c.Function("HasLanguageType", &DebugConfig::HasLanguageType);
    c.Function("GMViewFlag", &DebugConfig::GMViewFlag);
    c.Function("LogViewFlag", &DebugConfig::LogViewFlag);
    c.Function("PayDebugFlag", &DebugConfig::PayDebugFlag);
    c.Function("GetPayDebugValue", &DebugConfig::GetPayDebugValue);
    c.Function("GetPayCallbackUrl", &DebugConfig::GetPayCallbackUrl);
    c.Function("IsOpenInternalPay", &DebugConfig::IsOpenInternalPay);
    c.Function("IsThirdPayOpen", &DebugConfig::IsThirdPayOpen);
    c.Function("IsWebActivityOpen", &DebugConfig::IsWebActivityOpen);
    c.Function("IsGiftCenterActivityOpen", &DebugConfig::IsGiftCenterActivityOpen);
    c.Function("GetBriskPayOpenLevel", &DebugConfig::GetBriskPayOpenLevel);
    c.Function("GetCWRequestUrl", &DebugConfig::GetCWRequestUrl);
    c.Function("BattleReplayIP", &DebugConfig::BattleReplayIP);
    c.Function("BattleErrorUploadIP", &DebugConfig::BattleErrorUploadIP);
    c.Function("IsResLoadingShow", &DebugConfig::IsResLoadingShow);
    c.Function("GetResLoadingShowBtnState", &DebugConfig::GetResLoadingShowBtnState);
    c.Function("GetResLoadingShowNextImgTime", &DebugConfig::GetResLoadingShowNextImgTime);
});
