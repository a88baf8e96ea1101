#pragma once

#include "engine/events/PointerEvent.h"
#include "engine/events/RayCaster.h"
#include "engine/events/SendEvent.h"

#include <memory>
#include <type_traits>
#include <vector>

class EventSystem;

// One pointer on its way over the screen, and the order in which it causes events. Internal to this folder.
class PointerTrack {
public:
    PointerTrack(const PointerInput& input, EventSystem& system);

    int Id() const { return m_Event->PointerId; }
    bool IsOverElement() const { return m_IsOverElement; }
    bool IsOn(const SceneObject& object) const;
    bool Presses(const SceneObject& object) const;

    // Numbers are used again: a finger that lands is always another one.
    bool GoesOnWith(const PointerInput& input) const { return !m_HasLifted && (input.Hovers || !input.WentDown); }

    // What it did since the last frame.
    void Follow(const PointerInput& input);
    // There is no such pointer any more, or no events: what was pressed is let go without any further effect.
    void End();

private:
    void MoveTo(Vector2 position);
    void LookUnder();
    void Press();
    void Drag();
    void Release();
    void Cancel();
    void EndDrag();
    void Leave();

    // A handler may end the track. The others on the object still hear that something is over, and nothing else any more.
    template <class H> void Send(SceneObject* object, void (H::*kind)(PointerEvent&)) {
        constexpr bool IsOver =
            std::is_same_v<H, PointerUpHandler> || std::is_same_v<H, PointerExitHandler> || std::is_same_v<H, EndDragHandler>;
        m_Event->IsUsed = false;
        detail::SendEvent(object, detail::IsHandler<H>, H::Hook, [this, kind](Component& component) {
            if (IsOver || !m_HasEnded)
                (dynamic_cast<H&>(component).*kind)(*m_Event);
        });
    }

    EventSystem& m_System;
    const std::shared_ptr<PointerEvent> m_Event;
    Ref<SceneObject> m_Under;
    Ref<RayCaster> m_CasterOfUnder;
    bool m_IsOverElement = false;
    std::vector<Ref<SceneObject>> m_Entered;  // what it is on and all above that, innermost first
    Ref<SceneObject> m_Clicked;  // if it is let go there, too
    // What was begun and has not been ended yet.
    bool m_IsPressed = false, m_IsDragged = false;
    bool m_HasLifted = false;  // and left the screen
    bool m_HasEnded = false;
};
