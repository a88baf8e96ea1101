#pragma once

#include "client/framework/messages/Manager.h"

#include <memory>
#include <optional>
#include <string_view>

class SceneSchedulerCore;
class ScriptFunction;
template <class T> class Class;

// When a change of scenes gives back the memory that nobody uses any more.
enum class SceneSchedulerGCMode : int {
    ALWAYS = 0,           // when the scripts have asked for it, once or for all changes
    ON_CHANGE_SCENE = 1,  // when they have asked for the next one
    TIME_INTERVAL = 2,    // then too, but not within ten minutes
};

// Moves the player between sets of scenes. Scripts give each set a number, add scenes to it, say which is the main one, and
// go there:
//
//     SceneSchedulerNative.AddScene(1, 'Meadow')
//     SceneSchedulerNative.SetMainScene(1, 'Meadow')
//     SceneSchedulerNative.Goto(1, onLoaded, onFinished, mayBeShown, 0.2)
//
// The three functions may be nil. The last one is asked until it says true; its part of the progress follows. Scenes that
// were left stay loaded, and hidden, until they are cleared. Their root objects are all switched on when they are shown, also
// those that somebody had switched off.
class SceneSchedulerNative final : public Manager {
public:
    static inline SceneSchedulerGCMode GCMode = SceneSchedulerGCMode::ALWAYS;  // by how much memory the phone has
    static inline float LastGCTime = 0;          // real time
    static inline bool NextGotoGCFlag = false;   // asked for

    SceneSchedulerNative();
    static SceneSchedulerNative* Instance() { return s_Instance.Get(); }  // none before the start

    // --- Sets of scenes ---

    static void AddScene(int alias, std::optional<std::string_view> sceneName);
    static void SetMainScene(int alias, std::optional<std::string_view> sceneName);
    static void SetPreloadScene(int alias);  // loaded along with all others
    static void ClearScene();
    static void ClearScene(int alias);
    static SceneObject* Find(std::optional<std::string_view> path);

    // --- Changes ---

    static void Goto(int alias, const ScriptFunction& loaded, const ScriptFunction& finished, const ScriptFunction& check,
                     float checkWeight);
    static bool IsBusy();
    static float GetLoadProgress();
    static bool IsInLoading();

    static void SetFadeDuration(float seconds);
    static void SetNeedLoading(bool need, bool keep);
    static void SetForceGC(bool force);
    static void NextGotoGC() { NextGotoGCFlag = true; }

    void OnCreated() override;
    void OnLateFrame() override;

    const std::shared_ptr<SceneSchedulerCore> Core;

private:
    static const Class<SceneSchedulerNative> s_Class;

    static SceneSchedulerCore& InstancesCore() { return *s_Instance->Core; }

    static inline Ref<SceneSchedulerNative> s_Instance;
};
