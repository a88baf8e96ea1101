#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

// On an object that the BattleCamera looks at: a view of its own, in place of the usual one.
class CamCfg final : public Behaviour {
public:
    Vector3 offset_config;  // from the camera to this object, like vectorOffset in offset_cfg, which also explains the others
    float vectorSmooth = 0.6f;
    float rotationSmooth = 8;

    void OnLateFrame() override;

private:
    static const Class<CamCfg> s_Class;
};
