/*
 * Turns what one pointer did in a frame into events, in a fixed order: press, movement, wheel,
 * release. So a tap that begins and ends between two frames still gives a whole press. LookUnder
 * keeps what lies under the pointer, and Press, Release and the wheel start their search for
 * handlers there. One event record goes through all of it, so what a handler changes in it counts
 * for the later steps. Flags change before the matching events are sent, because a handler may
 * call End in the middle of a step.
 */
#include "engine/events/PointerTrack.h"

#include "engine/draw/Camera.h"
#include "engine/events/EventSystem.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <optional>
#include <utility>

PointerTrack::PointerTrack(const PointerInput& input, EventSystem& system) : m_System(system), m_Event(std::make_shared<PointerEvent>()) {
    m_Event->PointerId = input.Id;
    m_Event->Button = input.Button;
    // A pointer that lands starts where it was pressed, so OnPointerDown gets a Delta of 0 even if
    // it has moved on since.
    m_Event->Position = input.WentDown ? input.PressPosition : input.Position;
}

bool PointerTrack::Presses(const SceneObject& object) const { return m_IsPressed && m_Event->PressedObject.Get() == &object; }

bool PointerTrack::IsOn(const SceneObject& object) const {
    return std::ranges::any_of(m_Entered, [&object](const Ref<SceneObject>& entered) { return entered.Get() == &object; });
}

void PointerTrack::Follow(const PointerInput& input) {
    m_Event->Delta = {};
    if (input.WentDown) {
        MoveTo(input.PressPosition);
        LookUnder();
        Press();
        // MoveTo has stored the way to the press position. Without this, a pointer that stays
        // there would show that movement to handlers of the wheel or the release.
        m_Event->Delta = {};
    }
    // After a press, Position is the press position: pressed at (100, 100) and now at (110, 100),
    // the pointer moves by (10, 0) and may begin to drag in the same frame.
    const bool hasMoved = !Exactly(input.Position, m_Event->Position);
    if (hasMoved) {
        MoveTo(input.Position);
        if (m_IsPressed)
            Drag();
    }
    // After the drag events: so an object that follows the pointer is under it again, and handlers of OnPointerEnter
    // see that a drag has begun.
    if (hasMoved || !input.WentDown)
        LookUnder();
    if (!Exactly(input.Scroll, {})) {
        m_Event->ScrollDelta = input.Scroll;
        Send(FindHandler<ScrollHandler>(m_Under.Get()), &ScrollHandler::OnScroll);
        m_Event->ScrollDelta = {};
    }
    // A handler called above may have ended the track; then the press is over already.
    if (input.WentUp && !m_HasEnded) {
        input.IsCanceled ? Cancel() : Release();
        // Comes after the release, which needs m_Under for the click and the drop. Once
        // m_HasLifted is set, GoesOnWith refuses further input.
        if (!input.Hovers) {
            m_HasLifted = true;
            Leave();
        }
    }
}

// May run inside a handler that Send is calling. Cancel and Leave clear their state before they
// send, so a nested call repeats no OnPointerUp or OnEndDrag.
void PointerTrack::End() {
    Cancel();
    Leave();
    m_HasEnded = true;
}

void PointerTrack::MoveTo(Vector2 position) {
    m_Event->Delta = position - m_Event->Position;
    m_Event->Position = position;
}

void PointerTrack::LookUnder() {
    const PointerHit hit = RayCaster::CastFirst(m_Event->Position);
    m_Under = hit.Object;
    m_CasterOfUnder = hit.Caster;
    m_IsOverElement = static_cast<bool>(hit.Element);
    // The mouse enters and leaves objects once, however many of its buttons are held.
    if (m_Event->Button != PointerButton::Left)
        return;

    std::vector<Ref<SceneObject>> under;
    for (SceneObject* object = m_Under.Get(); object; object = object->Parent())
        under.emplace_back(object);
    if (std::ranges::equal(under, m_Entered, &RefBase::IsSame))
        return;
    // m_Entered is replaced before the events, so IsOn already gives the new state to their
    // handlers. From button A to button B on one panel, the lists are {A, panel} and {B, panel}: A
    // is left, B is entered, and the panel gets nothing.
    const std::vector<Ref<SceneObject>> before = std::exchange(m_Entered, under);
    const auto isIn = [](const std::vector<Ref<SceneObject>>& list, const Ref<SceneObject>& object) {
        return std::ranges::any_of(list, [&](const Ref<SceneObject>& other) { return other.IsSame(object); });
    };
    for (const Ref<SceneObject>& object : before)
        if (!isIn(under, object))
            Send(object.Get(), &PointerExitHandler::OnPointerExit);
    for (const Ref<SceneObject>& object : under)
        if (!isIn(before, object))
            Send(object.Get(), &PointerEnterHandler::OnPointerEnter);
}

