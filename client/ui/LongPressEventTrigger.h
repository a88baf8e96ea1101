#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

// Distinguishes taps on an element from long presses, which it can repeat while the finger stays down. Only works where the element or a
// child of it has a graphic with RaycastTarget, such as an Image.
class LongPressEventTrigger final : public Behaviour, public PointerDownHandler, public PointerUpHandler, public PointerExitHandler {
public:
    float TimeInterval = 0.1f;  // seconds of game time between repeated long presses, at least
    float TimeDelay = 1;        // seconds from the touch to the first long press
    bool IsRepeat = false;      // repeats the long press while the finger stays down

    Event<> OnDown;       // every touch
    Event<> OnLongPress;  // the finger has stayed down for TimeDelay
    Event<> OnPress;      // a tap, at its release; never with IsRepeat, nor after a drag
    Event<> OnUp;         // every release, after OnPress

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override { EndPress(); }
    void OnFrame() override;
    void OnDisabled() override { EndPress(); }  // the release won't come

private:
    static const Class<LongPressEventTrigger> s_Class;

    void EndPress() { m_IsPointerDown = false; }

    bool m_IsPointerDown = false;
    float m_LastFireTime = 0;  // 0: no long press yet in this press
    float m_DelayLeft = 0;
};
