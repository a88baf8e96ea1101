#pragma once

#include "engine/controls/ScrollRect.h"

// The child whose place is nearest to a point in the world; of several the first. Hidden ones count, too.
struct NearestChild {
    int Index = -1;  // none without children
    Vector3 Way;     // from there to the point

    static NearestChild To(const Vector3& point, const Transform& parent);
};

// Watches fingers and the content of a scroll view for a list: when a press begins, when the content has come to rest after
// one, and which of its children is nearest to where the content begins. A list that snaps lets that child glide there.
//
// A press counts wherever it is on the screen.
class ContentMotion {
public:
    // In the first frame of a list that goes along this axis.
    void Start(const Ref<ScrollRect>& view, RectAxis axis);
    // In every frame. What fails is called again in the next one.
    template <class F> void WatchPress(F onBegin) {
        const bool isPressed = IsScreenPressed();
        m_IsStopDue |= isPressed;
        if (isPressed && !m_IsPressed)
            onBegin();
        m_IsPressed = isPressed;
    }
    // In every frame, late.
    template <class F> void WatchRest(const Ref<ScrollRect>& view, F onStop) {
        m_Position = PositionOf(view);
        if (!m_IsPressed) {
            m_Nearest = NearestChild::To(BeginOf(*view->Content()), *view->Content());
            if (m_IsStopDue && IsAtRest()) {
                onStop();
                m_IsStopDue = false;
            }
        }
    }
    // After that. The axes are 1 where the content may move, else 0.
    void Snap(const Ref<ScrollRect>& view, const Vector3& axes);
    void EndFrame() { m_LastPosition = m_Position; }

    int Nearest() const { return m_Nearest.Index; }  // its index among the children, -1 without any

    // For the types of lists, which say along which axes they snap.
    template <class LerpType> static Vector3 AxesOf(LerpType type) {
        return {type == LerpType::Vertical ? 0.0f : 1.0f, type == LerpType::Horizontal ? 0.0f : 1.0f, 1};
    }

private:
    static bool IsScreenPressed();
    static Vector3 PositionOf(const Ref<ScrollRect>& view);
    Vector3 BeginOf(const RectTransform& content) const;  // where it stands when nothing is scrolled
    bool IsAtRest() const;

    Vector2 m_Begin;  // anchored position of the content when nothing is scrolled
    Vector3 m_Position, m_LastPosition;
    NearestChild m_Nearest;  // to where the content begins
    bool m_IsPressed = false;
    bool m_IsStopDue = false;  // pressed since the last stop
};
