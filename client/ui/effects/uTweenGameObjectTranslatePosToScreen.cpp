/*
 * Registers the tween for scripts, which can start it with Begin and read or set its position as
 * "value".
 */
#include "client/ui/effects/uTweenGameObjectTranslatePosToScreen.h"

#include "engine/object/Class.h"

const Class<uTweenGameObjectTranslatePosToScreen> uTweenGameObjectTranslatePosToScreen::s_Class(
    "Motiva.uTweenGameObjectTranslatePosToScreen", [](Builder<uTweenGameObjectTranslatePosToScreen>& c) {
        c.Base<uTween<Ref<SceneObject>>>();
        // The element's position in the world.
        c.Property("value", &uTweenGameObjectTranslatePosToScreen::Position, &uTweenGameObjectTranslatePosToScreen::SetPosition);
        // Scripts may leave out the last two arguments, which are then 1 and 0.
        c.Function("Begin", &uTweenGameObjectTranslatePosToScreen::Begin, Defaults(1, 0));
        c.OneErrorText("Begin");
    });
