#pragma once

#include "client/anim/tweens/elements/TweenedGraphics.h"
#include "client/anim/tweens/uTween.h"

class CanvasGroup;

// Fades its object in or out: as one with all below it if the object has a canvas group, else each of its graphics.
//
// With a CanvasGroup, the first Begin also sets the object's own graphics to the opacity that it starts from, and they keep that. So to
// fade in a group, put it on an object without graphics of its own.
class uTweenAlpha : public uTween<float> {
public:
    bool includeChildren = false;  // without a CanvasGroup, also fades the graphics below; read once, by Begin or by the first step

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
