#include "client/boot/GameManager.h"

#include "client/actors/BubbleInfo.h"
#include "client/actors/dolls/ShowCharacterModel.h"
#include "client/actors/dolls/ShowUIModel.h"
#include "client/assets/ResourceManager.h"
#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/pools/PoolModule.h"
#include "client/assets/texts/LanguageService.h"
#include "client/battle/TimelineModule.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/boot/LaunchManager.h"
#include "client/boot/update/BundleLoadManager.h"
#include "client/boot/update/ResourceUpdateModule.h"
#include "client/camera/CameraModule.h"
#include "client/config/device/DeviceTool.h"
#include "client/framework/AppFacade.h"
#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/net/messages/MessageManager.h"
#include "client/role/RoleController.h"
#include "client/scenes/SceneSchedulerCore.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/scenes/hub/GameHomeSceneControl.h"
#include "client/scripting/LuaManager.h"
#include "client/scripting/Util.h"
#include "client/scripting/timers/NormalScriptTimer.h"
#include "client/scripting/timers/ScalableScriptTimer.h"
#include "client/sdk/SDKManager.h"
#include "client/tools/LogViewer.h"
#include "client/ui/UITools.h"
#include "client/ui/boxes/UI_FadeInOut_Manager.h"
#include "client/ui/boxes/UI_SwitchScreen_Update.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "client/ui/elements/SortingLayerController.h"
#include "client/ui/language/WordFilterMgr.h"
#include "client/ui/panels/PanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "client/ui/text/EmojiConfigUtils.h"
#include "engine/base/Errors.h"
#include "engine/base/Format.h"
#include "engine/device/Screen.h"
#include "engine/draw/RenderSettings.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Pack.h"
#include "engine/tween/Tween.h"

#include <initializer_list>
#include <utility>

Ref<GameManager> GameManager::Instance() { return AppFacade::Instance().GetManager<GameManager>("GameManager"); }

// --- Modules ---

void GameManager::OnCreated() {
    Log::Info("===========> GameManager Awake");
    if (!Instance())  // a second GameManager, which a script may create, has no modules: so it drives and ends nothing
        RegisterModules();
}

void GameManager::RegisterModules() {
    SetModule("PoolModule", PoolModule::Instance().shared_from_this());
    SetModule("MessageManager", MessageManager::Instance().shared_from_this());
    SetModule("RoleController", RoleController::Instance().shared_from_this());
    SetModule("CameraModule", CameraModule::Create());
    SetModule("TimelineModule", TimelineModule::Create());
    SetModule("ScalableScriptTimer", std::make_shared<ScalableScriptTimer>());
    SetModule("NormalScriptTimer", std::make_shared<NormalScriptTimer>());
}

void GameManager::SetModule(std::string name, std::shared_ptr<GameModule> module) {
    modules.insert_or_assign(std::move(name), std::move(module));
}

std::shared_ptr<GameModule> GameManager::GetGameModule(std::string_view name) const {
    const auto found = modules.find(name);
    if (found == modules.end())
        throw KeyError("There is no game module " + std::string(name) + ".");
    return found->second;
}

template <class... P> void GameManager::TellModules(void (GameModule::*hook)(P...), std::type_identity_t<P>... values) {
    for (const auto& [name, module] : modules)
        (module.get()->*hook)(values...);
}

// --- Scripts ---

void GameManager::OnStarted() {
    StartRoutine(StartWhenLoaded());
    TellModules(&GameModule::OnStart);
}

// Starts the scripts without waiting for Init, which LaunchManager only calls once scripts have set IsPrivacyOk. While the servers are
// closed, this begins before the packs are loaded.
Routine GameManager::StartWhenLoaded() {
    const auto isLoaded = [] { return ResourceManager::GetInst()->ResourceLoadOk(); };
    if (!isLoaded())
        co_await Until(isLoaded);
    StartLuaGame();
}

void GameManager::Init() {
    GetSceneObject().KeepAcrossLoads();
    Tween::SetDefaultEasing(Easing::Linear);
    StartRoutine(LuaStartRoutine());
    Screen::SetNeverSleep(true);
}

Routine GameManager::LuaStartRoutine() {
    co_await BundleLoadManager::GetInst()->LoadResource();
    co_await NextFrame();
    StartLuaGame();
}

void GameManager::StartLuaGame() {
    if (initialize)
        return;
    const auto waiting = UI_Waiting_Panel_Manager::GetInstance();
    if (Client::IsIOSSPMode)
        waiting->SetForceSilentMode(true);
    const Ref<LuaManager> scripts = LuaManager::Instance();
    // These tables may have been read before there were packs, or before an update.
    EmojiConfigUtils::Clear();
    LanguageService::Clear();
    SortingLayerController::ForgetPanelConfig();
    scripts->InitStart();
    WordFilterMgr::Instance().Initialize();
    scripts->DoFile("PreLoad");
    scripts->DoFile("Base/Game_C");
    Util::CallNeeded("lua/Base/Game_C.lua", "Game", "OnInitOK");
    scripts->DoFile("Base/EventManager");
    initialize = true;
    if (!IsPrivacyOk)
        Log::Info("The login screen comes when a script has set VantorFramework.GameManager.IsPrivacyOk.");
}

