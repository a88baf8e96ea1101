#include "client/anim/Timer.h"

#include "engine/object/Class.h"

Timer::Timer(float triggerTime, float holdTime) : m_TriggerTime(triggerTime), m_HoldTime(holdTime) {}

// A whole step time has been collected already, so that the first step comes with the trigger.
Timer::Timer(float triggerTime, float holdTime, float stepTime)
    : m_TriggerTime(triggerTime), m_HoldTime(holdTime), m_StepTime(stepTime), m_StepElapsed(stepTime) {}

void Timer::Restart(float triggerTime, float holdTime, float stepTime) {
    ResetTriggerTime(triggerTime);
    ResetHoldTime(holdTime);
    m_StepTime = m_StepElapsed = stepTime;
    m_InitCalled = m_EndCalled = false;
    m_Running = true;
}

void Timer::ResetTriggerTime(float triggerTime) {
    m_TriggerTime = triggerTime;
    m_TriggerElapsed = 0;
}

void Timer::ResetHoldTime(float holdTime) {
    m_HoldTime = holdTime;
    m_HoldElapsed = 0;
}

void Timer::Update(float deltaTime) {
    if (!m_Running || Count(deltaTime))
        return;
    if (m_HoldTime >= -Tolerance) {
        if (m_HoldElapsed + Tolerance >= m_HoldTime) {
            m_Running = false;
            m_StepElapsed -= m_HoldElapsed - m_HoldTime;  // leaves out steps that would be due after the end
        }
        m_HoldElapsed += deltaTime;
    }
    RunSteps(deltaTime);
    m_TriggerElapsed += deltaTime;
}

void Timer::RunSteps(float deltaTime) {
    if (!(m_StepTime > Tolerance))
        return Do(deltaTime);
    while (m_StepElapsed + Tolerance >= m_StepTime) {
        m_StepElapsed -= m_StepTime;
        Do(m_StepTime);
        // Restarted by its own step: it waits for its new trigger, else it would step and restart for ever.
        if (!m_InitCalled)
            return;
    }
    m_StepElapsed += deltaTime;
}

void Timer::Do(float stepTime) {
    if (!m_InitCalled) {
        m_InitCalled = true;
        OnTimerInit();
        EventInit();
    }
    OnTimerUpdate(stepTime);
    EventUpdate();
    EventUpdatePara(ParaObject.Get());
    if (!m_EndCalled && !m_Running) {
        m_EndCalled = true;
        OnTimerEnd();
        EventEnd();
    }
}

// Scripts get the repeating timers that SetCDTimeCallback starts, so that they can stop them.
static const Class<Timer> s_Class("Timer", [](Builder<Timer>& c) {
    c.Function("Stop", &Timer::Stop);
    c.Function("IsFinish", &Timer::IsFinish);
});
