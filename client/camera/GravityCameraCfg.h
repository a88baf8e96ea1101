#pragma once

#include "engine/object/Behaviour.h"

// A camera with this component, enabled or not, swings a little when the player tilts the phone.
class GravityCameraCfg : public Behaviour {
public:
    float XSpeed = 5;             // degrees up or down for a change of 1 g along the screen's height
    float YSpeed = 7.5f;          // degrees to the side for a change of 1 g along its width
    float SmoothRotateSpeed = 5;  // how soon the camera follows, and comes back; a share per second

private:
    static const Class<GravityCameraCfg> s_Class;
};
