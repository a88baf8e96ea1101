#pragma once

#include "engine/controls/TrackControl.h"

class ScrollRect;

// Shows which part of longer content is in view, and scrolls it, as the HorizontalBar or VerticalBar of a ScrollRect. The
// value tells where that part is, the handle's size how large it is. A VerticalBar needs the Direction BottomToTop.
class Scrollbar : public TrackControl {
public:
    float Size() const { return m_Size; }  // the handle's length as a part of the track, 0 to 1
    void SetSize(float size);

protected:
    float HandlePart() const override { return m_Size; }
    void OnNewValue() override;

private:
    friend class ScrollRect;
    static const Class<Scrollbar> s_Class;

    // Sets the value to the position of the scroll view, without moving the view in turn.
    void Follow(float value);

    float m_Size = 0.2f;
    Ref<ScrollRect> m_View;  // the view that the bar scrolls; null while that is disabled
};
