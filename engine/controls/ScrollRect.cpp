#include "engine/controls/ScrollRect.h"

#include "engine/controls/Scrollbar.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr RectAxis Axes[] = {RectAxis::Horizontal, RectAxis::Vertical};
constexpr float EndReached = 0.01f;  // so near to an end counts as there
constexpr float SlowestSpeed = 1;    // units a second; anything slower stands

// A point of a view in the space of a node below it. Goes down step by step: the way through the world would let the content
// seem to move, by rounding, whenever the whole panel does.
Vector3 InSpaceOf(const Transform* node, const RectTransform& view, const Vector3& point) {
    if (node == &view)
        return point;
    if (!node)
        return view.TransformPoint(point);
    const Vector3 fromNode = InSpaceOf(node->Parent(), view, point) - node->LocalPosition();
    const Vector3 turned = node->LocalRotation().Inverse() * fromNode;
    const Vector3& scale = node->LocalScale();
    return {turned.x / scale.x, turned.y / scale.y, scale.z == 0 ? 0 : turned.z / scale.z};
}

template <class F> std::pair<float, float> RangeAlong(RectAxis axis, const RectTransform& rect, F place) {
    float low = INFINITY, high = -INFINITY;
    for (const Vector3& corner : rect.LocalCorners()) {
        const float at = Along(axis, static_cast<Vector2>(place(corner)));
        low = std::min(low, at);
        high = std::max(high, at);
    }
    return {low, high};
}

// Content follows the pointer beyond an end by half at first, then less and less, never further than the view is long.
float Resisted(float beyond, float viewLength) { return beyond * viewLength / (2 * viewLength + std::abs(beyond)); }

float Unresisted(float shown, float viewLength) {
    const float most = 0.9f * viewLength;
    shown = std::clamp(shown, -most, most);
    return 2 * viewLength * shown / (viewLength - std::abs(shown));
}

}  // namespace

// Geometry

RectTransform& ScrollRect::View() const {
    return m_Viewport ? *m_Viewport : RectTransform::OfOrMake(GetSceneObject());
}

std::optional<ScrollRect::Extent> ScrollRect::Measure(RectAxis axis) const {
    if (!m_Content)
        return {};
    const RectTransform& view = View();
    const RectTransform& content = *m_Content;
    Extent extent;
    std::tie(extent.ViewLow, extent.ViewHigh) =
        RangeAlong(axis, view, [&](const Vector3& corner) { return InSpaceOf(content.Parent(), view, corner); });
    std::tie(extent.ContentLow, extent.ContentHigh) = RangeAlong(
        axis, content, [&](const Vector3& corner) { return content.LocalRotation() * Scale(corner, content.LocalScale()); });
    extent.Position = Along(axis, static_cast<Vector2>(content.LocalPosition()));
    extent.AtLowEnd = extent.ViewLow - extent.ContentLow;
    extent.AtHighEnd = extent.ViewHigh - extent.ContentHigh;
    // Content that isn't longer than the view counts as long as that, made longer about its pivot.
    if (extent.AtHighEnd >= extent.AtLowEnd)
        extent.AtLowEnd = extent.AtHighEnd = std::lerp(extent.AtLowEnd, extent.AtHighEnd, Along(axis, content.Pivot()));
    if (!std::isfinite(extent.AtLowEnd) || !std::isfinite(extent.AtHighEnd) || !std::isfinite(extent.Position))
        return {};
    return extent;
}

float ScrollRect::Extent::PartInView() const {
    const float content = ContentHigh - ContentLow;
    return content > ViewLength() ? ViewLength() / content : 1;
}

float ScrollRect::Extent::Normalized() const {
    const float range = AtLowEnd - AtHighEnd;
    if (std::abs(AtLowEnd - Position) < EndReached)
        return 0;
    if (range < EndReached)
        return Position < AtLowEnd ? 1 : 0;
    return std::abs(AtHighEnd - Position) < EndReached ? 1 : (AtLowEnd - Position) / range;
}

float ScrollRect::Extent::Inside(float position) const {
    if (position - AtLowEnd >= EndReached)
        return AtLowEnd;
    return AtHighEnd - position >= EndReached ? AtHighEnd : position;
}

void ScrollRect::MoveTo(RectAxis axis, float position) {
    Vector3 place = m_Content->LocalPosition();
    (axis == RectAxis::Horizontal ? place.x : place.y) = position;
    m_Content->SetLocalPosition(place);
}

