/*
 * Offers parts of the client to scripts as static functions and registers them, by name, in
 * s_Class at the end. Most bodies pass the call on to a singleton or to a manager that AppFacade
 * looks up, and the class itself holds no data between calls. The few with work of their own
 * convert units or numbers, or turn a file error into an empty text. Time points need two
 * registrations from a script: the callback, and then each point in time.
 */
#include "client/boot/LuaHelper.h"

#include "client/actors/dolls/ShowCharacterModel.h"
#include "client/actors/dolls/ShowUIModel.h"
#include "client/assets/ResourceManager.h"
#include "client/audio/AudioManager.h"
#include "client/boot/DownloadManager.h"
#include "client/boot/GameManager.h"
#include "client/boot/LaunchManager.h"
#include "client/config/ServerListConfig.h"
#include "client/config/StringConst.h"
#include "client/framework/AppFacade.h"
#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/looks/GameTownShaderControl.h"
#include "client/net/ServerTime.h"
#include "client/role/LuaGuild.h"
#include "client/role/LuaPlayer.h"
#include "client/scenes/hub/GameGuildSceneControl.h"
#include "client/scenes/hub/GameHomeSceneControl.h"
#include "client/scenes/hub/GameTownSceneControl.h"
#include "client/scripting/LuaManager.h"
#include "client/scripting/timers/ScriptTimer.h"
#include "client/sdk/SDKManager.h"
#include "client/sdk/SDKPushVexo.h"
#include "client/sdk/WenkSDKMgr.h"
#include "client/story/DialogueMgr.h"
#include "client/tools/LogViewer.h"
#include "client/ui/boxes/UI_FadeInOut_Manager.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "client/ui/gestures/InputManager.h"
#include "client/ui/language/WordFilterMgr.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/device/Device.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <cmath>

namespace {

// The names passed here are those under which StartUpCommand adds the managers, and they can
// differ from the class: the InputManager is "UserInput", the SDKPushVexo is "PushMgr". A name
// changed in that table has to be changed here too.
template <class T> T* Find(std::string_view name) { return AppFacade::Instance().GetManager<T>(name); }

// Both timers are modules of the same class, ScriptTimer, so the name alone decides whether real
// time or game time is counted. The GameManager and the module have to exist by now, as neither is
// tested. With logic frames of 0.05 s, 20 frames make one second.
std::uint64_t RegisterAfter(std::int32_t frames, const char* timer) {
    const Ref game = GameManager::Instance();
    return game->GetGameModule<ScriptTimer>(timer)->RegisterAfter(frames);
}

// Takes the getter instead of a finished path, so that the try around the whole function also
// covers LaunchManager::Instance() and the making of the path. A std::exception ends as a log
// entry and an empty text, which the caller can't tell from an empty file.
std::string TextOf(std::string (LaunchManager::*path)() const) try {
    return Files::ReadText((LaunchManager::Instance().*path)());
} catch (const std::exception& error) {
    Log::Exception(error.what());
    return "";
}

}  // namespace

// Asks the class itself, not AppFacade, so the name "AudioMgr" from StartUpCommand isn't needed
// here.
AudioManager* LuaHelper::GetAudioManager() { return AudioManager::Instance(); }
LoginManager* LuaHelper::GetLoginManager() { return Find<LoginManager>("LoginManager"); }
GameManager* LuaHelper::GetGameManager() { return GameManager::Instance().Get(); }
LuaManager* LuaHelper::GetLuaManager() { return LuaManager::Instance(); }
SDKPushVexo* LuaHelper::GetPushManager() { return Find<SDKPushVexo>("PushMgr"); }
DownloadManager* LuaHelper::GetDownloadManager() { return Find<DownloadManager>("DownloadManager"); }
InputManager* LuaHelper::GetInputManager() { return Find<InputManager>("UserInput"); }
// Returned as a shared_ptr, as is the next one: a caller that keeps the result keeps the object
// alive.
std::shared_ptr<UI_FadeInOut_Manager> LuaHelper::GetFadeInOutControl() { return UI_FadeInOut_Manager::GetInst(); }
std::shared_ptr<UI_Waiting_Panel_Manager> LuaHelper::GetNetConnectingControl() { return UI_Waiting_Panel_Manager::GetInstance(); }

std::uint64_t LuaHelper::GetTickCount() { return ServerTime::GetCurTime(); }
// Integer division drops the rest: 1999 ms gives 1 s. Use GetTickCount where parts of a second
// matter.
std::uint64_t LuaHelper::GetCurTime() { return ServerTime::GetCurTime() / 1000; }
std::uint64_t LuaHelper::GetCurLocalTime() { return ServerTime::GetCurLocalTime() / 1000; }
// The number returned is the only link between this request and the later callback, so the script
// has to remember it.
std::uint64_t LuaHelper::RegisterNormalTimePoint(std::int32_t frames) { return RegisterAfter(frames, "NormalScriptTimer"); }
std::uint64_t LuaHelper::RegisterScalableTimePoint(std::int32_t frames) { return RegisterAfter(frames, "ScalableScriptTimer"); }

