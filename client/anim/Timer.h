#pragma once

#include "engine/script/Event.h"

template <class T> class Class;

// Turns the time that its TimerMgr passes on into steps. After a delay, the trigger time, there is one step an update, or one every step
// time, until the hold time is over or somebody stops the timer. Steps run the callbacks of its events, and the hooks of derived classes.
//
// An update's own time counts from the next one on: a timer of 1 s that is updated every 0.5 s first steps in its third
// update. Times are seconds; which clock they come from is the owner's choice.
class Timer {
public:
    using EventHandler = Callback<void()>;
    using EventHandlerPara = Callback<void(Object*)>;

    // A hold time of -1 never ends; one of 0 gives a single update with steps. Without a step time, or with -1, every
    // update is one step.
    Timer(float triggerTime, float holdTime);
    Timer(float triggerTime, float holdTime, float stepTime);
    virtual ~Timer() = default;

    // As if made anew with these times; the events stay. One that its manager has dropped has to be added again.
    void Restart(float triggerTime, float holdTime, float stepTime);
    // Called within a step, it lets that step run EventEnd. Called from elsewhere, nothing of the timer runs any more.
    virtual void Stop() { m_Running = false; }
    bool IsFinish() const { return !m_Running; }

    // Waits anew, also when it has been stepping.
    void ResetTriggerTime(float triggerTime);
    float GetTriggerTime() const { return m_TriggerTime; }
    float GetTriggerReleaseTime() const { return m_TriggerTime - m_TriggerElapsed; }  // seconds until the first step; below 0 after that
    // Holds so long from the next update on. A stopped timer stays stopped.
    void ResetHoldTime(float holdTime);
    float GetHoldReleaseTime() const { return m_HoldTime - m_HoldElapsed; }

    // Moves the timer on; its manager does this.
    void Update(float deltaTime);
    // Like Update while there is no step to run. If there may be one, or the timer is stopped, does nothing and returns false.
    bool Count(float deltaTime);
    // One step now, whatever the clocks say.
    void Do(float stepTime);

    Event<> EventInit;    // in the first step
    Event<> EventUpdate;  // in every step
    Event<> EventEnd;     // in the step that finds the timer stopped
    Event<Object*> EventUpdatePara;  // in every step, with this object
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
