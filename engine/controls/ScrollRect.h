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
    Elastic = 1,  // can be pulled there against resistance, and returns
    Clamped = 2,
};

// A view onto content that is longer than the view: dragged, glides on when it is let go, and returns when it was pulled
// beyond an end. A drag that it doesn't scroll along goes to a view around it that does.
//
// Anyone may move or resize the content at any time. Nothing is corrected or told there and then: once a frame, before all
// other late hooks, the view moves what glides, and when anything has changed since the last time sets its bars and tells its
// listeners. A drag goes on from wherever the content is by then.
//
// Of several fingers the newest leads. Classes below extend the drag handlers and call the ones here first.
class ScrollRect
    : public Behaviour,
      public DragPressHandler,
      public BeginDragHandler,
      public DragHandler,
      public EndDragHandler,
      public DirectedDragHandler,
      public ScrollHandler {
public:
    RectTransform* Content() const { return m_Content.Get(); }
    void SetContent(RectTransform* content) { m_Content = content; }
    // The own rectangle unless set.
    RectTransform* Viewport() const { return m_Viewport.Get(); }
    void SetViewport(RectTransform* viewport) { m_Viewport = viewport; }

    bool IsHorizontal() const { return m_Horizontal; }
    void SetHorizontal(bool on) { m_Horizontal = on; }
    bool IsVertical() const { return m_Vertical; }
    void SetVertical(bool on) { m_Vertical = on; }
    Scrollbar* HorizontalBar() const;
    void SetHorizontalBar(Scrollbar* bar) { SetBar(RectAxis::Horizontal, bar); }
    Scrollbar* VerticalBar() const;
    void SetVerticalBar(Scrollbar* bar) { SetBar(RectAxis::Vertical, bar); }

    // 0: left or bottom ends of view and content meet; 1: right or top ends. Below and above while pulled beyond. Content
    // that isn't longer than the view rests by its pivot: it reads 0, and 1 while pulled down or left.
    float NormalizedPosition(RectAxis axis) const;
    Vector2 NormalizedPosition() const;
    // Moves the content at once, and ends any movement.
    void SetNormalizedPosition(RectAxis axis, float position);
    void SetNormalizedPosition(Vector2 position);
    bool IsBeyondEnd() const;  // and will return
    bool MoveInside();         // at once, if it is

    // Horizontal and vertical position, from the pass over all views.
    Event<Vector2> OnValueChanged;
    // Listeners hear of the next pass, also when everything is back by then where it was in the last one.
    void TellAnew() { m_Axes[0].LastPass = m_Axes[1].LastPass = std::nullopt; }

    bool IsDragged() const { return !m_Fingers.empty(); }
    // Whether the content glides on after a drag. Looked at in every frame.
    bool HasInertia() const { return m_Inertia; }
    void SetInertia(bool on) { m_Inertia = on; }
    // In units of the content's parent a second.
    Vector2 Velocity() const;
    void SetVelocity(Vector2 velocity);
    void StopMovement() { SetVelocity({}); }

    ScrollMovement Movement() const { return m_Movement; }
    void SetMovement(ScrollMovement movement);
    float Elasticity() const { return m_Elasticity; }  // seconds that a return takes, about
    void SetElasticity(float seconds) { m_Elasticity = seconds; }
    float DecelerationRate() const { return m_DecelerationRate; }  // part of the speed that is left after a second
    void SetDecelerationRate(float rate) { m_DecelerationRate = rate; }
    float WheelStep() const { return m_WheelStep; }
    void SetWheelStep(float units) { m_WheelStep = units; }
    // A wheel turns in steps: more of them may follow.
    bool IsWheelTurning() const;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;
    void OnDragPress(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    bool MovesAlong(Vector2 way) const override;
    void OnScroll(PointerEvent& event) override;

private:
    friend class Scrollbar;
    static const Class<ScrollRect> s_Class;

    // View and content along an axis, in the space of the content's parent.
    struct Extent {
        float ViewLow, ViewHigh;
        float ContentLow, ContentHigh;  // from the content's position
        float Position;
        // Where the position is when the low ends meet, and when the high ones do: that is lower, or the same.
        float AtLowEnd, AtHighEnd;

        bool operator==(const Extent&) const = default;
        float ViewLength() const { return ViewHigh - ViewLow; }
        float PartInView() const;            // 0 to 1
        float Normalized() const;
        float Inside(float position) const;  // the nearest place that is not beyond an end
    };
    // None without content, and while its place makes no sense.
    std::optional<Extent> Measure(RectAxis axis) const;
    RectTransform& View() const;
    void MoveTo(RectAxis axis, Extent& extent, float position);

    void Advance(RectAxis axis, Extent& extent, float seconds);
    void Return(RectAxis axis, Extent& extent, float to, float seconds);

    // What a pointer is on that is there on the screen, in the same space.
    std::optional<Vector2> PlaceOf(const PointerEvent& event, Vector2 onScreen) const;
    const PointerEvent* Leader() const;  // of the drag under way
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
    float WayInside(RectAxis axis) const;  // 0: it is there, or there are no ends
    bool Scrolls(RectAxis axis) const { return axis == RectAxis::Horizontal ? m_Horizontal : m_Vertical; }

    Ref<RectTransform> m_Content, m_Viewport;
    bool m_Horizontal = true, m_Vertical = true;
    Ref<Scrollbar> m_HorizontalBar, m_VerticalBar;
    bool m_Inertia = true;
    ScrollMovement m_Movement = ScrollMovement::Elastic;
    float m_Elasticity = 0.1f;
    float m_DecelerationRate = 0.135f;
    float m_WheelStep = 40;
    float m_LastWheelStep = -1;  // when; below 0: never

    // How fast fingers pull the content, at any frame rate. What was done last counts most.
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
        std::optional<Extent> ShownByBar;  // what the value of the bar stands for

        PullSpeed Speed;
        std::optional<Extent> LastPull;
        float Pulled = 0;  // where it would be by then without resistance
    };
    std::array<Axis, 2> m_Axes;
    Axis& Of(RectAxis axis) { return m_Axes[static_cast<std::size_t>(axis)]; }

    // That drag it, the leading one last. Whoever began a drag may never tell its end.
    std::vector<std::weak_ptr<const PointerEvent>> m_Fingers;
    Vector2 m_LeaderPlace;
    int m_LastPressFrame = 0;
    bool m_WasJustLetGo = false;
};
