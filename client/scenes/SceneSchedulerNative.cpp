/*
 * Gives scripts their access to the scene scheduler: static functions, registered by name in
 * s_Class, pass calls on to the SceneSchedulerCore that the instance owns. Names and paths that a
 * script leaves out become empty strings on the way. OnCreated records the instance and sets how
 * often changes free memory, and OnLateFrame refreshes a flag for which a running change waits.
 */
#include "client/scenes/SceneSchedulerNative.h"

#include "client/config/device/DeviceTool.h"
#include "client/scenes/SceneSchedulerCore.h"
#include "engine/draw/Rendering.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <cmath>

SceneSchedulerNative::SceneSchedulerNative() : Core(std::make_shared<SceneSchedulerCore>()) {}

void SceneSchedulerNative::OnCreated() {
    s_Instance = this;
    // The more memory, the rarer the collection. DecideGC agrees to a request at High only when
    // GCInterval has passed, at Medium whenever one was made, and at Low also without one if
    // ForceGC is set.
    switch (DeviceTool::MemoryLevel()) {
    case DeviceLevel::High: GCMode = SceneSchedulerGCMode::TIME_INTERVAL; break;
    case DeviceLevel::Medium: GCMode = SceneSchedulerGCMode::ON_CHANGE_SCENE; break;
    case DeviceLevel::Low: GCMode = SceneSchedulerGCMode::ALWAYS; break;
    }
    // The interval counts from here: with a start at 20 seconds, TIME_INTERVAL allows no
    // collection until 620 seconds have passed.
    LastGCTime = Clock::RealTime();
}

// RunSceneSwitch polls this flag before it shows the new scenes. Both tests are needed, as
// InLoading stays true after Clear has ended a change; outside a change, DrawAhead isn't called
// from here.
void SceneSchedulerNative::OnLateFrame() { Core->HasUnseenLooks = Core->m_bIsBusy && Core->InLoading && Rendering::DrawAhead(); }

void SceneSchedulerNative::AddScene(int alias, std::optional<std::string_view> sceneName) {
    InstancesCore().AddScene(alias, std::string(sceneName.value_or("")));
}
void SceneSchedulerNative::SetMainScene(int alias, std::optional<std::string_view> sceneName) {
    InstancesCore().SetMainScene(alias, sceneName.value_or(""));
}
void SceneSchedulerNative::SetPreloadScene(int alias) { InstancesCore().SetPreloadScene(alias); }
void SceneSchedulerNative::ClearScene() { InstancesCore().Clear(); }
void SceneSchedulerNative::ClearScene(int alias) { InstancesCore().Clear(alias); }
SceneObject* SceneSchedulerNative::Find(std::optional<std::string_view> path) { return InstancesCore().Find(path.value_or("")); }

void SceneSchedulerNative::Goto(int alias, const ScriptFunction& loaded, const ScriptFunction& finished, const ScriptFunction& check,
                                float checkWeight) {
    SceneSchedulerCore& core = InstancesCore();
    // Registers before Goto, because RunSceneSwitch calls the check function before its first
    // wait. A refused request still reaches Goto, which logs the reason.
    if (core.Accepts(alias)) {  // otherwise the functions of the present change stay
        core.RegisterLuaCallback(loaded, finished);
        core.RegisterLuaCheckLoading(check, checkWeight);
    }
    core.Goto(alias);
}

bool SceneSchedulerNative::IsBusy() { return InstancesCore().m_bIsBusy; }
float SceneSchedulerNative::GetLoadProgress() { return InstancesCore().LoadProgress(); }
// Answers false while there is no instance, without asking for its core.
bool SceneSchedulerNative::IsInLoading() { return s_Instance && InstancesCore().InLoading; }

void SceneSchedulerNative::SetFadeDuration(float seconds) {
    // So -1, NaN and infinity all become 0, while 0.5 is kept.
    InstancesCore().FadeDuration = seconds > 0 && std::isfinite(seconds) ? seconds : 0;  // else the fade would never end
}
void SceneSchedulerNative::SetNeedLoading(bool need, bool keep) {
    InstancesCore().NeedLoading = need;
    InstancesCore().KeepLoading = keep;
}
void SceneSchedulerNative::SetForceGC(bool force) { InstancesCore().ForceGC = force; }

const Class<SceneSchedulerNative> SceneSchedulerNative::s_Class("SceneSchedulerNative", [](Builder<SceneSchedulerNative>& c) {
    c.Base<Manager>();
    c.Function("IsBusy", &SceneSchedulerNative::IsBusy);
    c.Function("SetFadeDuration", &SceneSchedulerNative::SetFadeDuration);
    c.Function("SetNeedLoading", &SceneSchedulerNative::SetNeedLoading);
    c.Function("SetForceGC", &SceneSchedulerNative::SetForceGC);
    c.Function("GetLoadProgress", &SceneSchedulerNative::GetLoadProgress);
    c.Function("AddScene", &SceneSchedulerNative::AddScene);
    c.Function("SetMainScene", &SceneSchedulerNative::SetMainScene);
    c.Function("SetPreloadScene", &SceneSchedulerNative::SetPreloadScene);
    c.Function("NextGotoGC", &SceneSchedulerNative::NextGotoGC);
    c.Function("Goto", &SceneSchedulerNative::Goto);
    // Both overloads share one script name: without an argument everything is cleared, with an
    // alias just the scenes of that set are unloaded.
    c.Function("ClearScene", Overload<>(&SceneSchedulerNative::ClearScene));
    c.Function("ClearScene", Overload<int>(&SceneSchedulerNative::ClearScene));
    c.Function("Find", &SceneSchedulerNative::Find);
});
