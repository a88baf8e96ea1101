#include "engine/events/PointerEvent.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

const Class<UiEvent> UiEvent::s_Class("UiEvent", [](Builder<UiEvent>& c) {
    c.New<>();
    c.Variable("used", &UiEvent::IsUsed);
});

const Class<PointerEvent> PointerEvent::s_Class("PointerEvent", [](Builder<PointerEvent>& c) {
    c.Base<UiEvent>();
    c.New<>();
    c.Variable("pointerId", &PointerEvent::PointerId);
    c.Variable("button", &PointerEvent::Button);
    c.Variable("position", &PointerEvent::Position);
    c.Variable("delta", &PointerEvent::Delta);
    c.Variable("scrollDelta", &PointerEvent::ScrollDelta);
    c.Variable("pressPosition", &PointerEvent::PressPosition);
    c.Variable("pressCamera", &PointerEvent::PressCamera);
    c.Variable("pressedObject", &PointerEvent::PressedObject);
    c.Variable("draggedObject", &PointerEvent::DraggedObject);
    c.Variable("dragging", &PointerEvent::IsDragging);
    c.Variable("eligibleForClick", &PointerEvent::IsEligibleForClick);
});

const Class<MoveEvent> MoveEvent::s_Class("MoveEvent", [](Builder<MoveEvent>& c) {
    c.Base<UiEvent>();
    c.Variable("direction", &MoveEvent::Direction);
});

namespace {

const Class<PointerButton> s_ButtonClass("PointerButton", [](Builder<PointerButton>& c) {
    c.Value("Left", PointerButton::Left);
    c.Value("Right", PointerButton::Right);
    c.Value("Middle", PointerButton::Middle);
});

const Class<MoveDirection> s_DirectionClass("MoveDirection", [](Builder<MoveDirection>& c) {
    c.Value("Left", MoveDirection::Left);
    c.Value("Up", MoveDirection::Up);
    c.Value("Right", MoveDirection::Right);
    c.Value("Down", MoveDirection::Down);
});

}  // namespace
