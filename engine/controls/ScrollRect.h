#pragma once

#include "engine/events/EventHandlers.h"
#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"
#include "engine/ui/RectTransform.h"

#include <array>
#include <memory>
#include <optional>
#include <vector>

class Camera;
class Scrollbar;
template <class T> class Class;

// What content does beyond its ends.
enum class ScrollMovement : int {
    Unrestricted = 0,
    Elastic = 1,  // can be pulled beyond its ends against resistance, and returns
    Clamped = 2,
};

// Shows a part of content that is longer than the view. The player drags the content; it glides on when it is let go,
// and returns when it was pulled beyond an end. A drag in a direction in which the view doesn't scroll goes to a
// ScrollRect around it that does. A RectMask on the viewport cuts off what is out of view. A graphic there, such as a
// BlockingGraphic, lets fingers also drag where the content has gaps.
//
// Any code may move or resize the content at any time. The view reacts once a frame, in OnLateFrame, which runs before
// all other late hooks: it moves content that glides or returns and, when anything has changed since the last frame,
// sets its scroll bars and calls the listeners. A drag goes on from wherever the content is by then.
//
// Of several fingers, the content follows the newest. Derived classes that override the drag handlers call those of
// ScrollRect first.
class ScrollRect
    : public Behaviour,
      public DragPressHandler,
      public BeginDragHandler,
      public DragHandler,
      public EndDragHandler,
      public DirectedDragHandler,
      public ScrollHandler {
public:
    // What moves when the player scrolls: a rectangle with all that is below it.
    RectTransform* Content() const { return m_Content.Get(); }
    void SetContent(RectTransform* content) { m_Content = content; }
    // The rectangle in which the content is seen; unless set, that of the ScrollRect's own object.
    RectTransform* Viewport() const { return m_Viewport.Get(); }
    void SetViewport(RectTransform* viewport) { m_Viewport = viewport; }

    bool IsHorizontal() const { return m_Horizontal; }  // whether the player can scroll to the left and right
    void SetHorizontal(bool on) { m_Horizontal = on; }
    bool IsVertical() const { return m_Vertical; }  // whether the player can scroll up and down
    void SetVertical(bool on) { m_Vertical = on; }
    Scrollbar* HorizontalBar() const;  // shows the horizontal position, and changes it; may be missing
    void SetHorizontalBar(Scrollbar* bar) { SetBar(RectAxis::Horizontal, bar); }
    Scrollbar* VerticalBar() const;  // shows the vertical position, and changes it; may be missing
    void SetVerticalBar(Scrollbar* bar) { SetBar(RectAxis::Vertical, bar); }

    // How far the content is scrolled. 0: its left or bottom end meets that of the view; 1: its right or top end does.
    // Below 0 and above 1 while it is pulled beyond an end. Content that isn't longer than the view has one place,
    // given by its pivot: that is 0, and 1 while it is pulled left or down. For scripts, HorizontalPosition is its x, and
    // VerticalPosition its y.
    float NormalizedPosition(RectAxis axis) const;
    Vector2 NormalizedPosition() const;
    // Setting it moves the content at once, and ends any movement.
    void SetNormalizedPosition(RectAxis axis, float position);
    void SetNormalizedPosition(Vector2 position);
    bool IsBeyondEnd() const;  // the content is beyond an end, and will return
    bool MoveInside();         // moves it back at once; false when it wasn't beyond an end

    // Called with NormalizedPosition, in each frame in which the content has moved in the view, or one of them has changed its size.
    Event<Vector2> OnValueChanged;
    // The next OnLateFrame calls the listeners, even if the content is again where it was in the last one.
    void TellAnew() { m_Axes[0].LastPass = m_Axes[1].LastPass = std::nullopt; }

    bool IsDragged() const { return !m_Fingers.empty(); }
    // Whether the content glides on after a drag. Switching it off stops content that glides.
    bool HasInertia() const { return m_Inertia; }
    void SetInertia(bool on) { m_Inertia = on; }
    // How fast the content glides, or would if the finger let go now, in units a second in the space of its parent.
    Vector2 Velocity() const;
    void SetVelocity(Vector2 velocity);
    void StopMovement() { SetVelocity({}); }

    ScrollMovement Movement() const { return m_Movement; }
    void SetMovement(ScrollMovement movement);
    // In seconds. The content takes about three to six times as long to return from beyond an end.
    float Elasticity() const { return m_Elasticity; }
    void SetElasticity(float seconds) { m_Elasticity = seconds; }
    float DecelerationRate() const { return m_DecelerationRate; }  // part of the speed that is left after a second
    void SetDecelerationRate(float rate) { m_DecelerationRate = rate; }
    float WheelStep() const { return m_WheelStep; }  // how many units a step of the mouse wheel scrolls
    void SetWheelStep(float units) { m_WheelStep = units; }
    // Whether the mouse wheel has turned just now: it turns in steps, so more of them may follow.
    bool IsWheelTurning() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;
    void OnDragPress(PointerEvent& event) override;
    // Called by the event system. An item that takes drags itself can pass its events on to OnBeginDrag, OnDrag and OnEndDrag.
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;     // called by the event system when a finger that drags has moved
    void OnEndDrag(PointerEvent& event) override;  // called by the event system when a drag ends
    bool MovesAlong(Vector2 way) const override;
    void OnScroll(PointerEvent& event) override;  // called by the event system when the mouse wheel turns

private:
    friend class Scrollbar;
    static const Class<ScrollRect> s_Class;

    // View and content along an axis, in the space of the content's parent.
    struct Extent {
        float ViewLow, ViewHigh;
        float ContentLow, ContentHigh;  // from the content's position
        float Position;
        // The content's position when its low end meets the view's, and when its high end does. AtHighEnd is never larger.
        float AtLowEnd, AtHighEnd;

        bool operator==(const Extent&) const = default;
        float ViewLength() const { return ViewHigh - ViewLow; }
        float PartInView() const;            // 0 to 1
        float Normalized() const;
        float Inside(float position) const;  // the nearest place that is not beyond an end
    };
    // No value without content, or while its size or position is infinite or NaN.
    std::optional<Extent> Measure(RectAxis axis) const;
    RectTransform& View() const;
    void MoveTo(RectAxis axis, Extent& extent, float position);

    void Advance(RectAxis axis, Extent& extent, float seconds);
    void Return(RectAxis axis, Extent& extent, float to, float seconds);

    // Converts a pointer's place on the screen to the space of the content's parent.
    std::optional<Vector2> PlaceOf(const PointerEvent& event, Vector2 onScreen) const;
    const PointerEvent* Leader() const;  // the finger that the content follows; null while it isn't dragged
    void Follow(const PointerEvent& leader, Vector2 onScreen);
    void ForgetFingers(const PointerEvent* lifted);
    void Pull(RectAxis axis, float way);
    float SecondsPulled(bool isLifted) const;

    Ref<Scrollbar>& Bar(RectAxis axis) { return axis == RectAxis::Horizontal ? m_HorizontalBar : m_VerticalBar; }
    void SetBar(RectAxis axis, Scrollbar* bar);
    void LinkBar(RectAxis axis);
    void UnlinkBar(RectAxis axis);
    void UpdateBar(RectAxis axis);
    void FollowBar(const Scrollbar& bar);
    float WayInside(RectAxis axis) const;  // how far content beyond an end has to move back; 0 when it doesn't have to
    bool Scrolls(RectAxis axis) const { return axis == RectAxis::Horizontal ? m_Horizontal : m_Vertical; }

    Ref<RectTransform> m_Content, m_Viewport;
    bool m_Horizontal = true, m_Vertical = true;
    Ref<Scrollbar> m_HorizontalBar, m_VerticalBar;
    bool m_Inertia = true;
    ScrollMovement m_Movement = ScrollMovement::Elastic;
    float m_Elasticity = 0.1f;
    float m_DecelerationRate = 0.135f;
    float m_WheelStep = 40;
    float m_LastWheelStep = -1;  // the time of the last step; below 0: there was none

    // How fast fingers pull the content: an average in which the latest movement counts most, whatever the frame rate.
    struct PullSpeed {
        float Way = 0, Seconds = 0;
        float WayNow = 0;  // in this frame

        void EndFrame(float seconds);
        float Value() const { return Seconds > 0 ? Way / Seconds : 0; }
    };
    struct Axis {
        float Velocity = 0;
        bool IsReturning = false;
        std::optional<Extent> LastPass;
        std::optional<Extent> ShownByBar;  // the extent that the scroll bar shows

        PullSpeed Speed;
        std::optional<Extent> LastPull;
        float Pulled = 0;  // where the content would be without resistance
    };
    std::array<Axis, 2> m_Axes;
    Axis& Of(RectAxis axis) { return m_Axes[static_cast<std::size_t>(axis)]; }

    // The fingers that drag the content, the leading one last. Weak, since scripts that call OnBeginDrag may never call
    // OnEndDrag.
    std::vector<std::weak_ptr<const PointerEvent>> m_Fingers;
    Vector2 m_LeaderPlace;
    int m_LastPressFrame = 0;
    bool m_WasJustLetGo = false;
};
