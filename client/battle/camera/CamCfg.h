#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

// Gives an object that the BattleCamera looks at a view of its own, in place of the usual one.
class CamCfg final : public Behaviour {
public:
    Vector3 offset_config;      // from the camera to this object, turned by this object's LocalRotation, but not by its ancestors
    float vectorSmooth = 0.6f;  // seconds until the camera has gone about 60 % of its way
    float rotationSmooth = 8;   // seconds until the camera has made about 60 % of its turn

    void OnLateFrame() override;

private:
    static const Class<CamCfg> s_Class;
};
