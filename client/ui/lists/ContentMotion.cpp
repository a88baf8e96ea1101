#include "client/ui/lists/ContentMotion.h"

#include "engine/controls/Scrollbar.h"
#include "engine/frame/Clock.h"
#include "engine/input/Input.h"
#include "engine/ui/UiUpdate.h"

#include <algorithm>
#include <limits>

NearestChild NearestChild::To(const Vector3& point, const Transform& parent) {
    NearestChild found;
    float nearest = std::numeric_limits<float>::infinity();
    for (int i = 0; i < parent.ChildCount(); ++i) {
        const Vector3 way = point - parent.Child(i)->Position();
        if (const float length = way.Length(); length < nearest) {
            nearest = length;
            found = {i, way};
        }
    }
    return found;
}

void ContentMotion::Start(const Ref<ScrollRect>& view, RectAxis axis) {
    UiUpdate::RunLayout();
    m_Position = m_LastPosition = PositionOf(view);
    m_Begin = view->Content()->AnchoredPosition();
    Along(axis, m_Begin) = 0;  // scripts may have scrolled it already
}

Vector3 ContentMotion::BeginOf(const RectTransform& content) const {
    const Vector2 scrolled = static_cast<Vector2>(content.AnchoredPosition()) - m_Begin;
    Vector3 begin = content.LocalPosition() - Vector3{scrolled.x, scrolled.y, 0};
    if (const Transform* const parent = content.Parent())
        begin = parent->TransformPoint(begin);
    return {begin.x, begin.y, 0};
}

bool ContentMotion::IsScreenPressed() { return Input::IsMouseHeld() || Input::Touches().size() == 1; }

Vector3 ContentMotion::PositionOf(const Ref<ScrollRect>& view) { return Ref(view->Content())->Position(); }

// Allows for rounding: content that snaps may flip between two neighbouring floating-point numbers for ever. Far from the origin, these
// lie further apart.
bool ContentMotion::IsAtRest() const {
    return (m_Position - m_LastPosition).Length() <= std::max(0.00001f, 0.000001f * m_Position.Length());
}

void ContentMotion::Snap(const Ref<ScrollRect>& view, const Vector3& axes) {
    constexpr float FastestSnap = 0.5f, SettledSpeed = 0.01f;
    // While a wheel turns, nothing snaps: each step moves the content by less than an item, and would be undone.
    if (m_IsPressed || !view || !view->Content() || view->IsDragged() || view->IsWheelTurning() ||
        !((m_Position - m_LastPosition).Length() < FastestSnap) || view->IsBeyondEnd())
        return;
    RectTransform& content = *view->Content();
    const Vector3 position = content.Position();
    Vector3 velocity;
    content.SetPosition(SmoothDamp(position, position + Scale(m_Nearest.Way, axes), velocity, Clock::DeltaTime(), Clock::DeltaTime()));
    const bool isAtEnd = view->MoveInside();  // the last items never get to the start of the view
    view->SetInertia(isAtEnd || velocity.Length() < SettledSpeed);
}
