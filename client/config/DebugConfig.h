#pragma once

#include "engine/base/Json.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>

template <class T> class Class;

// Switches that the servers publish for each group of builds, in "debug.json". Every getter has an answer when its key is
// missing, and throws when the key holds something else than it should.
class DebugConfig : public std::enable_shared_from_this<DebugConfig> {
public:
    static DebugConfig& Instance();

    bool Load(const std::string& path);  // also true for a missing file; false when a value can't be used
    void Clear();

    std::string GetConfigType() const;  // the variant of packs for this build
    std::string GetDefaultUIConfigType() const;
    int LoginSceneType() const;
    bool ShowLoginScene2DBG() const;
    bool HasLanguageType() const;
    int GMViewFlag() const;
    int LogViewFlag() const;
    bool PayDebugFlag() const;
    std::string GetPayDebugValue() const;
    std::string GetPayCallbackUrl();
    bool IsOpenInternalPay() const;
    bool IsThirdPayOpen() const;
    bool IsWebActivityOpen() const;
    bool IsGiftCenterActivityOpen() const;
    int GetBriskPayOpenLevel() const;
    std::string GetCWRequestUrl() const;
    std::string BattleReplayIP() const;
    std::string BattleErrorUploadIP() const;
    bool IsResLoadingShow() const;
    // Whether there is a type of buttons, the type, and their two links.
    std::tuple<bool, int, std::string, std::string> GetResLoadingShowBtnState() const;
    int GetResLoadingShowNextImgTime() const;

private:
    static const Class<DebugConfig> s_Class;

    const Json* Values() const { return m_Values ? &*m_Values : nullptr; }
    static const Json& ExpectArray(const Json& value, std::string_view key);
    void ApplyDocument(std::optional<Json> document);

    std::optional<Json> m_Values;
    std::optional<std::string> m_PayCallbackUrl;  // once found, it stays
};