float ScrollRect::NormalizedPosition(RectAxis axis) const {
    const auto extent = Measure(axis);
    return extent ? extent->Normalized() : 0;
}

Vector2 ScrollRect::NormalizedPosition() const {
    return {NormalizedPosition(RectAxis::Horizontal), NormalizedPosition(RectAxis::Vertical)};
}

void ScrollRect::SetNormalizedPosition(RectAxis axis, float position) {
    const auto extent = Measure(axis);
    if (!extent || !std::isfinite(position))
        return;
    StopMovement();
    MoveTo(axis, std::lerp(extent->AtLowEnd, extent->AtHighEnd, position));
}

void ScrollRect::SetNormalizedPosition(Vector2 position) {
    for (const RectAxis axis : Axes)
        SetNormalizedPosition(axis, Along(axis, position));
}

// The pass

void ScrollRect::OnLateFrame() {
    if (m_Drag && !m_Drag->IsHeld())
        m_Drag.reset();
    const float seconds = Clock::UnscaledDeltaTime();
    for (const RectAxis axis : Axes)
        m_Drag ? MeasureSpeed(axis, seconds) : Advance(axis, seconds);

    bool hasChanged = false;
    for (const RectAxis axis : Axes) {
        const auto extent = Measure(axis);
        hasChanged |= extent && extent != Of(axis).LastPass;
        Of(axis).LastPass = extent;
    }
    if (!hasChanged)
        return;
    // A listener of a bar may close all this.
    for (const RectAxis axis : Axes)
        if (IsActiveAndEnabled())
            UpdateBar(axis);
    if (IsActiveAndEnabled())
        OnValueChanged(NormalizedPosition());
}

void ScrollRect::Advance(RectAxis axis, float seconds) {
    Axis& state = Of(axis);
    const bool wasReturning = std::exchange(state.IsReturning, false);
    const auto extent = Scrolls(axis) ? Measure(axis) : std::nullopt;
    if (!extent) {
        state.Velocity = 0;
        return;
    }
    const bool hasEnds = m_Movement != ScrollMovement::Unrestricted;
    const float inside = hasEnds ? extent->Inside(extent->Position) : extent->Position;
    if (inside != extent->Position && m_Movement == ScrollMovement::Elastic) {
        if (!wasReturning && !m_Inertia)
            state.Velocity = 0;
        return Return(axis, *extent, inside, seconds);
    }
    // On its way back the content was moved inside by someone: it stays where they want it.
    if (wasReturning || !m_Inertia)
        state.Velocity = 0;
    state.Velocity *= std::pow(m_DecelerationRate, seconds);
    if (!(std::abs(state.Velocity) >= SlowestSpeed))
        state.Velocity = 0;
    float next = inside + state.Velocity * seconds;
    if (hasEnds && m_Movement == ScrollMovement::Clamped && extent->Inside(next) != next) {
        next = extent->Inside(next);
        state.Velocity = 0;
    }
    if (next != extent->Position)
        MoveTo(axis, next);
}

void ScrollRect::Return(RectAxis axis, const Extent& extent, float to, float seconds) {
    Axis& state = Of(axis);
    float next = Math::SmoothDamp(extent.Position, to, state.Velocity, m_Elasticity, seconds);
    state.IsReturning = true;
    if (std::abs(state.Velocity) < SlowestSpeed) {
        state.Velocity = 0;
        // It is slow, too, where it turns back.
        if (std::abs(to - next) < 1) {
            next = to;
            state.IsReturning = false;
        }
    }
    MoveTo(axis, next);
}

Vector2 ScrollRect::Velocity() const {
    return m_Inertia ? Vector2{m_Axes[0].Velocity, m_Axes[1].Velocity} : Vector2();
}

void ScrollRect::SetVelocity(Vector2 velocity) {
    for (const RectAxis axis : Axes) {
        Of(axis).Velocity = Along(axis, velocity);
        Of(axis).IsReturning = false;
    }
}

// Bars

void ScrollRect::SetBar(RectAxis axis, Scrollbar* bar) {
    UnlinkBar(axis);
    Bar(axis) = bar;
    if (IsActiveAndEnabled())
        LinkBar(axis);
}

void ScrollRect::LinkBar(RectAxis axis) {
    Of(axis).ShownByBar = {};
    Scrollbar* const bar = Bar(axis).Get();
    if (!bar)
        return;
    bar->m_View = this;
    if (const auto extent = Measure(axis))
        bar->SetSize(extent->PartInView());
}

