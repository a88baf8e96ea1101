#include "client/anim/tweens/uTweenVector3.h"

#include "engine/object/Class.h"

const Class<uTweenVector3> uTweenVector3::s_Class("Motiva.uTweenVector3", [](Builder<uTweenVector3>& c) { c.Base<uTween<Vector3>>(); });
