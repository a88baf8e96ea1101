/*
 * Turns presses, drags and arrow keys into a value from 0 to 1 and lays out the handle to match.
 * Input goes through SetValue, where StoreValue clamps, stores and shows the value, and OnNewValue
 * and the listeners follow only if it changed. A press stores the pointer and where on the handle
 * it holds, and later drags are measured from there.
 */
#include "engine/controls/TrackControl.h"

#include "engine/controls/TellOfValue.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/events/RayCaster.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>
#include <cmath>

constexpr float KeyStep = 0.1f;

// Value

void TrackControl::SetValue(float value) {
    if (!StoreValue(value))
        return;
    OnNewValue();
    // `told` is a copy, since m_Value itself changes when a listener sets another value.
    TellOfValue(OnValueChanged, m_Value, [this, told = m_Value] { return m_Value == told; });
}

bool TrackControl::StoreValue(float value) {
    // NaN would pass through the clamp and never equal the stored value, so it has to be stopped
    // here.
    if (std::isnan(value))
        return false;
    value = std::clamp(value, 0.0f, 1.0f);
    if (value == m_Value)
        return false;
    m_Value = value;
    ShowValue();
    return true;
}

// Look

void TrackControl::OnEnabled() {
    Selectable::OnEnabled();
    // Brings a value that reached the field without StoreValue into range. No listener is called.
    m_Value = std::isnan(m_Value) ? 0 : std::clamp(m_Value, 0.0f, 1.0f);
    ShowValue();
}

void TrackControl::SetDirection(TrackDirection direction) {
    m_Direction = direction;
    ShowValue();
}

void TrackControl::SetHandle(RectTransform* handle) {
    m_Handle = handle;
    ShowValue();
}

void TrackControl::ShowValue() {
    if (!m_Handle)
        return;
    // The handle's beginning moves over the room that its length leaves free. With length 0.2,
    // value 0.5 gives 0.4 to 0.6, and value 1 gives 0.8 to 1.
    const float length = HandlePart(), start = m_Value * (1 - length);
    Span(*m_Handle, start, start + length);
}

void TrackControl::Span(RectTransform& rect, float from, float to) const {
    // Mirrors the part and keeps `from` the smaller end: 0 to 0.2 becomes 0.8 to 1.
    if (IsReversed()) {
        std::swap(from, to);
        from = 1 - from;
        to = 1 - to;
    }
    // The other axis is left as the layout has it.
    Vector2 min = rect.AnchorMin(), max = rect.AnchorMax();
    (IsHorizontal() ? min.x : min.y) = from;
    (IsHorizontal() ? max.x : max.y) = to;
    rect.SetAnchors(min, max);
}

// Pointer and keys

const RectTransform* TrackControl::Track() const {
    return RectTransform::Of(m_Handle && m_Handle->Parent() ? m_Handle->Parent() : &GetTransform());
}

std::optional<float> TrackControl::PlaceOnTrack(const PointerEvent& event) const {
    const RectTransform* const track = Track();
    const auto point = track ? track->ScreenToLocalPoint(event.Position, event.PressCamera.Get()) : std::nullopt;
    if (!point)
        return {};
    const Rect& rect = track->GetRect();
    const float length = IsHorizontal() ? rect.width : rect.height;
    // Avoids a division by zero on a track without length; a length of NaN fails the test too.
    if (!(length > 0))
        return {};
    // With a left edge at -100 and a width of 200, a pointer at 50 gives 150 / 200 = 0.75, or 0.25
    // when reversed. Beyond the ends the result leaves 0 to 1, which SetValue clamps later.
    const float place = (IsHorizontal() ? point->x - rect.x : point->y - rect.y) / length;
    return IsReversed() ? 1 - place : place;
}

void TrackControl::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    const auto place = PlaceOnTrack(event);
    if (event.Button != PointerButton::Left || !CanBeSelected() || !place)
        return;
    Hold(event, *place);
    if (m_Handle && m_Handle->ContainsScreenPoint(event.Position, event.PressCamera.Get()))
        return;
    // Beside the handle: its middle comes under the pointer.
    m_HeldAt = HandlePart() / 2;
    MoveTo(event);
}

void TrackControl::OnPointerUp(PointerEvent& event) {
    Selectable::OnPointerUp(event);
    // Lifting a pointer that doesn't hold the handle leaves the hold as it is.
    if (event.PointerId == m_PointerId)
        m_PointerId.reset();
}

// Takes hold of the handle without moving it.
void TrackControl::Hold(const PointerEvent& event, float place) {
    m_PointerId = event.PointerId;
    m_HeldAt = place - m_Value * (1 - HandlePart());
}

void TrackControl::OnDrag(PointerEvent& event) {
    if (event.Button != PointerButton::Left || !CanBeSelected())
        return;
    // Of two fingers the newer one has lifted: the other takes the handle from where it is.
    if (const auto place = m_PointerId ? std::nullopt : PlaceOnTrack(event))
        return Hold(event, *place);
    if (event.PointerId == m_PointerId)
        MoveTo(event);
}

// The reverse of ShowValue. With a handle of 0.2 and a press beside it at 0.7, m_HeldAt is 0.1 and
// the value (0.7 - 0.1) / 0.8 = 0.75, which puts the handle at 0.6 to 0.8. A handle that fills the
// track leaves no room, so nothing moves.
void TrackControl::MoveTo(const PointerEvent& event) {
    const float room = 1 - HandlePart();
    if (const auto place = PlaceOnTrack(event); place && room > 0)
        SetValue((*place - m_HeldAt) / room);
}

void TrackControl::OnMove(MoveEvent& event) {
    const bool isSideways = event.Direction == MoveDirection::Left || event.Direction == MoveDirection::Right;
    // Keys across the track move the selection, as do all arrow keys while the control is covered
    // or can't be used.
    if (isSideways != IsHorizontal() || !CanBeSelected() || RayCaster::IsCovered(GetSceneObject()))
        return Selectable::OnMove(event);
    const bool isUpwards = event.Direction == MoveDirection::Right || event.Direction == MoveDirection::Up;
    // The two flags cancel out: on a RightToLeft track the right key lowers the value. At the ends
    // SetValue clamps, so 0.95 goes up to 1.
    SetValue(m_Value + (isUpwards != IsReversed() ? KeyStep : -KeyStep));
}

const Class<TrackControl> TrackControl::s_Class("TrackControl", [](Builder<TrackControl>& c) {
    c.Base<Selectable>();
    c.Field("Value", &TrackControl::m_Value, &TrackControl::SetValue);
    c.Field("Direction", &TrackControl::m_Direction, &TrackControl::SetDirection);
    c.Field("Handle", &TrackControl::m_Handle, &TrackControl::SetHandle);
    c.Field("OnValueChanged", &TrackControl::OnValueChanged);
});
namespace {
const Class<TrackDirection> s_DirectionClass("TrackDirection");
}  // namespace
