#pragma once

#include "engine/controls/Selectable.h"
#include "engine/math/Vector.h"
#include "engine/script/Event.h"
#include "engine/ui/RectTransform.h"

#include <optional>

// The direction in which a track leads from 0 to 1.
enum class TrackDirection : int { LeftToRight = 0, RightToLeft = 1, BottomToTop = 2, TopToBottom = 3 };

// Base of slider and scroll bar: a value from 0 to 1, shown by a handle that can be moved along a track.
class TrackControl : public Selectable, public DragHandler {
public:
    float Value() const { return m_Value; }
    // Clamps the value to 0..1, and calls the listeners if it is another one than before.
    void SetValue(float value);
    Event<float> OnValueChanged;  // with the new value

    TrackDirection Direction() const { return m_Direction; }
    void SetDirection(TrackDirection direction);
    // Moves inside its parent, the track. Along the track, a Slider's handle is as long as its SizeDelta says; that of a Scrollbar
    // needs a SizeDelta of 0.
    RectTransform* Handle() const { return m_Handle.Get(); }
    void SetHandle(RectTransform* handle);

    void OnEnabled() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnMove(MoveEvent& event) override;

protected:
    // Returns the handle's length as a part of the track's length; 0: the handle has a size of its own.
    virtual float HandlePart() const { return 0; }
    // Called by SetValue when it has stored a new value, before it calls the listeners.
    virtual void OnNewValue() {}
    virtual void ShowValue();
    // Stretches a rectangle over a part of its parent, in the direction of the track.
    void Span(RectTransform& rect, float from, float to) const;
    // Stores and shows the value. Returns false when it is the same as before, or NaN.
    bool StoreValue(float value);

private:
    static const Class<TrackControl> s_Class;

    bool IsHorizontal() const { return m_Direction <= TrackDirection::RightToLeft; }
    bool IsReversed() const { return m_Direction == TrackDirection::RightToLeft || m_Direction == TrackDirection::TopToBottom; }
    const RectTransform* Track() const;
    // The pointer's distance from the beginning of the track, as a part of the track's length.
    std::optional<float> PlaceOnTrack(const PointerEvent& event) const;
    void Hold(const PointerEvent& event, float place);
    void MoveTo(const PointerEvent& event);

    float m_Value = 0;
    TrackDirection m_Direction = TrackDirection::LeftToRight;
    Ref<RectTransform> m_Handle;

    std::optional<int> m_PointerId;  // the pointer that holds the handle: the newest one
    float m_HeldAt = 0;              // the distance from the handle's beginning, as a part of the track's length
};
