#include "client/ui/LongPressEventTrigger.h"

#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

// All functions raise their events last: a listener that throws must not leave a press behind that never ends.

void LongPressEventTrigger::OnPointerDown(PointerEvent&) {
    m_IsPointerDown = true;
    m_LastFireTime = 0;
    m_DelayLeft = TimeDelay;
    OnDown();
}

void LongPressEventTrigger::OnPointerUp(PointerEvent& event) {
    const bool isTap = m_IsPointerDown && !IsRepeat && m_LastFireTime == 0 && !event.IsDragging;
    EndPress();
    if (isTap)
        OnPress();
    OnUp();
}

void LongPressEventTrigger::OnFrame() {
    if (!m_IsPointerDown)
        return;
    m_DelayLeft -= Clock::DeltaTime();
    const bool isDue = IsRepeat ? Clock::Time() - m_LastFireTime > TimeInterval : m_LastFireTime == 0;
    if (m_DelayLeft > 0 || !isDue)
        return;
    m_LastFireTime = Clock::Time();
    OnLongPress();
}

const Class<LongPressEventTrigger> LongPressEventTrigger::s_Class("LongPressEventTrigger", [](Builder<LongPressEventTrigger>& c) {
    c.Base<Behaviour>();
    c.Field("TimeInterval", &LongPressEventTrigger::TimeInterval);
    c.Field("TimeDelay", &LongPressEventTrigger::TimeDelay);
    c.Field("IsRepeat", &LongPressEventTrigger::IsRepeat);
    c.Field("OnLongPress", &LongPressEventTrigger::OnLongPress);
    c.Field("OnPress", &LongPressEventTrigger::OnPress);
    c.Field("OnUp", &LongPressEventTrigger::OnUp);
    c.Field("OnDown", &LongPressEventTrigger::OnDown);
    c.Function("OnPointerDown", &LongPressEventTrigger::OnPointerDown);
    c.Function("OnPointerUp", &LongPressEventTrigger::OnPointerUp);
    c.Function("OnPointerExit", &LongPressEventTrigger::OnPointerExit);
});
