#pragma once

#include "client/anim/tweens/uTween.h"

class Slider;

// Moves the Slider on its object from 0 to 1, or back with transpose. Without transpose, from and to change nothing.
class uTweenSliderExt : public uTween<float> {
public:
    bool transpose = false;  // the slider begins at from + to and goes down by 1: with 0 and 1, it goes from 1 to 0

    static uTweenSliderExt* Begin(Slider& slider, float from, float to, float duration, float delay);

    Slider* CacheSlider() const;       // the Slider on the tween's object
    void SetSliderValue(float value);  // moves the slider to this place; with transpose, to from + to minus this number

protected:
    void OnTweenUpdate(float factor, bool isFinished) override { SetSliderValue(factor); }

private:
    static const Class<uTweenSliderExt> s_Class;
};
