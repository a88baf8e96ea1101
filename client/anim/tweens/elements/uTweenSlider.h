#pragma once

#include "client/anim/tweens/uTween.h"

class Slider;

// Moves its slider from 0 to 1, whatever the values of from and to.
class uTweenSlider : public uTween<float> {
public:
    bool NeedCarry = false;  // 1 shows as 0

    static uTweenSlider* Begin(Slider& slider, float from, float to, float duration, float delay);

protected:
    void OnTweenUpdate(float factor, bool isFinished) override;

private:
    static const Class<uTweenSlider> s_Class;
};
