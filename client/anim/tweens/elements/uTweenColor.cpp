/*
 * Gives one colour to the graphics that the tween covers, and keeps it as the tween's value,
 * whatever the graphics show later.
 */
#include "client/anim/tweens/elements/uTweenColor.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Graphic.h"

void uTweenColor::SetValue(const Color& color) {
    // Stored for good: later calls use the same object.
    if (!target)
        target = &GetSceneObject();
    m_Graphics.ForEach(*target, includeChildren, [&](Graphic& graphic) { graphic.SetColor(color); });
    m_CurrentColor = color;
}

const Class<uTweenColor> uTweenColor::s_Class("Motiva.uTweenColor", [](Builder<uTweenColor>& c) {
    c.Base<uTween<Color>>();
    c.Saved("target", &uTweenColor::target);
    c.Saved("includeChildren", &uTweenColor::includeChildren);
});
