#pragma once

#include "client/anim/tweens/elements/TweenedGraphics.h"
#include "client/anim/tweens/uTween.h"

class CanvasGroup;

// Fades its object in or out: as one with all below it if the object has a canvas group, else each of its graphics.
//
// What Begin shows before the tween's first frame, it shows by the graphics even if there is a group, and they keep it: the
// object's own graphic stays at the opacity from which the first tween on it began.
class uTweenAlpha : public uTween<float> {
public:
    bool includeChildren = false;  // without a group: also the graphics below. Looked at once, at the first fading

    static uTweenAlpha* Begin(SceneObject& object, float from, float to, float duration = 1, float delay = 0) {
        return BeginBetween<uTweenAlpha>(object, from, to, duration, delay);
    }

    float Value() const override { return m_Alpha; }
    void SetValue(const float& alpha) override;

    void OnStarted() override;

private:
    static const Class<uTweenAlpha> s_Class;

    CanvasGroup* FindGroup();

    bool m_UsesGroup = false;
    float m_Alpha = 0;
    TweenedGraphics m_Graphics;
    Ref<CanvasGroup> m_Group;
};
