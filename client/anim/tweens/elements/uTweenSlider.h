#pragma once

#include "client/anim/tweens/uTween.h"

class Slider;

// Moves the Slider on its object from 0 to 1, whatever the values of from and to.
class uTweenSlider : public uTween<float> {
public:
    bool NeedCarry = false;  // shows 0 in place of 1, so that the slider is empty at the end

    static uTweenSlider* Begin(Slider& slider, float from, float to, float duration, float delay);

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenSlider> s_Class;
};
