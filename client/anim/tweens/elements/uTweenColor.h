#pragma once

#include "client/anim/tweens/elements/TweenedGraphics.h"
#include "client/anim/tweens/uTween.h"

// Colours the graphics of its object or of another one. Easings don't carry it beyond its two colours.
class uTweenColor : public uTween<Color> {
public:
    // Only read once, when the tween sets its first colour, as is includeChildren.
    Ref<SceneObject> target;       // nothing: its own object
    bool includeChildren = false;  // also colours the graphics below the target

    static uTweenColor* Begin(SceneObject& object, const Color& from, const Color& to, float duration, float delay) {
        return BeginBetween<uTweenColor>(object, from, to, duration, delay);
    }

    // The colour that it has set last; white before that.
    Color Value() const override { return m_CurrentColor; }
    void SetValue(const Color& color) override;

protected:
    void OnTweenUpdate(float factor, bool isFinished) override { SetValue(Lerp(from, to, factor)); }

private:
    static const Class<uTweenColor> s_Class;

    TweenedGraphics m_Graphics;
    Color m_CurrentColor = Color::White;
};
