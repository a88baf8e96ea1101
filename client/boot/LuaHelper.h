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
    // --- Managers: null before the start ---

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

    static std::uint64_t GetTickCount();     // in milliseconds since 1970
    static std::uint64_t GetCurTime();       // in seconds
    static std::uint64_t GetCurLocalTime();  // in the server's own zone

    // After so many logic frames of real time, calls the scripts' timer callback with the number that is returned now. A logic frame
    // lasts 0.05 s.
    static std::uint64_t RegisterNormalTimePoint(std::int32_t frames);
    // After so many logic frames of game time, calls the scripts' timer callback with the number that is returned now. A logic frame
    // lasts 0.05 s.
    static std::uint64_t RegisterScalableTimePoint(std::int32_t frames);

    // --- Answers that native code hands on to a script's function, if it is still there ---

    static void OnCallLuaFunc(const std::string& bytes, const ScriptFunction& function);
    static void OnJsonCallFunc(const std::string& text, const ScriptFunction& function);

    // --- What players type: see WordFilterMgr ---

    static bool HasFilterWord(std::string_view text);
    static void SetWordFilterPattern(std::string_view separators);
    // Each character of a forbidden word becomes the one with this code.
    static std::string FilterWord(std::string_view text, double replacement = '*');
    static bool IsValidName(std::string_view name);

    // --- While the player waits: see UI_Waiting_Panel_Manager ---

    static void SetReconnectSilentModel(bool on);  // with true, new waits aren't shown, and one for the game servers is hidden
    // With true, no wait is shown. With false, "Connecting..." is shown, even if nobody waits, until a wait is ended by HideUI.
    static void SetReconnectForceSilentModel(bool on);

    // --- This build and its servers ---

    static const ClassInfo* GetType(std::string_view name);       // a class by its full name, or nothing
    static std::optional<std::string> GetServerNameByID(int id);
    static std::string GetServerDebugFileContent();               // the text of debug.json; empty after an error, which is logged
    static std::string GetServerPackageConfigContent();           // the text of package_config.json; empty after an error, which is logged
    static bool IsReviewMode();                                   // the build that a store's reviewers see
    static std::string GetSystemLanguageName();                   // "English", "ChineseSimplified"

private:
    static const Class<LuaHelper> s_Class;
};
