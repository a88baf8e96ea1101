/*
 * Registers the tween for content, without a "value" property or Begin.
 */
#include "client/ui/effects/uTweenGameObject.h"

#include "engine/object/Class.h"

const Class<uTweenGameObject> uTweenGameObject::s_Class("Motiva.uTweenGameObject", [](Builder<uTweenGameObject>& c) {
    c.Base<uTween<Ref<SceneObject>>>();
});
