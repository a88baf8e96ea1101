#pragma once

#include "engine/script/Event.h"

template <class T> class Class;

// Calls back after a delay, once or repeatedly. SceneDollBase.SetCDTimeCallback returns its timer to scripts, so that they can stop it.
class Timer {
public:
    using EventHandler = Callback<void()>;
    using EventHandlerPara = Callback<void(Object*)>;

    // A hold time of -1 never ends; one of 0 gives a single update with steps. Without a step time, or with -1, every
    // update is one step.
    Timer(float triggerTime, float holdTime);
    Timer(float triggerTime, float holdTime, float stepTime);
    virtual ~Timer() = default;

    // Starts the timer again, as if made anew with these times; its events keep their callbacks. A timer that its
    // manager has dropped has to be added again.
    void Restart(float triggerTime, float holdTime, float stepTime);
    // Ends the callbacks. Only if one of them calls this, those that are due in the same update still come, and so does EventEnd.
    virtual void Stop() { m_Running = false; }
    bool IsFinish() const { return !m_Running; }  // true once the timer has run out or was stopped

    // Waits anew, also when it has been stepping.
    void ResetTriggerTime(float triggerTime);
    float GetTriggerTime() const { return m_TriggerTime; }
    float GetTriggerReleaseTime() const { return m_TriggerTime - m_TriggerElapsed; }  // seconds until the first step; below 0 after that
    // Begins a new hold time with the next update, or with the trigger if the timer still waits for it. A stopped timer stays stopped.
    void ResetHoldTime(float holdTime);
    float GetHoldReleaseTime() const { return m_HoldTime - m_HoldElapsed; }

    // Moves the timer on; its manager does this.
    void Update(float deltaTime);
    // Like Update while there is no step to run. If there may be one, or the timer is stopped, does nothing and returns false.
    bool Count(float deltaTime);
    // Runs one step now, also when none is due.
    void Do(float stepTime);

    Event<> EventInit;    // in the first step
    Event<> EventUpdate;  // in every step
    Event<> EventEnd;     // in the step that is due at the hold time's end, or whose callback calls Stop; without such a step, never
    Event<Object*> EventUpdatePara;  // in every step, with ParaObject
    Ref<Object> ParaObject;

protected:
    virtual void OnTimerInit() {}
    virtual void OnTimerUpdate(float stepTime) {}
    virtual void OnTimerEnd() {}

private:
    static constexpr float Tolerance = 0.0001f;

    void RunSteps(float deltaTime);

    // Never spread over two cache lines: these are all that most updates touch.
    alignas(32) bool m_Running = true;
    bool m_InitCalled = false;
    bool m_EndCalled = false;
    float m_TriggerTime;
    float m_TriggerElapsed = 0;  // goes on after the trigger
    float m_HoldTime;
    float m_HoldElapsed = 0;
    float m_StepTime = -1;
    float m_StepElapsed = -1;
};

// Inline, as thousands of timers do nothing but this in most updates.
inline bool Timer::Count(float deltaTime) {
    if (!m_Running)
        return false;
    if (m_TriggerElapsed >= m_TriggerTime || m_TriggerElapsed + 0.00001 >= m_TriggerTime) {
        if (m_HoldTime >= -Tolerance || !(m_StepTime > Tolerance) || m_StepElapsed + Tolerance >= m_StepTime)
            return false;
        m_StepElapsed += deltaTime;
    }
    m_TriggerElapsed += deltaTime;
    return true;
}