// The function runs before the log line, so an exception that leaves it also skips the log. The
// size counts bytes, not characters: three Chinese characters in UTF-8 count as 9.
void LuaHelper::OnCallLuaFunc(const std::string& bytes, const ScriptFunction& function) {
    function(bytes);
    Log::Warning("OnCallLuaFunc length:>>" + ToText(bytes.size()));
}

void LuaHelper::OnJsonCallFunc(const std::string& text, const ScriptFunction& function) { function(text); }

bool LuaHelper::HasFilterWord(std::string_view text) { return WordFilterMgr::Instance().HasFilterWord(text); }
void LuaHelper::SetWordFilterPattern(std::string_view separators) { WordFilterMgr::Instance().SetWordFilterPattern(separators); }
// Drops the fraction and then keeps the low 16 bits of the number: 42.9 gives 42, which is "*",
// and 65578 (65536 + 42) gives "*" as well. A character beyond U+FFFF therefore can't be used as
// the replacement.
std::string LuaHelper::FilterWord(std::string_view text, double replacement) {
    // Scripts may pass any number, and converting one outside of the integer's range is undefined.
    const bool isCode = std::abs(replacement) < 0x1p31;
    // The comparison is false for NaN too, so NaN, like 2147483648 and above, becomes code 0 and
    // never reaches the conversion to an integer.
    return WordFilterMgr::Instance().Filter(text, static_cast<char16_t>(isCode ? static_cast<std::int32_t>(replacement) : 0));
}
// The character check comes first, and the word filter is asked only about names that pass it.
bool LuaHelper::IsValidName(std::string_view name) { return !WordFilterMgr::Instance().HasNontext(name) && !HasFilterWord(name); }

// The control is used without a null test, which relies on GetInstance creating it when needed.
void LuaHelper::SetReconnectSilentModel(bool on) {
    GetNetConnectingControl()->SetSilentMode(on);
    Log::Info(Format("设置重连静默模式{0}", on));
}

// Kept by the control as a switch separate from the one above, so turning one off doesn't go
// through the other's setter.
void LuaHelper::SetReconnectForceSilentModel(bool on) { GetNetConnectingControl()->SetForceSilentMode(on); }

const ClassInfo* LuaHelper::GetType(std::string_view name) { return ClassInfo::Find(name); }
std::optional<std::string> LuaHelper::GetServerNameByID(int id) { return ServerListConfig::Instance().GetServerNameByID(id); }
// The member pointer picks the file; reading and error handling are the same for this and the next
// function.
std::string LuaHelper::GetServerDebugFileContent() { return TextOf(&LaunchManager::DebugFilePath); }
std::string LuaHelper::GetServerPackageConfigContent() { return TextOf(&LaunchManager::PackageConfigFilePath); }
// Reads the flag at each call, so a script sees its present value, not the one from the time of
// registration.
bool LuaHelper::IsReviewMode() { return Client::IsIOSSPMode; }
std::string LuaHelper::GetSystemLanguageName() { return Device::Profile().Language; }