void ScrollRect::UnlinkBar(RectAxis axis) {
    if (Scrollbar* const bar = Bar(axis).Get(); bar && bar->m_View.Get() == this)
        bar->m_View = nullptr;
}

void ScrollRect::UpdateBar(RectAxis axis) {
    Scrollbar* const bar = Bar(axis).Get();
    const auto extent = Measure(axis);
    // What the bar itself has set stays exactly so.
    if (!bar || !extent || extent == Of(axis).ShownByBar)
        return;
    Of(axis).ShownByBar = extent;
    bar->SetSize(extent->PartInView());
    bar->Follow(extent->Normalized());
}

void ScrollRect::FollowBar(const Scrollbar& bar) {
    for (const RectAxis axis : Axes)
        if (Bar(axis).Get() == &bar) {
            SetNormalizedPosition(axis, bar.Value());
            Of(axis).ShownByBar = Measure(axis);
        }
}

// Pointer

bool ScrollRect::Drag::IsHeld() const {
    const auto pointer = Pointer.lock();
    return pointer && (pointer->IsDragging || pointer->DraggedObject);
}

std::optional<Vector2> ScrollRect::PointerPlace(const PointerEvent& event) const {
    const RectTransform& view = View();
    const auto point = view.ScreenToLocalPoint(event.Position, event.PressCamera.Get());
    if (!point || !m_Content)
        return {};
    return static_cast<Vector2>(InSpaceOf(m_Content->Parent(), view, *point));
}

void ScrollRect::OnDragPress(PointerEvent& event) {
    if (event.Button == PointerButton::Left)
        StopMovement();
}

void ScrollRect::OnBeginDrag(PointerEvent& event) {
    if (event.Button != PointerButton::Left || !IsActiveAndEnabled())
        return;
    // The first finger keeps it.
    if (m_Drag && m_Drag->PointerId != event.PointerId && m_Drag->IsHeld())
        return;
    const auto pointer = PointerPlace(event);
    if (!pointer)
        return;
    StopMovement();
    m_Drag = {event.PointerId, event.weak_from_this(), *pointer, static_cast<Vector2>(m_Content->LocalPosition())};
    if (m_Movement != ScrollMovement::Elastic)
        return;
    for (const RectAxis axis : Axes)
        if (const auto extent = Measure(axis)) {
            const float inside = extent->Inside(extent->Position);
            Along(axis, m_Drag->ContentStart) = inside + Unresisted(extent->Position - inside, extent->ViewLength());
        }
}

void ScrollRect::OnDrag(PointerEvent& event) {
    if (!m_Drag || m_Drag->PointerId != event.PointerId || !IsActiveAndEnabled())
        return;
    const auto pointer = PointerPlace(event);
    if (!pointer)
        return;
    for (const RectAxis axis : Axes) {
        const auto extent = Scrolls(axis) ? Measure(axis) : std::nullopt;
        if (!extent)
            continue;
        float place = Along(axis, m_Drag->ContentStart + *pointer - m_Drag->PointerStart);
        const float inside = extent->Inside(place);
        if (m_Movement == ScrollMovement::Elastic)
            place = inside + Resisted(place - inside, extent->ViewLength());
        else if (m_Movement == ScrollMovement::Clamped)
            place = inside;
        MoveTo(axis, place);
    }
}

void ScrollRect::OnEndDrag(PointerEvent& event) {
    if (m_Drag && m_Drag->PointerId == event.PointerId)
        m_Drag.reset();
}

// While it is dragged: what it will glide on with. The last few frames count.
void ScrollRect::MeasureSpeed(RectAxis axis, float seconds) {
    const auto extent = Measure(axis);
    Axis& state = Of(axis);
    if (!extent || !state.LastPass || !(seconds > 0))
        return;
    const float speed = (extent->Position - state.LastPass->Position) / seconds;
    state.Velocity += (speed - state.Velocity) * std::min(20 * seconds, 1.0f);
}

void ScrollRect::OnScroll(PointerEvent& event) {
    if (!IsActiveAndEnabled() || m_Drag)
        return;
    Vector2 steps = event.ScrollDelta;
    if (!m_Vertical && steps.x == 0)
        steps.x = -steps.y;
    StopMovement();
    for (const RectAxis axis : Axes) {
        const auto extent = Scrolls(axis) ? Measure(axis) : std::nullopt;
        if (!extent || Along(axis, steps) == 0)
            continue;
        const float place = extent->Position - Along(axis, steps) * m_WheelStep;
        MoveTo(axis, m_Movement == ScrollMovement::Unrestricted ? place : extent->Inside(place));
    }
}

