#pragma once

#include "client/anim/tweens/uTween.h"

class LayoutElement;

// Changes one of the sizes of the LayoutElement on its object. Without a LayoutElement, it changes nothing. The value is the one that was
// set last.
class uTweenLayoutElement : public uTween<float> {
public:
    enum class Element : int { MinWidth, MinHeight, PreferredWidth, PreferredHeight, FlexibleWidth, FlexibleHeight };

    Element tweenType = Element::PreferredHeight;  // the size that changes

    static uTweenLayoutElement* Begin(SceneObject& object, float from, float to, float duration, float delay) {
        return BeginBetween<uTweenLayoutElement>(object, from, to, duration, delay);
    }

    void SetValue(const float& size) override;

private:
    static const Class<uTweenLayoutElement> s_Class;
};
