#pragma once

#include "engine/controls/TrackControl.h"

// A value from 0 to 1 that the player sets with a handle.
class Slider : public TrackControl {
public:
    // Covers its parent up to the value, if its SizeDelta along the track is 0. An image of the filled type is filled instead.
    RectTransform* Fill() const { return m_Fill.Get(); }
    void SetFill(RectTransform* fill);

protected:
    void ShowValue() override;

private:
    static const Class<Slider> s_Class;

    Ref<RectTransform> m_Fill;
};
