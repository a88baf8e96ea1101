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
    bool NeedLoading = true;   // behind a loading screen
    bool KeepLoading = false;  // even when there is nothing to load
    bool ForceGC = false;      // on phones with little memory, every change frees unused memory

    // --- The change that is under way ---

    bool m_bIsBusy = false;
    bool InLoading = false;  // the new scenes can't be seen yet
    bool HasUnseenLooks = false;  // Rendering::DrawAhead still has something to prepare
    float LoadProgress() const;

    // --- Sets ---

    void AddScene(int alias, const std::string& sceneName);
    void SetMainScene(int alias, std::string_view sceneName);
    void SetPreloadScene(int alias);
    // Forgets all sets and unloads their scenes, also in the middle of a change, which ends there.
    void Clear();
    bool IsClear() const { return SetsByAlias.empty(); }
    bool IsStillLoading() const;  // scenes that Clear forgot while they loaded: they still need their packs
    // Unloads the scenes of one set. They come again when it is shown the next time.
    void Clear(int alias);
    // In the loaded scenes of all sets, then whatever is active anywhere.
    SceneObject* Find(std::string_view path);

    // --- Changes ---

    // Whether Goto would begin one now.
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
    SetPointer LoadSet = SceneSet::EMPTY;                   // of the latest change
    int m_Clears = 0;

    ScriptFunction LoadedCallback, FinishedCallback, CheckLoadingFunction;
    // While there is nothing to measure, progress comes ever closer to 1.
    float WaitProgress = 0;
    float CheckProgressWeight = 0;  // the share of WaitProgress in LoadProgress
    int WaitTicks = 0;

    static inline bool TempScenePending = false;  // a temporary scene is active in place of the cleared ones
};
