/*
 * Runs the opening steps of the first scene in order: window title, package settings, UI, the
 * player's stored settings, then the logo. ShowLogoOnStart is static, so it outlives the component
 * and separates the program's first start from a return to the scene. Both ways end in
 * ActivateResourceUpdate, the first after a timed wait, the other at once.
 */
#include "client/boot/LogoManager.h"

#include "client/config/ClientConfig.h"
#include "client/config/LanguageMgr.h"
#include "client/config/device/DeviceTool.h"
#include "client/config/device/PlayerPrefsX.h"
#include "client/config/package/PackageCustomCfgMgr.h"
#include "client/framework/Client.h"
#include "client/login/screens/UI_Logo_Panel.h"
#include "client/ui/panels/PanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/base/Format.h"
#include "engine/input/GameWindow.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <exception>

namespace {

// Logs errors: the game has to start even if the preferences are damaged.
template <class F> void GoOnAfterErrors(F&& step) try { step(); } catch (const std::exception& error) {
    Log::Error(Format("===> LogoManager start GameSetting: {0}", error.what()));
}

// Null stands for a missing entry and gives level 2.
void ApplyGraphicLevel(const Json* stored) {
    const int level = stored ? ToInt32(*stored) : 2;
    Log::Info(Format("===> LogoManager start lv: {0}", level));
    DeviceTool::ApplyGraphicLevel(level);
}

}  // namespace

void LogoManager::OnStarted() {
    if (const std::string& title = Client::Client_Config().Title; !title.empty())
        GameWindow::SetTitle(title);
    PackageCustomCfgMgr::GetInst();  // writes the package's settings over those of the build, before the logo and the downloads use them
    UIManager::GetInst();
    GoOnAfterErrors(ApplyGameSetting);
    if (ShowLogoOnStart) {
        PanelManager::CreatePanel("UIPrefab/UI_Logo_Panel", {this, &LogoManager::OnPanelCreated}, true);
        // The time runs from here, not from the panel's appearance, so a slow panel doesn't hold
        // up the update.
        StartRoutine(WaitForSplash());
    } else {
        ActivateResourceUpdate();
    }
    ShowLogoOnStart = false;
}

void LogoManager::OnPanelCreated(SceneObject* panel) { m_LogoPanel = &panel->Need<UI_Logo_Panel>(); }

// An exception from parsing leaves this method and is caught in OnStarted; neither setting is
// applied then.
void LogoManager::ApplyGameSetting() {
    constexpr std::string_view Key = "GameSetting";
    const bool isStored = PlayerPrefsX::HasKey(Key);
    Log::Info(Format("===> LogoManager start PlayerPrefsX GameSetting {0}", isStored));
    if (!isStored)
        return;
    // Scripts store the settings as the text of a JSON object.
    const std::string text = PlayerPrefsX::Get<std::string>(Key).value_or("");
    Log::Info(Format("===> LogoManager start GameSetting: {0}", text));
    const Json setting = Json::Parse(text);
    // Guarded separately, so that a level that can't be converted doesn't keep the language below
    // from being applied.
    GoOnAfterErrors([&] { ApplyGraphicLevel(setting.Find("GraphicLevel")); });
    // A value that isn't text is passed on as nullopt, while a missing entry makes no call.
    if (const Json* const language = setting.Find("LanguageType"))
        LanguageMgr::Instance().SetSavedLanguage(language->IsText() ? std::optional<std::string>(language->Text()) : std::nullopt);
}

Routine LogoManager::WaitForSplash() {
    // A negative time counts as zero: -1 gives no wait beyond the routine's own.
    co_await Seconds(std::max(PackageCustomCfgMgr::GetInst().SplashShowTime(), 0.0f));
    ActivateResourceUpdate();
}

void LogoManager::ActivateResourceUpdate() {
    if (m_ResourceUpdate)
        m_ResourceUpdate->SetActive(true);
}

const Class<LogoManager> LogoManager::s_Class("LogoManager", [](Builder<LogoManager>& c) {
    c.Base<Behaviour>();
    c.Saved("m_ResourceUpdate", &LogoManager::m_ResourceUpdate);
});
