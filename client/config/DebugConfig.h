#pragma once

#include "engine/base/Json.h"
#include "engine/log/Log.h"

#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>

template <class T> class Class;

// Switches that the file server publishes for each group of game servers, in "debug.json". Each getter reads the key that is named beside
// it, and may throw when the value is of a wrong type. When the key is missing, the getter returns false, 0 or an empty text, unless
// another default is named there. Most switches do nothing by themselves: scripts read them.
class DebugConfig : public std::enable_shared_from_this<DebugConfig> {
public:
    static DebugConfig& Instance();

    bool Load(const std::string& path);  // false when "config_type" or "languages" can't be used; an unreadable file counts as empty
    void Clear();                        // makes all getters but GetPayCallbackUrl return their defaults

    // Calls a getter for native code. When the value is of a wrong type, that is logged, and the result is the default.
    //
    //     if (DebugConfig::Ask(&DebugConfig::IsThirdPayOpen))
    template <class T> static T Ask(T (DebugConfig::*getter)() const) try {
        return (Instance().*getter)();
    } catch (const std::exception& error) {
        Log::Error(error.what());
        return (DebugConfig().*getter)();
    }

    std::string GetConfigType() const;  // "config_type": the variant of packs for this build
    std::string GetDefaultUIConfigType() const;  // "default_ui_config_type"
    int LoginSceneType() const;  // "login_scene_type", by default 1
    bool ShowLoginScene2DBG() const;  // "show_login_scene_2dbg"
    bool HasLanguageType() const;  // "has_language_type", by default true
    int GMViewFlag() const;  // "gm_view_flag"
    int LogViewFlag() const;  // "log_view_flag": with 1, five quick taps in the lower left corner of the screen open the LogViewer
    bool PayDebugFlag() const;  // "pay_debug_flag": with 1, each purchase costs "pay_debug_flag_value"
    std::string GetPayDebugValue() const;  // "pay_debug_flag_value", by default "1"
    std::string GetPayCallbackUrl() const;  // "channels": "pay_callback_url" of this client's entry; unreadable entries are left out
    bool IsOpenInternalPay() const;  // "internalpay"
    bool IsThirdPayOpen() const;  // "yompnovapay"
    bool IsWebActivityOpen() const;  // "yomp_web_activity"
    bool IsGiftCenterActivityOpen() const;  // "yomp_giftcenter_activity"
    int GetBriskPayOpenLevel() const;  // "brisk_pay_open_level", by default 2147483647
    std::string GetCWRequestUrl() const;  // "cw_requesturl"
    std::string BattleReplayIP() const;  // "battle_replay_ip", by default that of ClientConfig
    std::string BattleErrorUploadIP() const;  // "battle_error_upload_ip", by default that of ClientConfig
    bool IsResLoadingShow() const;  // "Res_loading_show_img_type": with 1, pictures change while the game loads
    // The buttons on the loading screen that open web pages: whether "Res_loading_show_button_type" is there, its
    // value, and the links "Res_loading_show_button_url_1" and "..._2".
    std::tuple<bool, int, std::string, std::string> GetResLoadingShowBtnState() const;
    int GetResLoadingShowNextImgTime() const;  // "Res_loading_show_next_img_time": seconds until the next picture, by default 4

private:
    static const Class<DebugConfig> s_Class;

    const Json* Values() const { return m_Values ? &*m_Values : nullptr; }
    bool ApplyDocument(std::optional<Json> document);
    void SetLanguages() const;

    std::optional<Json> m_Values;
    mutable std::optional<std::string> m_PayCallbackUrl;  // once found, it stays the same, also after Load and Clear
};