// The strings are the interface that scripts see. A C++ method can be renamed freely as long as
// its string stays, and a string such as "RegesiterTimerCallBack" has to keep its exact spelling,
// because a change would break scripts without any error from the C++ compiler.
const Class<LuaHelper> LuaHelper::s_Class("LuaHelper", [](Builder<LuaHelper>& c) {
    c.Label("VantorFramework.LuaHelper");
    // The lambdas take no parameters, so scripts call these two without arguments, whatever
    // GetInst itself accepts.
    c.Function("GetPanelManager", [] { return PanelManager::GetInst(); });
    c.Function("GetResManager", [] { return ResourceManager::GetInst(); });
    c.Function("GetAudioManager", &LuaHelper::GetAudioManager);
    c.Function("GetLoginManager", &LuaHelper::GetLoginManager);
    c.Function("GetGameManager", &LuaHelper::GetGameManager);
    c.Function("GetLuaManager", &LuaHelper::GetLuaManager);
    c.Function("GetPushManager", &LuaHelper::GetPushManager);
    c.Function("GetDownloadManager", &LuaHelper::GetDownloadManager);
    c.Function("GetInputManager", &LuaHelper::GetInputManager);
    c.Function("GetFadeInOutControl", &LuaHelper::GetFadeInOutControl);
    c.Function("GetNetConnectingControl", &LuaHelper::GetNetConnectingControl);
    // From here to GetDialogueMgr, each entry is bound straight to the GetInst of the class
    // concerned, so there is no LuaHelper method to change for them.
    c.Function("GetShowUIModel", &ShowUIModel::GetInst);
    c.Function("GetShowCharacterModel", &ShowCharacterModel::GetInst);
    c.Function("GetGameTownShaderControl", &GameTownShaderControl::GetInst);
    c.Function("GetHomeSceneControl", &GameHomeSceneControl::GetInst);
    c.Function("GetGuildSceneControl", &GameGuildSceneControl::GetInst);
    c.Function("GetGameTownSceneControl", &GameTownSceneControl::GetInst);
    c.Function("GetDialogueMgr", &DialogueMgr::GetInst);

    // Asks Self() anew at each call, as does the next one, so the script gets the object that
    // belongs to the player at that moment.
    c.Function("GetMe", [] { return Player::Self().GetLua(); });
    c.Function("GetMyGuild", [] { return Guild::Self().GetLua(); });

    c.Function("GetTickCount", &LuaHelper::GetTickCount);
    c.Function("GetCurTime", &LuaHelper::GetCurTime);
    c.Function("GetCurLocalTime", &LuaHelper::GetCurLocalTime);
    c.Function("RegisterNormalTimePoint", &LuaHelper::RegisterNormalTimePoint);
    c.Function("RegisterScalableTimePoint", &LuaHelper::RegisterScalableTimePoint);
    // One callback serves both the normal and the scalable time points. It gets just the number,
    // so the script has to find out from that number what was due.
    c.Function("RegesiterTimerCallBack", &ScriptTimer::RegisterOnTimeCallback);

    c.Function("OnCallLuaFunc", &LuaHelper::OnCallLuaFunc);
    c.Function("OnJsonCallFunc", &LuaHelper::OnJsonCallFunc);
    c.Function("HasFilterWord", &LuaHelper::HasFilterWord);  // whether a forbidden word is in the text
    // Sets further characters that don't hide a forbidden word when they stand between its letters, written as within the brackets of
    // a regular expression.
    c.Function("SetWordFilterPattern", &LuaHelper::SetWordFilterPattern);
    // A default argument of C++ isn't part of a function pointer, so it has to be given again for
    // scripts. 42 is the code of "*", the default in the declaration; change both together.
    c.Function("FilterWord", &LuaHelper::FilterWord, Defaults(42.0));
    c.OneErrorText("FilterWord");
    c.Function("IsValidName", &LuaHelper::IsValidName);

    c.Function("SetReconnectSilentModel", &LuaHelper::SetReconnectSilentModel);
    c.Function("SetReconnectForceSilentModel", &LuaHelper::SetReconnectForceSilentModel);

    c.Function("GetType", &LuaHelper::GetType);
    c.Function("GetPlatformFlag", [] { return 2; });  // always 2
    c.Function("GetServerNameByID", &LuaHelper::GetServerNameByID);
    c.Function("GetServerDebugFileContent", &LuaHelper::GetServerDebugFileContent);
    c.Function("GetServerPackageConfigContent", &LuaHelper::GetServerPackageConfigContent);
    // Two script names for one method, so both always give the same answer.
    c.Function("IsIOSSPMode", &LuaHelper::IsReviewMode);
    c.Function("IsReviewMode", &LuaHelper::IsReviewMode);
    c.Function("GetSystemLanguageName", &LuaHelper::GetSystemLanguageName);
    c.Function("GetCSLangTypeList", &StringConst::CSLanguageTypeList);
    c.Function("ShowLogForGM", &LogViewer::Show);

    // Reports a purchase to the platform: the event "10004". Its data is a JSON object with "price", "item_name" and "game_order_id".
    // Ignores all other events.
    c.Function("SetAutoDefineEvent", [](std::string_view event, std::string_view data) { WenkSDKMgr::Inst().LogEvents(event, data); });
    // Sends an order, a JSON object, to the platform. The function gets the result later.
    c.Function("PayItem", [](std::string_view order, const ScriptFunction& callback) { SDKManager::Instance().Pay(order, callback); });
    // Does nothing.
    c.Function("ChangeLanguage", [](std::string_view language) { SDKManager::Instance().OnChangeLanguage(language); });
    // Reports to the platform that the player has finished the tutorial.
    c.Function("CompleteTutorial", [] { SDKManager::Instance().OnTutorialComplete(); });
    // Whether the account may pay outside the platform's store.
    c.Function("IsSupporThirdPay", [] { return SDKManager::SupportThirdPay; });
    // Whether the debug settings had "yomp_web_activity" 1 at the login.
    c.Function("IsSupportWebActivity", [] { return SDKManager::SupportWebActivity; });

    // --- Kept for scripts that call them ---
    c.Function("SetGameData", [](std::string_view, int, std::string_view) {});  // does nothing
    // The empty body lets an old script's call succeed and return nothing; without the entry, the
    // name would be missing for that script.
    c.Function("SetEconomy", [](std::string_view, int, float) {});              // does nothing
    c.Function("PaySuccess", [](std::string_view) {});                          // does nothing
    c.Function("SwitchAccBySDK", [](int) {});                                   // does nothing
    c.Function("ShowPersonalCenter", [] {});                                    // does nothing
    c.Function("ShowCustomService", [] {});                                     // does nothing
});
