#include "client/anim/tweens/uTweenFloat.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

const Class<uTweenFloat> uTweenFloat::s_Class("Motiva.uTweenFloat", [](Builder<uTweenFloat>& c) {
    c.Base<uTween<float>>();
    c.Function("Begin", &uTweenFloat::Begin);
});
