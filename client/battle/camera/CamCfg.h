#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

// On what the battle's camera looks at: a view of its own, in place of the usual one.
class CamCfg final : public Behaviour {
public:
    Vector3 offset_config;  // as in offset_cfg, as are the others
    float vectorSmooth = 0.6f;
    float rotationSmooth = 8;

    void OnLateFrame() override;

private:
    static const Class<CamCfg> s_Class;
};
