/*
 * Static objects describe the event records to the engine's class system: each hands a name and a
 * function that lists the fields by member pointer. PointerEvent and MoveEvent name UiEvent as
 * their base, so IsUsed is listed only there.
 */
#include "engine/events/PointerEvent.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

const Class<UiEvent> UiEvent::s_Class("UiEvent", [](Builder<UiEvent>& c) {
    c.New<>();
    c.Variable("IsUsed", &UiEvent::IsUsed);
});

const Class<PointerEvent> PointerEvent::s_Class("PointerEvent", [](Builder<PointerEvent>& c) {
    c.Base<UiEvent>();
    c.New<>();
    c.Variable("PointerId", &PointerEvent::PointerId);
    c.Variable("Button", &PointerEvent::Button);
    c.Variable("Position", &PointerEvent::Position);
    c.Variable("Delta", &PointerEvent::Delta);
    c.Variable("ScrollDelta", &PointerEvent::ScrollDelta);
    c.Variable("PressPosition", &PointerEvent::PressPosition);
    c.Variable("PressCamera", &PointerEvent::PressCamera);
    c.Variable("PressedObject", &PointerEvent::PressedObject);
    c.Variable("DraggedObject", &PointerEvent::DraggedObject);
    c.Variable("IsDragging", &PointerEvent::IsDragging);
    c.Variable("IsEligibleForClick", &PointerEvent::IsEligibleForClick);
});

// Has no New, unlike UiEvent and PointerEvent; Direction is the one field that it adds to its
// base.
const Class<MoveEvent> MoveEvent::s_Class("MoveEvent", [](Builder<MoveEvent>& c) {
    c.Base<UiEvent>();
    c.Variable("Direction", &MoveEvent::Direction);
});

namespace {

// The two enums are registered by name alone, without a function that lists values.
const Class<PointerButton> s_ButtonClass("PointerButton");

const Class<MoveDirection> s_DirectionClass("MoveDirection");

}  // namespace
