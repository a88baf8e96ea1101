#pragma once

#include "client/framework/GameModule.h"
#include "client/framework/GameSpeed.h"
#include "client/framework/messages/Manager.h"
#include "client/net/NetUtil.h"
#include "engine/base/OrderedMap.h"
#include "engine/frame/Routine.h"
#include "engine/script/ScriptReference.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

// Keeps the game running: drives its modules, starts the scripts once the packs are there, and takes everything down before
// the client goes back to its launcher.
class GameManager final : public Manager {
public:
    static inline bool initialize = false;             // the scripts have started
    static inline float LoicFrameTime = 0.05f;         // seconds of a logic frame: 3 fixed updates; setting this does nothing
    static inline float ExecuteFrameTime = 1.0f / 60;  // seconds between fixed updates, in real time and in game time
    static inline bool isPaused = false;
    static inline bool IsPrivacyOk = false;            // scripts set it when the player has consented; the login screen waits for it

    static Ref<GameManager> Instance();  // null until the framework has created the managers

    // Begins the game: keeps this object when scenes change, and starts the scripts a frame after the packs are loaded, unless they
    // run already.
    void Init();
    // Starts the scripts as soon as the packs are loaded, unless they run already.
    Routine StartWhenLoaded();
    // Ends the running game, over several frames. The caller runs this routine and waits for its end.
    Routine Reset();

    // Returns a part of the running game, such as "CameraModule". Throws a KeyError when there is no module with this name.
    std::shared_ptr<GameModule> GetGameModule(std::string_view name) const;
    template <class T> std::shared_ptr<T> GetGameModule(std::string_view name) const {
        return std::dynamic_pointer_cast<T>(GetGameModule(name));
    }

    float GetTimeScale() const { return GameSpeed::timeScale; }  // returns what SetTimeScale was given last
    void SetTimeScale(float scale);                              // 1: game time runs as fast as real time; 0: it stands still

    int GetLogicFrame() const;        // how many logic frames of real time there were since the GameManager was created
    int GetBattleLogicFrame() const;  // how many logic frames of game time there were since the GameManager was created

    // Asks the file server whether a function of the game is switched on, and calls back with a boolean. It is on while the server has
    // the file "GROUP/switch/FUNCTION", where GROUP is the name of this client's group of servers.
    void CheckFunctionState(const std::string& function, const ScriptFunction& callback);
    // Asks the file server whether it knows this application, and calls back. By then, Client::OnlineState is Online, or Offline if
    // the server doesn't know the application or the request failed. Without an HTTP address of the server, only logs an error.
    void CheckIAPConn(const ScriptFunction& callback);

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnAppPaused(bool paused) override;
    void OnAppQuit() override;
    void OnDestroyed() override;

private:
    static const Class<GameManager> s_Class;

    void RegisterModules();
    void SetModule(std::string name, std::shared_ptr<GameModule> module);
    template <class... P> void TellModules(void (GameModule::*hook)(P...), std::type_identity_t<P>... values);
    Routine LuaStartRoutine();
    void StartLuaGame();
    void RunSteps(float& accumulator, std::uint64_t& frame, float seconds, void (GameModule::*step)(std::uint64_t));
    void FollowAccount();
    void EndPacks();
    void EndScripts();
    void RestoreForLauncher();

    OrderedMap<std::string, std::shared_ptr<GameModule>> modules;  // in the order in which they are called
    std::uint64_t pauseTime = NetUtil::GetTickCount();             // when the app last went to the background, in milliseconds
    std::uint64_t unscaledFrame = 0, scaledFrame = 0;              // steps so far
    float unscaledAccumulator = 0, scaledAccumulator = 0;          // seconds that are no step yet
    bool m_IsStepReported = false;
};
