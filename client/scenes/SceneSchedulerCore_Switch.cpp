// The change from one set of scenes to another.
#include "client/scenes/SceneSchedulerCore.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/scenes/LoadingManager.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/scripting/LuaManager.h"
#include "engine/base/Format.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Rendering.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/pack/Pack.h"

namespace {

constexpr float GCInterval = 600;  // seconds, on phones with much memory
constexpr int MostFramesForLooks = 100;  // frames to wait for Rendering::DrawAhead: scripts may always create more objects to prepare

bool IsLoadingAB() {
    const Ref packs = AssetBundleModule::GetInst();
    return packs && packs->IsLoadingAB();
}

// An error of the scripts must not leave the player behind the loading screen.
void CallLuaFunction(const ScriptFunction& function) {
    try {
        function();
    } catch (const std::exception& error) {
        LogException(error, "in a callback of a change of scenes");
    }
}

}  // namespace

Routine SceneSchedulerCore::RunSceneSwitch(int alias) {
    const int firstFrame = Clock::FrameCount();
    AssetBundleModule::IsGCInThisLoading = DecideGC();
    SetPointer fromSet, toSet;
    if (!ResolveSceneSets(CurrentAlias, alias, fromSet, toSet))
        co_return;
    m_bIsBusy = true;
    LoadSet = BuildLoadSet(fromSet, toSet);
    // Scripts, and hooks of objects that are hidden or shown, may clear all scenes. Then this routine ends, and another change may
    // have begun.
    const auto isCleared = [this, clears = m_Clears] { return clears != m_Clears; };

    const bool wasLoaded = LoadSet->IsLoaded();
    const bool checkPassed = CallLuaCheckLoading();
    if (isCleared())
        co_return;
    const auto screen = std::make_shared<LoadingManager>();
    screen->LoadingType = wasLoaded && checkPassed ? DisplayLoadingType::Fade : DisplayLoadingType::Scene;
    screen->FadeDuration = FadeDuration;
    WaitProgress = 0;
    WaitTicks = 0;
    InLoading = true;
    bool showLoading = (NeedLoading && (!wasLoaded || KeepLoading)) || IsLoadingAB();
    if (showLoading)
        co_await screen->Start();

    while (IsLoadingAB())
        co_await NextFrame();
    SetPointer(LoadSet)->SetVisible(false);  // a copy of the pointer, as hooks may begin a change that replaces LoadSet
    if (!wasLoaded || !checkPassed)
        co_await LoadSet->LoadScene();
    if (!isCleared())
        CallLuaFunction(LoadedCallback);
    if (isCleared())
        co_return;
    if (const Ref packs = AssetBundleModule::GetInst(); packs && AssetBundleModule::IsGCInThisLoading) {
        packs->ReleaseDependenceOnChangeScene(firstFrame);
        packs->CheckDelayRemoveAB();
    }
    if (!checkPassed)
        co_await WaitLuaCheckLoading();
    if (SceneSchedulerNative::NextGotoGCFlag) {
        co_await NextFrame();
        SceneSchedulerNative::NextGotoGCFlag = false;
    }
    if (AssetBundleModule::IsGCInThisLoading)
        co_await CollectMemory();

    // Without a loading screen so far, shows it if the scripts have begun to load something since.
    if (IsLoadingAB() && !showLoading) {
        showLoading = true;
        co_await screen->Start();
    }
    HasUnseenLooks = showLoading && Rendering::DrawAhead();  // many objects may have been created in this very frame
    for (int frames = 0; IsLoadingAB() || (showLoading && HasUnseenLooks && frames < MostFramesForLooks); ++frames) {
        AdvanceWaitProgress();
        co_await NextFrame();
    }
    SwitchVisibleSets(*LoadSet, *toSet);
    if (isCleared())
        co_return;
    if (showLoading)
        Ref(SceneSchedulerNative::Instance())->StartRoutine(screen->Complete());
    InLoading = false;
    AssetBundleModule::IsGCInThisLoading = false;
    CallLuaFunction(FinishedCallback);
    if (isCleared())
        co_return;
    if (!Camera::Main())
        Log::Warning(Format("[SceneLoad] No main camera shows Scene({0})", alias));
    m_bIsBusy = false;
    CurrentAlias = alias;
    LoadedCallback.Release();
    FinishedCallback.Release();
    CheckLoadingFunction.Release();
}

bool SceneSchedulerCore::DecideGC() const {
    const bool isAsked = SceneSchedulerNative::NextGotoGCFlag;
    switch (SceneSchedulerNative::GCMode) {
    case SceneSchedulerGCMode::ALWAYS: return isAsked || ForceGC;
    case SceneSchedulerGCMode::ON_CHANGE_SCENE: return isAsked;
    case SceneSchedulerGCMode::TIME_INTERVAL: break;
    }
    const float now = Clock::RealTime();
    if (!isAsked || !(now > SceneSchedulerNative::LastGCTime + GCInterval))
        return false;
    Log::Info(Format("[SceneSchedulerGCMode.TIME_INTERVAL GC]{0},{1}", SceneSchedulerNative::LastGCTime, now));
    SceneSchedulerNative::LastGCTime = now;
    return true;
}

// Collects the scripts' garbage first: assets to which it refers count as used.
Routine SceneSchedulerCore::CollectMemory() {
    if (auto* const scripts = LuaManager::Instance())
        scripts->LuaGC();
    co_await Pack::UnloadUnused();
}

void SceneSchedulerCore::AdvanceWaitProgress() {
    ++WaitTicks;
    WaitProgress = 1 - 30 / (static_cast<float>(WaitTicks) + 30);
}

// Without a function, or when it fails, nothing speaks against showing the scenes.
bool SceneSchedulerCore::CallLuaCheckLoading() {
    if (!CheckLoadingFunction)
        return true;
    try {
        return CheckLoadingFunction.Call<bool>(std::vector<std::string>{""});
    } catch (const std::exception& error) {
        LogException(error, "in the scripts' check whether scenes may be shown");
        return true;
    }
}

Routine SceneSchedulerCore::WaitLuaCheckLoading() {
    do {
        co_await NextFrame();
        AdvanceWaitProgress();
    } while (!CallLuaCheckLoading());
}