// --- Frames ---

void GameManager::OnFrame() {
    LogViewer::ShowOnTaps();  // before anything that can throw: then the log is needed most
    RunSteps(unscaledAccumulator, unscaledFrame, Clock::UnscaledDeltaTime(), &GameModule::OnUnscaledFixedUpdate);
    RunSteps(scaledAccumulator, scaledFrame, Clock::DeltaTime(), &GameModule::OnScaledFixedUpdate);
    TellModules(&GameModule::OnUpdate);
    FollowAccount();
}

// Runs all steps that are due, however long the frame was. Scripts may set ExecuteFrameTime at any time, also to 0 or NaN.
void GameManager::RunSteps(float& accumulator, std::uint64_t& frame, float seconds, void (GameModule::*step)(std::uint64_t)) {
    accumulator += seconds;
    while (!(accumulator < ExecuteFrameTime)) {
        const float rest = accumulator - ExecuteFrameTime;
        if (!(rest < accumulator)) {  // the steps would never end
            if (!std::exchange(m_IsStepReported, true))
                Log::Error(Format("GameManager.ExecuteFrameTime is {0}: no module goes on.", ExecuteFrameTime));
            accumulator = 0;
            return;
        }
        m_IsStepReported = false;
        ++frame;
        accumulator = rest;
        TellModules(step, frame);
    }
}

void GameManager::OnLateFrame() { TellModules(&GameModule::OnLateUpdate); }

void GameManager::SetTimeScale(float scale) {
    GameSpeed::timeScale = scale;
    Clock::SetTimeScale(scale);
}

// Leaves the game when the player has logged out of the account on the platform, or has switched to another one.
void GameManager::FollowAccount() {
    if (isPaused)
        return;
    const auto leave = [] {
        if (const Ref login = LoginManager::Instance(); login && login->HasSession())
            login->Logout();
    };
    if (SDKManager::isLogoutSucc) {
        SDKManager::Instance().Initialize();
        leave();
    }
    if (std::exchange(SDKManager::isSwitchAcc, false))
        leave();
}

// --- The program is left, and comes back ---

void GameManager::OnAppPaused(bool paused) {
    constexpr double LongestAbsence = 600;  // seconds; after that there may be a new version
    Log::Info(Format("==========> OnApplicationPause {0}", paused));
    isPaused = paused;
    if (paused) {
        pauseTime = NetUtil::GetTickCount();
        return;
    }
    DeviceTool::KeepResolution();
    const double away = static_cast<double>(NetUtil::GetTickCount() - pauseTime) / 1000;  // in seconds
    const Scene* const scene = Scenes::Active();
    const std::string name = scene ? scene->Name() : "";
    if (const Ref login = LoginManager::Instance(); login && name != "Scenes_Launcher" && away >= LongestAbsence) {
        login->JumpToCheckUpdate();
        Log::Info("==========> LoginManager.Instance.JumpToCheckUpdate()");
    }
    Log::Info(Format("==========> delta {0}, scene.name {1}", away, name));
}

void GameManager::OnAppQuit() { TellModules(&GameModule::Close); }

void GameManager::OnDestroyed() {
    if (modules.empty())
        return;
    if (LuaManager* const scripts = LuaManager::Instance())
        scripts->Close();
    Log::Info("~GameManager was destroyed");
}

// --- Questions of the scripts ---

int GameManager::GetLogicFrame() const { return GetGameModule<NormalScriptTimer>("NormalScriptTimer")->GetLogicFrame(); }
int GameManager::GetBattleLogicFrame() const { return GetGameModule<ScalableScriptTimer>("ScalableScriptTimer")->GetBattleLogicFrame(); }

void GameManager::CheckFunctionState(const std::string& function, const ScriptFunction& callback) {
    if (callback)
        StartRoutine(LaunchManager::Instance().CheckFunctionState(function, callback));
}

void GameManager::CheckIAPConn(const ScriptFunction& callback) {
    if (callback)
        StartRoutine(LaunchManager::Instance().CheckAppState(callback));
}

// --- Back to the launcher ---

namespace {

// Clears the scenes if the scripts have failed to do so, or have entered another scene since. Else the next game couldn't enter the scene
// where this one ended.
void ForgetPlaces() {
    if (const SceneSchedulerNative* const scenes = SceneSchedulerNative::Instance(); scenes && !scenes->Core->IsClear())
        SceneSchedulerNative::ClearScene();
}

bool IsLoading() {
    const Ref packs = AssetBundleModule::GetInst();
    if (!packs || !packs->IsActiveAndEnabled())  // scripts may have destroyed or disabled it: then no load ever ends
        return false;
    const SceneSchedulerNative* const scenes = SceneSchedulerNative::Instance();
    return packs->IsLoadingAB() || (scenes && scenes->Core->IsStillLoading());
}

// Throws MissingReference when there is no camera module: scripts may have destroyed the GameManager that had it, and made another one.
CameraModule& Cameras() {
    const auto cameras = CameraModule::Instance();
    if (!cameras)
        ThrowMissingReference();
    return *cameras;
}

// Runs all steps, even if one throws because of what scripts have done: the player has to get out of the game.
void AttemptEach(std::initializer_list<void (*)()> steps) {
    for (const auto step : steps)
        Attempt(step);
}

}  // namespace