void PointerTrack::Press() {
    m_IsPressed = true;
    m_Event->PressPosition = m_Event->Position;
    m_Event->PressCamera = m_CasterOfUnder ? m_CasterOfUnder->EventCamera() : nullptr;
    m_Event->IsDragging = false;
    m_Event->IsEligibleForClick = true;
    // Comes before OnPointerDown, so a handler of that event can still select something else.
    m_System.SelectPressed(m_Under.Get());

    SceneObject* const taker = FindHandler<PointerDownHandler>(m_Under.Get());
    SceneObject* const clicked = FindHandler<PointerClickHandler>(m_Under.Get());
    // Without a handler of OnPointerDown, the object that would get the click counts as pressed.
    // For a link on a button, the search upwards from the link finds the button, the taker, so the
    // link can be clicked. From a panel behind the button it starts above the button, so the panel
    // can't.
    m_Event->PressedObject = taker ? taker : clicked;
    // The object that gets the click may lie on the one that takes the press, as a link on a button, but not behind it.
    m_Clicked = FindHandler<PointerDownHandler>(clicked) == taker ? clicked : nullptr;
    m_Event->DraggedObject = FindHandler<DragHandler>(m_Under.Get());
    // Collected before any event is sent, since handlers may change the hierarchy. Lists can be
    // nested; the innermost comes first.
    std::vector<Ref<SceneObject>> lists;
    for (SceneObject* list = FindHandler<DragPressHandler>(m_Under.Get()); list; list = FindHandler<DragPressHandler>(list->Parent()))
        lists.emplace_back(list);
    Send(taker, &PointerDownHandler::OnPointerDown);
    for (const Ref<SceneObject>& list : lists)
        Send(list.Get(), &DragPressHandler::OnDragPress);
}

namespace {

// No value if the object has no DirectedDragHandler.
std::optional<bool> MovesAlong(const SceneObject& object, Vector2 way) {
    for (Component* component : object.Components())
        if (const auto* directed = dynamic_cast<const DirectedDragHandler*>(component))
            return directed->MovesAlong(way);
    return {};
}

// Lets a list pass on a drag that doesn't go its way. If an inner list answers false for (2, 30)
// and the outer one true, the outer one is dragged. If the search meets an object without a
// direction, or none agrees, the nearest one keeps the drag.
SceneObject* FindDragged(SceneObject* nearest, Vector2 way) {
    for (SceneObject* object = nearest; object; object = FindHandler<DragHandler>(object->Parent())) {
        const std::optional<bool> moves = MovesAlong(*object, way);
        if (!moves)
            break;
        if (*moves)
            return object;
    }
    return nearest;
}

}  // namespace

void PointerTrack::Drag() {
    if (!m_Event->IsDragging) {
        const Vector2 way = m_Event->Position - m_Event->PressPosition;
        // Measured from the press, not from the last frame, so slow movement adds up. With a
        // threshold of 5, a way of (3, 4) has length 5 and begins the drag. Moving back doesn't
        // end it.
        if (way.Length() < static_cast<float>(m_System.DragThreshold()))
            return;
        m_Event->DraggedObject = FindDragged(m_Event->DraggedObject.Get(), way);
        m_Event->IsDragging = m_IsDragged = true;
        Send(m_Event->DraggedObject.Get(), &BeginDragHandler::OnBeginDrag);
        // Dragging a list by a button on it costs the button its click. An object that is itself
        // both pressed and dragged keeps its click, and so does a press whose drag nobody takes.
        if (m_Event->DraggedObject && m_Event->DraggedObject != m_Event->PressedObject)
            m_Event->IsEligibleForClick = false;
    }
    Send(m_Event->DraggedObject.Get(), &DragHandler::OnDrag);
}

void PointerTrack::Release() {
    m_IsPressed = false;
    const Ref<SceneObject> pressed = m_Event->PressedObject;
    Send(pressed.Get(), &PointerUpHandler::OnPointerUp);
    // Read after OnPointerUp, so its handlers can still prevent the click.
    if (m_Event->IsEligibleForClick && m_Clicked && FindHandler<PointerClickHandler>(m_Under.Get()) == m_Clicked.Get())
        Send(m_Clicked.Get(), &PointerClickHandler::OnPointerClick);
    // The drop comes before EndDrag, which clears DraggedObject: so the handler can see what was
    // dropped.
    if (m_IsDragged && m_Event->DraggedObject)
        Send(FindHandler<DropHandler>(m_Under.Get()), &DropHandler::OnDrop);
    EndDrag();
}

void PointerTrack::Cancel() {
    if (std::exchange(m_IsPressed, false)) {
        m_Event->IsDragging = true;  // so that no handler takes the press for a tap
        m_Event->IsEligibleForClick = false;
        Send(m_Event->PressedObject.Get(), &PointerUpHandler::OnPointerUp);
    }
    EndDrag();
}

void PointerTrack::EndDrag() {
    if (std::exchange(m_IsDragged, false))
        Send(m_Event->DraggedObject.Get(), &EndDragHandler::OnEndDrag);
    // Cleared only after OnEndDrag, whose handlers still see the press. This also runs for a press
    // that never became a drag.
    m_Event->IsDragging = m_Event->IsEligibleForClick = false;
    m_Event->PressedObject = m_Event->DraggedObject = nullptr;
}

void PointerTrack::Leave() {
    m_Under = nullptr;
    for (const Ref<SceneObject>& object : std::exchange(m_Entered, {}))
        Send(object.Get(), &PointerExitHandler::OnPointerExit);
}
