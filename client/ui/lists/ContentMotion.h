#pragma once

#include "engine/controls/ScrollRect.h"

// The child whose position is nearest to a point in world space; of several the first. Inactive ones count, too.
struct NearestChild {
    int Index = -1;  // -1 without children
    Vector3 Way;     // from the child to the point

    static NearestChild To(const Vector3& point, const Transform& parent);
};

// Watches the touches and the content of a list's scroll view. Reports when a press begins and when the content has come to rest after
// it, and finds the child that is nearest to the start of the view. A list that snaps lets this child glide there.
//
// A press counts wherever it is on the screen.
class ContentMotion {
public:
    // Call in OnStarted. The list scrolls along this axis.
    void Start(const Ref<ScrollRect>& view, RectAxis axis);
    // Call in every OnFrame. If onBegin throws, it is called again in the next frame.
    template <class F> void WatchPress(F onBegin) {
        const bool isPressed = IsScreenPressed();
        m_IsStopDue |= isPressed;
        if (isPressed && !m_IsPressed)
            onBegin();
        m_IsPressed = isPressed;
    }
    // Call in every OnLateFrame. If onStop throws, it is called again in the next frame.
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
    // Moves the content a step, so that the nearest child comes to the start of the view. Call after WatchRest. The axes are 1 where
    // the content may move, else 0.
    void Snap(const Ref<ScrollRect>& view, const Vector3& axes);
    void EndFrame() { m_LastPosition = m_Position; }

    int Nearest() const { return m_Nearest.Index; }  // the index of the nearest child; -1 without children

    // The axes for Snap, from the LerpType of a list.
    template <class LerpType> static Vector3 AxesOf(LerpType type) {
        return {type == LerpType::Vertical ? 0.0f : 1.0f, type == LerpType::Horizontal ? 0.0f : 1.0f, 1};
    }

private:
    static bool IsScreenPressed();
    static Vector3 PositionOf(const Ref<ScrollRect>& view);
    Vector3 BeginOf(const RectTransform& content) const;  // its position in world space when nothing is scrolled
    bool IsAtRest() const;

    Vector2 m_Begin;  // anchored position of the content when nothing is scrolled
    Vector3 m_Position, m_LastPosition;
    NearestChild m_Nearest;  // to the start of the view
    bool m_IsPressed = false;
    bool m_IsStopDue = false;  // pressed since the last stop
};
