#pragma once

#include "engine/object/Behaviour.h"

// Holds the object that highlights this one. Scripts find it here, and can set another one.
class HighLightHelper final : public Behaviour {
    static const Class<HighLightHelper> s_Class;

    Ref<SceneObject> highlight_obj;
};
