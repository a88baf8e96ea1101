#include "engine/controls/ScrollRect.h"

#include "engine/controls/Scrollbar.h"
#include "engine/draw/Camera.h"
#include "engine/events/PointerEvent.h"
#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/math/Spring.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr RectAxis Axes[] = {RectAxis::Horizontal, RectAxis::Vertical};
constexpr float EndReached = 0.01f;  // units; content that is nearer to an end counts as being there
constexpr float SlowestSpeed = 1;    // units a second; anything slower stands

// Converts a point from a view's space to that of a node below it, step by step. By way of world space, rounding would
// make the content seem to move whenever the whole panel does.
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

RectTransform& ScrollRect::View() const { return m_Viewport ? *m_Viewport : RectTransform::OfOrMake(GetSceneObject()); }

std::optional<ScrollRect::Extent> ScrollRect::Measure(RectAxis axis) const {
    if (!m_Content)
        return {};
    const RectTransform& view = View();
    const RectTransform& content = *m_Content;
    Extent extent;
    std::tie(extent.ViewLow, extent.ViewHigh) =
        RangeAlong(axis, view, [&](const Vector3& corner) { return InSpaceOf(content.Parent(), view, corner); });
    std::tie(extent.ContentLow, extent.ContentHigh) =
        RangeAlong(axis, content, [&](const Vector3& corner) { return content.LocalRotation() * Scale(corner, content.LocalScale()); });
    extent.Position = Along(axis, static_cast<Vector2>(content.LocalPosition()));
    extent.AtLowEnd = extent.ViewLow - extent.ContentLow;
    extent.AtHighEnd = extent.ViewHigh - extent.ContentHigh;
    // Content that isn't longer than the view has only one place, given by its pivot.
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

void ScrollRect::MoveTo(RectAxis axis, Extent& extent, float position) {
    Vector3 place = m_Content->LocalPosition();
    (axis == RectAxis::Horizontal ? place.x : place.y) = position;
    m_Content->SetLocalPosition(place);
    extent.Position = Along(axis, static_cast<Vector2>(m_Content->LocalPosition()));
}

float ScrollRect::NormalizedPosition(RectAxis axis) const {
    const auto extent = Measure(axis);
    return extent ? extent->Normalized() : 0;
}

Vector2 ScrollRect::NormalizedPosition() const {
    return {NormalizedPosition(RectAxis::Horizontal), NormalizedPosition(RectAxis::Vertical)};
}

void ScrollRect::SetNormalizedPosition(RectAxis axis, float position) {
    auto extent = Measure(axis);
    if (!extent || !std::isfinite(position))
        return;
    StopMovement();
    MoveTo(axis, *extent, std::lerp(extent->AtLowEnd, extent->AtHighEnd, position));
}

void ScrollRect::SetNormalizedPosition(Vector2 position) {
    for (const RectAxis axis : Axes)
        SetNormalizedPosition(axis, Along(axis, position));
}

bool ScrollRect::IsBeyondEnd() const {
    return std::ranges::any_of(Axes, [this](RectAxis axis) { return WayInside(axis) != 0; });
}

bool ScrollRect::MoveInside() {
    const bool wasBeyond = IsBeyondEnd();
    for (const RectAxis axis : Axes)
        if (const float way = WayInside(axis); way != 0) {
            Extent extent = *Measure(axis);
            MoveTo(axis, extent, extent.Position + way);
        }
    return wasBeyond;
}

float ScrollRect::WayInside(RectAxis axis) const {
    const auto extent = m_Movement != ScrollMovement::Unrestricted && Scrolls(axis) ? Measure(axis) : std::nullopt;
    return extent ? extent->Inside(extent->Position) - extent->Position : 0;
}

// Once a frame

void ScrollRect::OnLateFrame() {
    ForgetFingers(nullptr);
    // A finger lifts somewhere within a frame: the content glides for the rest of it.
    const float seconds = Clock::UnscaledDeltaTime() * (std::exchange(m_WasJustLetGo, false) ? 0.5f : 1.0f);
    bool hasChanged = false;
    for (const RectAxis axis : Axes) {
        Axis& state = Of(axis);
        auto extent = Measure(axis);
        if (!m_Fingers.empty()) {
            state.Speed.EndFrame(SecondsPulled(false));
            state.Velocity = state.Speed.Value();
        } else if (extent && Scrolls(axis)) {
            Advance(axis, *extent, seconds);
        } else {
            state.Velocity = 0;
        }
        hasChanged |= extent && extent != state.LastPass;
        state.LastPass = extent;
    }
    if (!hasChanged)
        return;
    // A listener of a scroll bar may disable the view.
    for (const RectAxis axis : Axes)
        if (IsActiveAndEnabled())
            UpdateBar(axis);
    if (IsActiveAndEnabled())
        OnValueChanged(NormalizedPosition());
}

void ScrollRect::Advance(RectAxis axis, Extent& extent, float seconds) {
    Axis& state = Of(axis);
    const bool wasReturning = std::exchange(state.IsReturning, false);
    const bool hasEnds = m_Movement != ScrollMovement::Unrestricted;
    const float inside = hasEnds ? extent.Inside(extent.Position) : extent.Position;
    if (inside != extent.Position && m_Movement == ScrollMovement::Elastic) {
        if (!wasReturning && !m_Inertia)
            state.Velocity = 0;
        // No finger can pull content out of view: other code has moved or shortened it. It returns from the edge of the view,
        // not all the way.
        const float most = extent.ViewLength();
        if (std::abs(extent.Position - inside) > most)
            MoveTo(axis, extent, inside + std::copysign(most, extent.Position - inside));
        return Return(axis, extent, inside, seconds);
    }
    // Other code has moved the content inside while it was returning: it stays there.
    if (wasReturning || !m_Inertia)
        state.Velocity = 0;
    // Moves at the speed of the frame's middle, when half of the slowdown is over: so content glides equally far at any
    // frame rate.
    const float slowing = std::pow(m_DecelerationRate, seconds / 2);
    float next = inside + state.Velocity * slowing * seconds;
    state.Velocity *= slowing * slowing;
    if (!(std::abs(state.Velocity) >= SlowestSpeed))
        state.Velocity = 0;
    if (const float end = extent.Inside(next); hasEnds && end != next) {
        if (m_Movement == ScrollMovement::Elastic) {
            // The spring pulls the content back for the rest of the frame.
            state.IsReturning = true;
            next = SpringStep(end, end, state.Velocity, m_Elasticity, seconds * (next - end) / (next - inside));
        } else {
            next = end;
            state.Velocity = 0;
        }
    }
    if (next != extent.Position)
        MoveTo(axis, extent, next);
}

void ScrollRect::Return(RectAxis axis, Extent& extent, float to, float seconds) {
    Axis& state = Of(axis);
    float next = Math::SmoothDamp(extent.Position, to, state.Velocity, m_Elasticity, seconds);
    state.IsReturning = true;
    if (std::abs(state.Velocity) < SlowestSpeed) {
        state.Velocity = 0;
        // Content is also slow where it turns back, far from the end.
        if (std::abs(to - next) < 1) {
            next = to;
            state.IsReturning = false;
        }
    }
    MoveTo(axis, extent, next);
}

void ScrollRect::SetMovement(ScrollMovement movement) {
    m_Movement = movement;
    for (const RectAxis axis : Axes)
        Of(axis).LastPull.reset();
}

Vector2 ScrollRect::Velocity() const { return m_Inertia ? Vector2{m_Axes[0].Velocity, m_Axes[1].Velocity} : Vector2(); }

void ScrollRect::SetVelocity(Vector2 velocity) {
    for (const RectAxis axis : Axes) {
        Of(axis).Velocity = Along(axis, velocity);
        Of(axis).IsReturning = false;
        Of(axis).Speed = {};
    }
}

// Bars

Scrollbar* ScrollRect::HorizontalBar() const { return m_HorizontalBar.Get(); }
Scrollbar* ScrollRect::VerticalBar() const { return m_VerticalBar.Get(); }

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
    // When the bar itself has moved the content, its value stays exactly as it is.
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

std::optional<Vector2> ScrollRect::PlaceOf(const PointerEvent& event, Vector2 onScreen) const {
    const RectTransform& view = View();
    const auto point = view.ScreenToLocalPoint(onScreen, event.PressCamera.Get());
    if (!point || !m_Content)
        return {};
    return static_cast<Vector2>(InSpaceOf(m_Content->Parent(), view, *point));
}

const PointerEvent* ScrollRect::Leader() const { return m_Fingers.empty() ? nullptr : m_Fingers.back().lock().get(); }

void ScrollRect::Follow(const PointerEvent& leader, Vector2 onScreen) {
    m_LeaderPlace = PlaceOf(leader, onScreen).value_or(m_LeaderPlace);
    for (const RectAxis axis : Axes)
        Of(axis).LastPull.reset();
}

// Removes `lifted` and all fingers that no longer drag. If the leading one is among them, the content follows the one
// before it, which begins anew from where it is.
void ScrollRect::ForgetFingers(const PointerEvent* lifted) {
    const PointerEvent* const leader = Leader();
    std::erase_if(m_Fingers, [lifted](const std::weak_ptr<const PointerEvent>& finger) {
        const auto pointer = finger.lock();
        return !pointer || pointer.get() == lifted || !(pointer->IsDragging || pointer->DraggedObject);
    });
    if (const PointerEvent* const next = Leader(); next && next != leader)
        Follow(*next, next->Position);
}

void ScrollRect::OnDragPress(PointerEvent& event) {
    if (event.Button != PointerButton::Left)
        return;
    m_LastPressFrame = Clock::FrameCount();
    if (!m_Fingers.empty())
        return;
    // Nobody can aim at a row that flies by: such a tap only stops it.
    constexpr float TooFastToAim = 300;
    if (Velocity().Length() > TooFastToAim)
        event.IsEligibleForClick = false;
    StopMovement();
}

bool ScrollRect::MovesAlong(Vector2 way) const {
    if (!m_Horizontal && !m_Vertical)  // scrolls nowhere itself: other code uses its drag events
        return true;
    return std::abs(way.x) > std::abs(way.y) ? m_Horizontal : m_Vertical;
}

void ScrollRect::OnBeginDrag(PointerEvent& event) {
    if (event.Button != PointerButton::Left || !IsActiveAndEnabled())
        return;
    ForgetFingers(&event);
    StopMovement();
    m_Fingers.push_back(event.weak_from_this());
    // Follows the finger from where it was before this frame: on a slow phone, much of a swipe lies in its first frame.
    Follow(event, event.Position - event.Delta);
}

void ScrollRect::OnDrag(PointerEvent& event) {
    if (event.Button != PointerButton::Left || !IsActiveAndEnabled())
        return;
    // The view was disabled and enabled while the finger was on it.
    if (std::ranges::none_of(m_Fingers, [&event](const auto& finger) { return finger.lock().get() == &event; }))
        ScrollRect::OnBeginDrag(event);
    const auto place = PlaceOf(event, event.Position);
    if (Leader() != &event || !place)
        return;
    const Vector2 way = *place - std::exchange(m_LeaderPlace, *place);
    for (const RectAxis axis : Axes)
        if (Scrolls(axis))
            Pull(axis, Along(axis, way));
}

void ScrollRect::Pull(RectAxis axis, float way) {
    auto extent = Measure(axis);
    if (!extent)
        return;
    Axis& state = Of(axis);
    const float before = extent->Position;
    const bool isElastic = m_Movement == ScrollMovement::Elastic;
    // The finger has just begun to pull, or other code has moved the content or changed its length.
    if (extent != state.LastPull) {
        const float inside = extent->Inside(before);
        state.Pulled = isElastic ? inside + Unresisted(before - inside, extent->ViewLength()) : before;
    }
    state.Pulled += way;
    const float inside = extent->Inside(state.Pulled);
    if (isElastic)
        MoveTo(axis, *extent, inside + Resisted(state.Pulled - inside, extent->ViewLength()));
    else
        MoveTo(axis, *extent, m_Movement == ScrollMovement::Clamped ? inside : state.Pulled);
    state.LastPull = extent;
    // Content that lay far beyond an end comes back at once: that isn't the finger's speed.
    state.Speed.WayNow += std::clamp(extent->Position - before, std::min(way, 0.0f), std::max(way, 0.0f));
}

void ScrollRect::OnEndDrag(PointerEvent& event) {
    const bool wasLeading = Leader() == &event;
    ForgetFingers(&event);
    if (!wasLeading || !m_Fingers.empty())
        return;
    for (const RectAxis axis : Axes) {
        Of(axis).Speed.EndFrame(SecondsPulled(true));
        Of(axis).Velocity = Of(axis).Speed.Value();
    }
    m_WasJustLetGo = true;
}

// Returns how many seconds of this frame fingers have pulled. They land and lift in the middle of a frame, on average. Within a
// very long frame, a swipe takes `Swipe` seconds at most.
float ScrollRect::SecondsPulled(bool isLifted) const {
    constexpr float Swipe = 0.1f;
    const float frame = Clock::UnscaledDeltaTime(), part = std::min(frame, Swipe) / 2;
    const bool hasLanded = m_LastPressFrame == Clock::FrameCount();
    return hasLanded && isLifted ? 2 * part : hasLanded || isLifted ? part : frame;
}

void ScrollRect::PullSpeed::EndFrame(float seconds) {
    constexpr float Memory = 0.05f;
    const float left = std::exp(-seconds / Memory);
    Way = Way * left + std::exchange(WayNow, 0.0f);
    Seconds = Seconds * left + seconds;
}

void ScrollRect::OnScroll(PointerEvent& event) {
    if (!IsActiveAndEnabled() || !m_Fingers.empty())
        return;
    Vector2 steps = event.ScrollDelta;
    if (!m_Vertical && steps.x == 0)
        steps.x = -steps.y;
    StopMovement();
    m_LastWheelStep = Clock::UnscaledTime();
    for (const RectAxis axis : Axes) {
        auto extent = Scrolls(axis) ? Measure(axis) : std::nullopt;
        if (!extent || Along(axis, steps) == 0)
            continue;
        const float place = extent->Position - Along(axis, steps) * m_WheelStep;
        MoveTo(axis, *extent, m_Movement == ScrollMovement::Unrestricted ? place : extent->Inside(place));
    }
}

bool ScrollRect::IsWheelTurning() const { return m_LastWheelStep >= 0 && Clock::UnscaledTime() - m_LastWheelStep <= 0.25f; }

// Switching

void ScrollRect::OnEnabled() {
    for (const RectAxis axis : Axes)
        LinkBar(axis);
}

void ScrollRect::OnDisabled() {
    m_Fingers.clear();
    StopMovement();
    for (const RectAxis axis : Axes)
        UnlinkBar(axis);
}

const Class<ScrollRect> ScrollRect::s_Class("ScrollRect", [](Builder<ScrollRect>& c) {
    c.Base<Behaviour>();
    c.LateOrder(-300);  // before everything that follows the content
    c.Field("Content", &ScrollRect::m_Content, &ScrollRect::SetContent);
    c.Field("Viewport", &ScrollRect::m_Viewport, &ScrollRect::SetViewport);
    c.Field("Horizontal", &ScrollRect::m_Horizontal, &ScrollRect::SetHorizontal);
    c.Field("Vertical", &ScrollRect::m_Vertical, &ScrollRect::SetVertical);
    c.Field("HorizontalBar", &ScrollRect::m_HorizontalBar, &ScrollRect::SetHorizontalBar);
    c.Field("VerticalBar", &ScrollRect::m_VerticalBar, &ScrollRect::SetVerticalBar);
    c.Field("Inertia", &ScrollRect::m_Inertia, &ScrollRect::SetInertia);
    c.Field("Movement", &ScrollRect::m_Movement, &ScrollRect::SetMovement);
    c.Field("Elasticity", &ScrollRect::m_Elasticity, &ScrollRect::SetElasticity);
    c.Field("DecelerationRate", &ScrollRect::m_DecelerationRate, &ScrollRect::SetDecelerationRate);
    c.Field("WheelStep", &ScrollRect::m_WheelStep, &ScrollRect::SetWheelStep);
    c.Field("OnValueChanged", &ScrollRect::OnValueChanged);

    c.Property("NormalizedPosition", Overload<>(&ScrollRect::NormalizedPosition), Overload<Vector2>(&ScrollRect::SetNormalizedPosition));
    // The x of NormalizedPosition.
    c.Property(
        "HorizontalPosition", [](ScrollRect& view) { return view.NormalizedPosition(RectAxis::Horizontal); },
        [](ScrollRect& view, float position) { view.SetNormalizedPosition(RectAxis::Horizontal, position); });
    // The y of NormalizedPosition.
    c.Property(
        "VerticalPosition", [](ScrollRect& view) { return view.NormalizedPosition(RectAxis::Vertical); },
        [](ScrollRect& view, float position) { view.SetNormalizedPosition(RectAxis::Vertical, position); });
    c.Property("Velocity", &ScrollRect::Velocity, &ScrollRect::SetVelocity);
    c.Function("StopMovement", &ScrollRect::StopMovement);
    c.Function("OnBeginDrag", &ScrollRect::OnBeginDrag);
    c.Function("OnDrag", &ScrollRect::OnDrag);
    c.Function("OnEndDrag", &ScrollRect::OnEndDrag);
    c.Function("OnScroll", &ScrollRect::OnScroll);
});

namespace {
const Class<ScrollMovement> s_MovementClass("ScrollMovement");
}  // namespace