// Switching

void ScrollRect::OnEnabled() {
    for (const RectAxis axis : Axes)
        LinkBar(axis);
}

void ScrollRect::OnDisabled() {
    m_Drag.reset();
    StopMovement();
    for (const RectAxis axis : Axes)
        UnlinkBar(axis);
}

const Class<ScrollRect> ScrollRect::s_Class("ScrollRect", [](Builder<ScrollRect>& c) {
    c.Base<Behaviour>();
    c.LateOrder(-300);  // before everything that follows the content
    c.Saved("Content", &ScrollRect::m_Content);
    c.Saved("Viewport", &ScrollRect::m_Viewport);
    c.Saved("Horizontal", &ScrollRect::m_Horizontal);
    c.Saved("Vertical", &ScrollRect::m_Vertical);
    c.Saved("HorizontalBar", &ScrollRect::m_HorizontalBar);
    c.Saved("VerticalBar", &ScrollRect::m_VerticalBar);
    c.Saved("Inertia", &ScrollRect::m_Inertia);
    c.Saved("Movement", &ScrollRect::m_Movement);
    c.Saved("Elasticity", &ScrollRect::m_Elasticity);
    c.Saved("DecelerationRate", &ScrollRect::m_DecelerationRate);
    c.Saved("WheelStep", &ScrollRect::m_WheelStep);
    c.Saved("OnValueChanged", &ScrollRect::OnValueChanged);

    c.Property("content", &ScrollRect::Content, &ScrollRect::SetContent);
    c.Property("viewport", &ScrollRect::Viewport, &ScrollRect::SetViewport);
    c.Property("horizontal", &ScrollRect::IsHorizontal, &ScrollRect::SetHorizontal);
    c.Property("vertical", &ScrollRect::IsVertical, &ScrollRect::SetVertical);
    c.Property("horizontalScrollbar", &ScrollRect::HorizontalBar, &ScrollRect::SetHorizontalBar);
    c.Property("verticalScrollbar", &ScrollRect::VerticalBar, &ScrollRect::SetVerticalBar);
    c.Property("normalizedPosition", Overload<>(&ScrollRect::NormalizedPosition),
               Overload<Vector2>(&ScrollRect::SetNormalizedPosition));
    c.Property("horizontalNormalizedPosition",
               [](ScrollRect& view) { return view.NormalizedPosition(RectAxis::Horizontal); },
               [](ScrollRect& view, float position) { view.SetNormalizedPosition(RectAxis::Horizontal, position); });
    c.Property("verticalNormalizedPosition",
               [](ScrollRect& view) { return view.NormalizedPosition(RectAxis::Vertical); },
               [](ScrollRect& view, float position) { view.SetNormalizedPosition(RectAxis::Vertical, position); });
    c.Variable("onValueChanged", &ScrollRect::OnValueChanged);
    c.Property("inertia", &ScrollRect::HasInertia, &ScrollRect::SetInertia);
    c.Property("velocity", &ScrollRect::Velocity, &ScrollRect::SetVelocity);
    c.Function("StopMovement", &ScrollRect::StopMovement);
    c.Property("movementType", &ScrollRect::Movement, &ScrollRect::SetMovement);
    c.Property("elasticity", &ScrollRect::Elasticity, &ScrollRect::SetElasticity);
    c.Property("decelerationRate", &ScrollRect::DecelerationRate, &ScrollRect::SetDecelerationRate);
    c.Property("scrollSensitivity", &ScrollRect::WheelStep, &ScrollRect::SetWheelStep);
    c.Function("OnBeginDrag", &ScrollRect::OnBeginDrag);
    c.Function("OnDrag", &ScrollRect::OnDrag);
    c.Function("OnEndDrag", &ScrollRect::OnEndDrag);
    c.Function("OnScroll", &ScrollRect::OnScroll);
});

namespace {
const Class<ScrollMovement> s_MovementClass("ScrollMovement", [](Builder<ScrollMovement>& c) {
    c.Value("Unrestricted", ScrollMovement::Unrestricted);
    c.Value("Elastic", ScrollMovement::Elastic);
    c.Value("Clamped", ScrollMovement::Clamped);
});
}  // namespace
