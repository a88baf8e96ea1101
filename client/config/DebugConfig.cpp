#include "client/config/DebugConfig.h"

#include "client/boot/update/ResourceUpdateModule.h"
#include "client/config/ClientConfig.h"
#include "client/config/json/JsonManager.h"
#include "client/framework/Client.h"
#include "client/ui/language/LanguageMgr.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "client/framework/DebugLog.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <climits>

namespace {

[[noreturn]] void ThrowNull(std::string_view key) {
    throw TypeError("The value of \"" + std::string(key) + "\" is null.");
}

// Nothing for a missing key.
std::optional<std::string> ReadText(const Json* values, std::string_view key) {
    const Json* const value = values ? values->Find(key) : nullptr;
    if (!value)
        return std::nullopt;
    return value->IsNull() ? std::string() : std::string(value->Text());
}

std::string ReadTextForm(const Json* values, std::string_view key, std::string_view missing) {
    const Json* const value = values ? values->Find(key) : nullptr;
    if (!value)
        return std::string(missing);
    if (value->IsNull())
        ThrowNull(key);
    return value->TextForm();
}

int ReadInteger(const Json* values, std::string_view key, int missing) {
    const Json* const value = values ? values->Find(key) : nullptr;
    return value ? ToInt32(*value) : missing;
}

// What is no integer counts as 0.
int ReadLenientInteger(const Json* values, std::string_view key, int missing) {
    if (!values || !values->Find(key))
        return missing;
    const auto number = ParseInteger(ReadTextForm(values, key, ""));
    return number && *number == static_cast<int>(*number) ? static_cast<int>(*number) : 0;
}

}  // namespace

DebugConfig& DebugConfig::Instance() {
    static const auto instance = std::make_shared<DebugConfig>();
    return *instance;
}

bool DebugConfig::Load(const std::string& path) try {
    Clear();
    std::optional<Json> document = JsonManager::DeserializeFile<Json>(path);
    if (document && !document->IsObject())
        document.reset();
    ApplyDocument(std::move(document));
    return true;
} catch (const std::exception& error) {
    Log::Exception(error.what());
    return false;
}

void DebugConfig::Clear() {
    if (m_Values)
        m_Values = Json::Object();
}

void DebugConfig::ApplyDocument(std::optional<Json> document) {
    if (!document)
        return DebugLog::LogError("Debug Parse Error:base node is not dictionary");
    m_Values = std::move(document);
    if (GetConfigType().find("ios_sp") != std::string::npos)
        ResourceUpdateModule::IsIOSSPMode = true;
    if (ResourceUpdateModule* const update = ResourceUpdateModule::GetInst(); IsResLoadingShow() && update) {
        const auto [isFound, type, link1, link2] = GetResLoadingShowBtnState();
        update->SetLoadingImageState(type, link1, link2, GetResLoadingShowNextImgTime());
        update->StartPlayLoadingImage(false);
    }
    if (const Json* const languages = m_Values->Find("languages"))
        LanguageMgr::Instance().SetSupport(JsonValue::Read<std::vector<std::string>>(ExpectArray(*languages, "languages")), false);
}

const Json& DebugConfig::ExpectArray(const Json& value, std::string_view key) {
    if (!value.IsArray())
        throw TypeError("The value of \"" + std::string(key) + "\" is no list.");
    return value;
}

std::string DebugConfig::GetConfigType() const { return ReadText(Values(), "config_type").value_or(""); }
std::string DebugConfig::GetDefaultUIConfigType() const { return ReadText(Values(), "default_ui_config_type").value_or(""); }
int DebugConfig::LoginSceneType() const { return ReadInteger(Values(), "login_scene_type", 1); }
bool DebugConfig::ShowLoginScene2DBG() const { return ReadLenientInteger(Values(), "show_login_scene_2dbg", 0) == 1; }
bool DebugConfig::HasLanguageType() const { return ReadInteger(Values(), "has_language_type", 1) != 0; }
int DebugConfig::GMViewFlag() const { return ReadInteger(Values(), "gm_view_flag", 0); }
int DebugConfig::LogViewFlag() const { return ReadInteger(Values(), "log_view_flag", 0); }
bool DebugConfig::PayDebugFlag() const { return ReadInteger(Values(), "pay_debug_flag", 0) == 1; }
std::string DebugConfig::GetPayDebugValue() const { return ReadTextForm(Values(), "pay_debug_flag_value", "1"); }
bool DebugConfig::IsOpenInternalPay() const { return ReadLenientInteger(Values(), "internalpay", 0) == 1; }
bool DebugConfig::IsThirdPayOpen() const { return ReadLenientInteger(Values(), "yompnovapay", 0) == 1; }
bool DebugConfig::IsWebActivityOpen() const { return ReadLenientInteger(Values(), "yomp_web_activity", 0) == 1; }
bool DebugConfig::IsGiftCenterActivityOpen() const {
    return ReadLenientInteger(Values(), "yomp_giftcenter_activity", 0) == 1;
}
int DebugConfig::GetBriskPayOpenLevel() const { return ReadLenientInteger(Values(), "brisk_pay_open_level", INT_MAX); }
std::string DebugConfig::GetCWRequestUrl() const { return ReadTextForm(Values(), "cw_requesturl", ""); }
std::string DebugConfig::BattleReplayIP() const { return ReadTextForm(Values(), "battle_replay_ip", Client::Client_Config().BattleReplayIP); }
std::string DebugConfig::BattleErrorUploadIP() const {
    return ReadTextForm(Values(), "battle_error_upload_ip", Client::Client_Config().BattleErrorUploadIP);
}
bool DebugConfig::IsResLoadingShow() const { return ReadInteger(Values(), "Res_loading_show_img_type", 0) == 1; }
int DebugConfig::GetResLoadingShowNextImgTime() const { return ReadInteger(Values(), "Res_loading_show_next_img_time", 4); }

std::tuple<bool, int, std::string, std::string> DebugConfig::GetResLoadingShowBtnState() const {
    constexpr std::string_view TypeKey = "Res_loading_show_button_type";
    if (!m_Values || !m_Values->Find(TypeKey))
        return {false, 0, "", ""};
    return {true, ReadInteger(Values(), TypeKey, 0), ReadText(Values(), "Res_loading_show_button_url_1").value_or(""),
            ReadText(Values(), "Res_loading_show_button_url_2").value_or("")};
}

std::string DebugConfig::GetPayCallbackUrl() {
    const Json* const channels = m_Values ? m_Values->Find("channels") : nullptr;
    if (m_PayCallbackUrl || !channels)
        return m_PayCallbackUrl.value_or("");
    for (const Json& channel : ExpectArray(*channels, "channels").Elements()) {
        if (!channel.IsObject())
            throw TypeError("A channel of \"channels\" is no object.");
        const Json &sdk = channel["sdk_id"], &id = channel["channel_id"], &address = channel["pay_callback_url"];
        if (!sdk.IsNull() && !id.IsNull() && ToInt32(sdk) == Client::sdkid() && ToInt32(id) == Client::Channel())
            m_PayCallbackUrl = address.TextForm();  // of several, the last
    }
    return m_PayCallbackUrl.value_or("");
}

const Class<DebugConfig> DebugConfig::s_Class("DebugConfig", [](Builder<DebugConfig>& c) {
    c.New<>();
    c.Property("Instance", [] { return &Instance(); });
    c.Function("Load", &DebugConfig::Load);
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
