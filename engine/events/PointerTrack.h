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

    // Whether the input is about this pointer. Ids of fingers are used again, so a finger that lands is always a new pointer.
    bool GoesOnWith(const PointerInput& input) const { return !m_HasLifted && (input.Hovers || !input.WentDown); }

    // Sends the events for what the pointer did since the last frame.
    void Follow(const PointerInput& input);
    // The pointer has gone, or the event system was disabled: ends the press without a click, the drag without a drop,
    // and leaves all objects that the pointer had entered.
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

    // A handler may end the track, by disabling the event system. The object's other handlers are then only told of
    // what is over: a press, a drag, or that the pointer has left.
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
    std::vector<Ref<SceneObject>> m_Entered;  // the object under the pointer and its ancestors, innermost first
    Ref<SceneObject> m_Clicked;  // gets the click if the pointer is also released on it
    // OnPointerDown was sent, and OnPointerUp not yet; the same for OnBeginDrag and OnEndDrag.
    bool m_IsPressed = false, m_IsDragged = false;
    bool m_HasLifted = false;  // was released, and doesn't hover: see PointerInput::Hovers
    bool m_HasEnded = false;
};
