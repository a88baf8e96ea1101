#pragma once

#include "client/anim/tweens/uTween.h"

// Changes a number over time, which scripts read as its value.
class uTweenFloat : public uTween<float> {
public:
    static uTweenFloat* Begin(SceneObject& object, float from, float to, float duration, float delay) {
        return BeginBetween<uTweenFloat>(object, from, to, duration, delay);
    }

private:
    static const Class<uTweenFloat> s_Class;
};
