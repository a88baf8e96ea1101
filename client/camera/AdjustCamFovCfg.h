#pragma once

#include "engine/object/Behaviour.h"

// Fits the main camera on its object to the screen. On a screen that is narrower than the one that the camera was made for, the camera
// shows just as much from left to right, and more above and below.
class AdjustCamFovCfg : public Behaviour {
public:
    float DefaultWidth = 1334, DefaultHeight = 750;  // of the screen that the camera was made for; only their ratio counts
    bool IsAdjust = false;                           // the camera has been fitted; copies keep this, and aren't fitted again

private:
    static const Class<AdjustCamFovCfg> s_Class;
};
