#pragma once

#include "engine/object/Behaviour.h"

// Tells scripts which object highlights this one. Native code neither shows nor hides that object.
class HighLightHelper final : public Behaviour {
    static const Class<HighLightHelper> s_Class;

    Ref<SceneObject> highlight_obj;
};
