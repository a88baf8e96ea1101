#pragma once

#include "engine/object/Behaviour.h"

// Tells scripts which object is to be switched on to show that this one can be touched.
class HighLightHelper final : public Behaviour {
    static const Class<HighLightHelper> s_Class;

    Ref<SceneObject> highlight_obj;
};
