#pragma once

#include "engine/controls/ScrollRect.h"

// Watches fingers and the content of a scroll view for a list: when a press begins, when the content has come to rest after
// one, and which of its children is nearest to where the content stood at first. A list that snaps lets that child glide there.
//
// A press counts wherever it is on the screen.
class ContentMotion {
public:
    // In the list's first frame.
    void Start(const Ref<ScrollRect>& view);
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
            FindNearest(view);
            if (m_IsStopDue && IsAtRest()) {
                onStop();
                m_IsStopDue = false;
            }
        }
    }
    // After that. The axes are 1 where the content may move, else 0.
    void Snap(const Ref<ScrollRect>& view, const Vector3& axes);
    void EndFrame() { m_LastPosition = m_Position; }

    int Nearest() const { return m_Nearest; }  // its index among the children, -1 without any

    // For the types of lists, which say along which axes they snap.
    template <class LerpType> static Vector3 AxesOf(LerpType type) {
        return {type == LerpType::Vertical ? 0.0f : 1.0f, type == LerpType::Horizontal ? 0.0f : 1.0f, 1};
    }

private:
    static bool IsScreenPressed();
    static Vector3 PositionOf(const Ref<ScrollRect>& view);
    void FindNearest(const Ref<ScrollRect>& view);
    bool IsAtRest() const;

    Vector3 m_Anchor, m_Position, m_LastPosition;
    Vector3 m_WayToAnchor;  // of the nearest child
    int m_Nearest = -1;
    bool m_IsPressed = false;
    bool m_IsStopDue = false;  // pressed since the last stop
};
