#pragma once

#include "engine/object/Behaviour.h"

// Where scripts find the object that makes this one stand out, and put another one.
class HighLightHelper final : public Behaviour {
    static const Class<HighLightHelper> s_Class;

    Ref<SceneObject> highlight_obj;
};
