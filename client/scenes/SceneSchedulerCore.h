#pragma once

#include "client/scenes/SceneSet.h"
#include "engine/script/ScriptReference.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Keeps the sets of scenes, by the numbers that scripts give them, and changes from one to another. The change is a routine of the
// SceneSchedulerNative that owns this.
class SceneSchedulerCore : public std::enable_shared_from_this<SceneSchedulerCore> {
public:
    // --- How changes go; read when one begins ---

    float FadeDuration = 0.5f;
    bool NeedLoading = true;   // shows a loading screen when scenes have to be loaded; false: only when packs load for something else
    bool KeepLoading = false;  // with NeedLoading: covers the screen even when nothing has to be loaded
    bool ForceGC = false;      // on phones with little memory, every change frees unused memory

    // --- The change that is under way ---

    bool m_bIsBusy = false;
    bool InLoading = false;  // the new scenes can't be seen yet; stays true if Clear ends the change
    bool HasUnseenLooks = false;  // Rendering::DrawAhead still has something to prepare
    float LoadProgress() const;

    // --- Sets ---

    void AddScene(int alias, const std::string& sceneName);
    void SetMainScene(int alias, std::string_view sceneName);
    void SetPreloadScene(int alias);
    // Forgets all sets and unloads their scenes, also in the middle of a change, which ends there.
    void Clear();
    bool IsClear() const { return SetsByAlias.empty(); }
    bool IsStillLoading() const;  // whether scenes that Clear forgot in the middle of loading are still loading, and need their packs
    // Unloads the scenes of one set. The next change that needs them, also one that leaves this set, loads them again.
    void Clear(int alias);
    // Looks for an object, active or not, by its path from one of the roots with which the scenes of all sets were loaded, then for
    // an active one anywhere.
    SceneObject* Find(std::string_view path);

    // --- Changes ---

    // Whether Goto may begin a change to this set: no other change is under way, and the set isn't the current one.
    bool Accepts(int alias) const { return !m_bIsBusy && alias != CurrentAlias; }
    void RegisterLuaCallback(const ScriptFunction& loaded, const ScriptFunction& finished);
    void RegisterLuaCheckLoading(const ScriptFunction& check, float weight);
    void Goto(int alias);

private:
    using SetPointer = std::shared_ptr<SceneSet>;

    SetPointer FindSet(int alias) const;
    bool ResolveSceneSets(int fromAlias, int toAlias, SetPointer& fromSet, SetPointer& toSet) const;
    SetPointer BuildLoadSet(const SetPointer& fromSet, const SetPointer& toSet) const;
    void SwitchVisibleSets(const SceneSet& shown, SceneSet& toSet);

    Routine RunSceneSwitch(int alias);
    bool DecideGC() const;
    Routine CollectMemory();
    void AdvanceWaitProgress();
    bool CallLuaCheckLoading();
    Routine WaitLuaCheckLoading();

    OrderedMap<int, SetPointer> SetsByAlias;
    OrderedMap<std::string, std::shared_ptr<SceneLoader>> LoadersByName;
    std::vector<std::shared_ptr<SceneLoader>> m_Abandoned;  // forgotten while their scenes were loading
    int CurrentAlias = 0;                                   // 0: none
    SetPointer LoadSet = SceneSet::EMPTY;                   // all scenes of the latest change: of both its sets, and those to preload
    int m_Clears = 0;

    ScriptFunction LoadedCallback, FinishedCallback, CheckLoadingFunction;
    // Rises towards 1 while a change waits for something whose progress can't be measured.
    float WaitProgress = 0;
    float CheckProgressWeight = 0;  // the share of WaitProgress in LoadProgress
    int WaitTicks = 0;

    static inline bool TempScenePending = false;  // Clear has made a temporary scene, which the next change unloads
};
