#pragma once

#include "engine/script/ScriptReference.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class AudioManager;
class ClassInfo;
class DownloadManager;
class GameManager;
class InputManager;
class LoginManager;
class LuaManager;
class SDKPushVexo;
class UI_FadeInOut_Manager;
class UI_Waiting_Panel_Manager;

// Gives scripts access to the running client: its managers, the server's clock, the word filter and others.
class LuaHelper {
public:
    // --- Managers: null until the framework has created them; the last two are never null ---

    static AudioManager* GetAudioManager();
    static LoginManager* GetLoginManager();
    static GameManager* GetGameManager();
    static LuaManager* GetLuaManager();
    static SDKPushVexo* GetPushManager();
    static DownloadManager* GetDownloadManager();
    static InputManager* GetInputManager();
    static std::shared_ptr<UI_FadeInOut_Manager> GetFadeInOutControl();
    static std::shared_ptr<UI_Waiting_Panel_Manager> GetNetConnectingControl();

    // --- The game server's clock ---

    static std::uint64_t GetTickCount();     // the game server's time, in milliseconds since 1970 (UTC)
    static std::uint64_t GetCurTime();       // the game server's time, in seconds since 1970 (UTC)
    static std::uint64_t GetCurLocalTime();  // the game server's time in its own time zone, in seconds since 1970

    // After so many logic frames of real time, calls the function of RegesiterTimerCallBack with the number that is returned now. A
    // logic frame lasts 0.05 s.
    static std::uint64_t RegisterNormalTimePoint(std::int32_t frames);
    // After so many logic frames of game time, calls the function of RegesiterTimerCallBack with the number that is returned now. A
    // logic frame lasts 0.05 s.
    static std::uint64_t RegisterScalableTimePoint(std::int32_t frames);

    // --- Call a script's function with this text ---

    // Calls the function with these bytes, and logs how many there are.
    static void OnCallLuaFunc(const std::string& bytes, const ScriptFunction& function);
    static void OnJsonCallFunc(const std::string& text, const ScriptFunction& function);  // calls the function with this text

    // --- What players type: see WordFilterMgr ---

    static bool HasFilterWord(std::string_view text);
    static void SetWordFilterPattern(std::string_view separators);
    // Returns the text with each character of a forbidden word replaced by the character with this code, by default "*".
    static std::string FilterWord(std::string_view text, double replacement = '*');
    static bool IsValidName(std::string_view name);  // whether CodeRanges.json allows all of the name, and no forbidden word is in it

    // --- While the player waits: see UI_Waiting_Panel_Manager ---

    // With true, the waiting overlay doesn't appear for new waits, and disappears if there is a wait for the game servers. With
    // false, it appears again if there is such a wait.
    static void SetReconnectSilentModel(bool on);
    // With true, the waiting overlay disappears, and doesn't appear for new waits. Switching this off shows "Connecting...", even if
    // there is no wait, until the next UI_Waiting_Panel_Manager.HideUI.
    static void SetReconnectForceSilentModel(bool on);

    // --- This build and its servers ---

    static const ClassInfo* GetType(std::string_view name);       // a class by its full name, or nothing
    static std::optional<std::string> GetServerNameByID(int id);  // "Error" when there is no server with this id
    static std::string GetServerDebugFileContent();               // the text of debug.json; empty after an error
    static std::string GetServerPackageConfigContent();           // the text of package_config.json; empty after an error
    static bool IsReviewMode();                                   // whether this build is for a store's reviewers
    static std::string GetSystemLanguageName();                   // the device's language, such as "English"

private:
    static const Class<LuaHelper> s_Class;
};