// Ends the game for LoginManager. When the player comes back to an unfinished update after a long absence, that update is still under
// way, and would disturb the next one.
static Routine EndGame() {
    if (const Ref update = ResourceUpdateModule::GetInst())
        update->BreakOff();
    if (const Ref game = GameManager::Instance()) {
        co_await game->Reset();
        if (game)
            game->StartRoutine(game->StartWhenLoaded());  // the login screen waits for IsPrivacyOk, which scripts set
    }
}

[[maybe_unused]] static const bool s_EndsForLogin = (LoginManager::EndGame = EndGame, true);

Routine GameManager::Reset() {
    AttemptEach({[] { Cameras().ResetModule(); }, UI_SwitchScreen_Update::ReleaseAll});
    while (IsLoading())
        co_await NextFrame();
    AttemptEach({[] { Util::CallMethod("Game", "Clear"); },
                 [] { VantorBattleEngine::Pause(true); },  // a running skill would use the scene and the panels that are removed now
                 ForgetPlaces, LanguageService::Clear,
                 [] {
                     if (UI_FadeInOut_Manager::IsExist())
                         UI_FadeInOut_Manager::GetInst()->CloseUI();
                 }});
    while (IsLoading())
        co_await NextFrame();
    AttemptEach({PanelManager::Clear, [] { ShowUIModel::GetInst()->ClearAllModeDoll(); },
                 [] { ShowCharacterModel::GetInst()->HidePlayerModel(); }});
    co_await NextFrame();
    EndPacks();
    co_await NextFrame();
    EndScripts();
    co_await NextFrame();
    RestoreForLauncher();
    initialize = false;
}

void GameManager::EndPacks() {
    // Closing the packs destroys the assets that names over heads and pooled objects use, so these are released first.
    AttemptEach({BubbleInfo::ReleaseAllSubNode, [] { PoolModule::Instance().Clear(true); },
                 [] {
                     if (const Ref packs = AssetBundleModule::GetInst())
                         packs->AssetBundleModuleReset();
                     else
                         AssetBundleModule::CloseAll();  // or the next game couldn't open them
                 }});
    GetGameModule<ScriptTimer>("ScalableScriptTimer")->Reset();
    GetGameModule<ScriptTimer>("NormalScriptTimer")->Reset();
    ResourceManager::Reset();
}

void GameManager::EndScripts() {
    if (LuaManager* const scripts = LuaManager::Instance())
        scripts->Close();
    AttemptEach({ForgetPlaces, PanelManager::Clear,  // scripts may have opened scenes and panels since, which nobody could close later
                 [] {
                     // If scripts have requested the overlay since the packs were closed, it would wait for its
                     // panel for ever.
                     if (UI_Waiting_Panel_Manager::IsExist())
                         UI_Waiting_Panel_Manager::GetInstance()->ClosedUI();
                 }});
}

void GameManager::RestoreForLauncher() {
    WordFilterMgr::Instance().Release();
    SetTimeScale(1);  // scripts may have stopped game time, which the launcher needs
    AttemptEach({UIManager::Restore, UITools::ShowAllUI,  // the launcher's screens may be hidden or ignore touches
                 [] { BubbleInfo::SetUICanvas3DObjShow(true); },  // the last scene may have hidden all names
                 [] { Cameras().Enable = true; },  // an animation that moved the camera may have disabled it
                 [] { VantorBattleEngine::Pause(false); }});  // else effects of the next game never end
    RenderSettings::Fog = false;
    Pack::UnloadUnused();  // the next start loads its assets anew
    GameHomeSceneControl::isFirstEnterHome = true;
}

const Class<GameManager> GameManager::s_Class("VantorFramework.GameManager", [](Builder<GameManager>& c) {
    c.Base<Manager>();
    c.FrameOrder(-100);  // before the network, gestures and scripts
    c.LateOrder(-100);   // after the scripts, before everything that follows the cameras
    c.Function("Init", &GameManager::Init);
    c.Function("GetGameModule", [](const GameManager& manager, std::string_view name) { return manager.GetGameModule(name); });
    c.Function("SetTimeScale", &GameManager::SetTimeScale);
    c.Function("GetTimeScale", &GameManager::GetTimeScale);
    c.Function("GetLogicFrame", &GameManager::GetLogicFrame);
    c.Function("GetBattleLogicFrame", &GameManager::GetBattleLogicFrame);
    c.Function("CheckIAPConn", &GameManager::CheckIAPConn);
    c.Function("CheckFunctionState", &GameManager::CheckFunctionState);
    c.Variable("LoicFrameTime", &LoicFrameTime);
    c.Variable("ExecuteFrameTime", &ExecuteFrameTime);
    c.Variable("IsPrivacyOk", &IsPrivacyOk);
});
