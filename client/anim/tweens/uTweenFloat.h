#pragma once

#include "client/anim/tweens/uTween.h"

// A number on its way, for whoever reads the value.
class uTweenFloat : public uTween<float> {
public:
    static uTweenFloat* Begin(SceneObject& object, float from, float to, float duration, float delay) {
        return BeginBetween<uTweenFloat>(object, from, to, duration, delay);
    }

private:
    static const Class<uTweenFloat> s_Class;
};
