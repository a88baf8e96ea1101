#pragma once

#include "engine/object/Behaviour.h"

// While a camera with this component, enabled or not, is the main camera, it swings a little when the player tilts the phone.
class GravityCameraCfg : public Behaviour {
public:
    // How far the camera swings up or down: about 0.4 * XSpeed degrees for a sudden change of 1 g along the screen's height.
    float XSpeed = 5;
    // How far the camera swings to the side: about 0.4 * YSpeed degrees for a sudden change of 1 g along the screen's width.
    float YSpeed = 7.5f;
    float SmoothRotateSpeed = 5;  // how soon the camera follows, and comes back: the part of the remaining way per second

private:
    static const Class<GravityCameraCfg> s_Class;
};
