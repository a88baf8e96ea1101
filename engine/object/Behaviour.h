#pragma once

#include "engine/frame/Routine.h"
#include "engine/object/Component.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// A component that can be enabled and disabled, takes part in frames and runs routines.
//
// Hooks come in this order: OnCreated, OnEnabled, OnStarted, then the per-frame ones, OnDisabled, OnDestroyed. An
// error in a hook is logged and ends that one call.
class Behaviour : public Component {
public:
    Behaviour() { m_IsBehaviour = true; }

    // Whether the component itself is enabled, even if its object is inactive.
    bool IsEnabled() const { return m_Enabled; }
    void SetEnabled(bool enabled);
    // Whether the component is enabled and its object active in the hierarchy.
    bool IsActiveAndEnabled() const;

    virtual void OnEnabled() {}
    // Runs once, at the start of the first frame after the component was created and enabled. No per-frame hook runs
    // before it.
    virtual void OnStarted() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnPhysicsStep() {}
    virtual void OnDisabled() {}
    virtual void OnAppPaused(bool paused) {}
    virtual void OnAppQuit() {}

    // Runs the routine up to its first wait before it returns. On an inactive object nothing starts, and an error is
    // logged. Routines stop for good when their object becomes inactive or their component is destroyed, but go on when
    // only the component is disabled. Scripts make a routine of a function with WrapLuaCoroutine.
    RoutineHandle StartRoutine(const Routine& routine);
    // Does nothing for a routine that has ended. A routine that stops itself still runs to its next wait.
    void StopRoutine(const RoutineHandle& routine);
    void StopAllRoutines();  // only the routines of this component

    // Calls a function once after some seconds of game time, or again and again. Goes on while the object is
    // inactive, ends with the component. The name is for CancelCalls.
    void CallLater(std::string name, float delaySeconds, std::function<void()> function);
    void CallRepeatedly(std::string name, float firstDelaySeconds, float everySeconds, std::function<void()> function);
    // The same for a method that the class registered under this name.
    void CallLater(std::string_view method, float delaySeconds);
    void CallRepeatedly(std::string_view method, float firstDelaySeconds, float everySeconds);
    void CancelCalls(std::string_view name);
    void CancelCalls();
    bool HasCall(std::string_view name) const;

private:
    friend class SceneObject;
    friend class Lifecycle;
    friend class Passes;
    friend class Routines;

    static const Class<Behaviour> s_Class;

    bool m_Enabled = true;
    bool m_IsRunning = false;     // OnEnabled has run, and no OnDisabled since
    bool m_Started = false;
    std::uint8_t m_Lists = 0;     // the lists of Passes that contain it, one bit each
    RoutineState* m_Routines = nullptr;  // heads of two linked lists that Routines keeps: routines under way, delayed calls
    RoutineState* m_Calls = nullptr;
};
