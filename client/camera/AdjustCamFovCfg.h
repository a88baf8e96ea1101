#pragma once

#include "engine/object/Behaviour.h"

// A camera with this one shows as much from left to right on a narrower screen as on the one that it was made for, and more
// above and below.
class AdjustCamFovCfg : public Behaviour {
public:
    float DefaultWidth = 1334, DefaultHeight = 750;  // of the screen that the camera was made for; only their ratio counts
    bool IsAdjust = false;                           // true once the camera is fitted, also for a copy of it

private:
    static const Class<AdjustCamFovCfg> s_Class;
};
