#pragma once

#include "client/framework/messages/Manager.h"

#include <memory>
#include <optional>
#include <string_view>

class SceneSchedulerCore;
class ScriptFunction;
template <class T> class Class;

// When a change of scenes frees the memory that is no longer used.
enum class SceneSchedulerGCMode : int {
    ALWAYS = 0,           // when scripts have called NextGotoGC for this change, or SetForceGC(true) for all changes
    ON_CHANGE_SCENE = 1,  // when scripts have called NextGotoGC
    TIME_INTERVAL = 2,    // when scripts have called NextGotoGC, and ten minutes have passed since the game's start or the last time
};

// Moves the player between sets of scenes. Scripts give each set a number, add scenes to it, say which is the main one, and
// go there:
//
//     SceneSchedulerNative.AddScene(1, 'Meadow')
//     SceneSchedulerNative.SetMainScene(1, 'Meadow')
//     SceneSchedulerNative.Goto(1, onLoaded, onFinished, mayBeShown, 0.2)
//
// The three functions may be nil. The new scenes are shown once the last function returns true. The last argument is the share of that
// wait in GetLoadProgress, from 0 to 1. Scenes that were left stay loaded, and hidden, until they are cleared. When scenes are shown, all
// root objects that they were loaded with become active, also those that were inactive before.
class SceneSchedulerNative final : public Manager {
public:
    static inline SceneSchedulerGCMode GCMode = SceneSchedulerGCMode::ALWAYS;  // by how much memory the phone has
    static inline float LastGCTime = 0;          // real time
    static inline bool NextGotoGCFlag = false;   // scripts have called NextGotoGC

    SceneSchedulerNative();
    static SceneSchedulerNative* Instance() { return s_Instance.Get(); }  // null while there is no such component

    // --- Sets of scenes ---

    static void AddScene(int alias, std::optional<std::string_view> sceneName);
    static void SetMainScene(int alias, std::optional<std::string_view> sceneName);
    static void SetPreloadScene(int alias);  // loads this set along with every other set
    static void ClearScene();           // forgets all sets, and unloads their scenes
    static void ClearScene(int alias);  // unloads the scenes of this set
    // Returns the object at a path from a root of the sets' scenes, active or not; else an active one anywhere, or nothing.
    static SceneObject* Find(std::optional<std::string_view> path);

    // --- Changes ---

    // Changes to the set with this number. Does nothing during another change, and when the set is shown already.
    static void Goto(int alias, const ScriptFunction& loaded, const ScriptFunction& finished, const ScriptFunction& check,
                     float checkWeight);
    static bool IsBusy();            // whether a change of scenes is under way
    static float GetLoadProgress();  // 0 to 1
    static bool IsInLoading();

    static void SetFadeDuration(float seconds);  // sets how many seconds each fade of a change takes: out, and in again
    // Sets whether a loading screen is shown when scenes have to be loaded. With `need` and `keep`, the screen fades to black when they
    // are loaded already.
    static void SetNeedLoading(bool need, bool keep);
    static void SetForceGC(bool force);  // with true, each change of scenes frees unused memory on phones with little memory
    // Lets the next change of scenes free unused memory; on phones with much memory, only ten minutes after the last time.
    static void NextGotoGC() { NextGotoGCFlag = true; }

    void OnCreated() override;
    void OnLateFrame() override;

    const std::shared_ptr<SceneSchedulerCore> Core;

private:
    static const Class<SceneSchedulerNative> s_Class;

    static SceneSchedulerCore& InstancesCore() { return *s_Instance->Core; }

    static inline Ref<SceneSchedulerNative> s_Instance;
};
