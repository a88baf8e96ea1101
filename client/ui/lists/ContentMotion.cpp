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
    const RectTransform& content = *view->Content();
    Vector3 scrolled;
    (axis == RectAxis::Vertical ? scrolled.y : scrolled.x) = Along(axis, content.AnchoredPosition());
    const Vector3 way = content.Parent() ? content.Parent()->TransformVector(scrolled) : scrolled;
    m_Anchor = view->GetTransform().InverseTransformPoint(m_Position - way);
}

Vector3 ContentMotion::AnchorIn(const ScrollRect& view) const {
    const Vector3 anchor = view.GetTransform().TransformPoint(m_Anchor);
    return {anchor.x, anchor.y, 0};
}

bool ContentMotion::IsScreenPressed() { return Input::IsMouseHeld() || Input::Touches().size() == 1; }

Vector3 ContentMotion::PositionOf(const Ref<ScrollRect>& view) { return Ref(view->Content())->Position(); }

// Content that snaps may flip between two neighbouring numbers for ever. Far from the origin these lie further apart.
bool ContentMotion::IsAtRest() const {
    return (m_Position - m_LastPosition).Length() <= std::max(0.00001f, 0.000001f * m_Position.Length());
}

void ContentMotion::Snap(const Ref<ScrollRect>& view, const Vector3& axes) {
    constexpr float FastestSnap = 0.5f, SettledSpeed = 0.01f;
    if (m_IsPressed || !m_WheelPause.IsOver() || !view || !view->Content() || !((m_Position - m_LastPosition).Length() < FastestSnap))
        return;
    RectTransform& content = *view->Content();
    const Vector3 position = content.Position();
    Vector3 velocity;
    content.SetPosition(SmoothDamp(position, position + Scale(m_Nearest.Way, axes), velocity, Clock::DeltaTime(), Clock::DeltaTime()));
    view->SetInertia(velocity.Length() < SettledSpeed);
}
