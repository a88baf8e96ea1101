#pragma once

#include "engine/controls/TrackControl.h"

class ScrollRect;

// Shows which part of something longer is in view, and moves it. The value is the place, the size of the handle the part.
class Scrollbar : public TrackControl {
public:
    float Size() const { return m_Size; }  // 0 to 1
    void SetSize(float size);

protected:
    float HandlePart() const override { return m_Size; }
    void OnNewValue() override;

private:
    friend class ScrollRect;
    static const Class<Scrollbar> s_Class;

    // As the scroll view has it: that isn't moved by its own bar.
    void Follow(float value);

    float m_Size = 0.2f;
    Ref<ScrollRect> m_View;  // that it moves, while that one is enabled
};
