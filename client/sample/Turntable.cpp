/*
 * Turns drags into rotation about the y axis, and reports a click as a tap only if it doesn't
 * belong to a drag.
 */
#include "client/sample/Turntable.h"

#include "engine/device/Screen.h"
#include "engine/events/PointerEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

constexpr float DegreesPerScreen = 720;  // for a finger that goes from one side to the other

void Turntable::OnDrag(PointerEvent& event) {
    Transform& thing = m_Thing ? *m_Thing : GetTransform();
    // Dividing by the width makes the turn independent of resolution: 480 pixels to the right on a
    // width of 1920 give -180 degrees.
    thing.Rotate({0, -event.Delta.x * DegreesPerScreen / static_cast<float>(Screen::Width()), 0});
}

void Turntable::OnPointerClick(PointerEvent& event) {
    if (!event.IsDragging)
        Tapped(this);
}

const Class<Turntable> Turntable::s_Class("Turntable", [](Builder<Turntable>& c) {
    c.Base<Behaviour>();
    c.Field("Thing", &Turntable::m_Thing);
    c.Variable("Tapped", &Turntable::Tapped);
});
