#pragma once

#include "client/anim/tweens/uTween.h"

class Slider;

// Moves its slider from 0 to 1, or back.
class uTweenSliderExt : public uTween<float> {
public:
    bool transpose = false;  // mirrors the value between from and to: with 0 and 1, the slider goes from 1 to 0

    static uTweenSliderExt* Begin(Slider& slider, float from, float to, float duration, float delay);

    Slider* CacheSlider() const;
    void SetSliderValue(float value);

protected:
    void OnTweenUpdate(float factor, bool isFinished) override { SetSliderValue(factor); }

private:
    static const Class<uTweenSliderExt> s_Class;
};
