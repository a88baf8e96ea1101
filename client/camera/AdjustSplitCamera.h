#pragma once

#include "engine/object/Behaviour.h"

// Fits the camera on its object to the screen, once. On a narrower screen than the one that the camera was made for, it shows as much
// from left to right, and more above and below. On a wider one, the camera's viewport gets narrower and moves towards the middle of the
// screen, so that viewports side by side still adjoin.
class AdjustSplitCamera final : public Behaviour {
public:
    void OnCreated() override;

private:
    static const Class<AdjustSplitCamera> s_Class;

    float DefaultWidth = 1334, DefaultHeight = 750;  // of the screen that the camera was made for; only their ratio counts
    bool m_IsAdjusted = false;                       // also true for a copy of a camera that was fitted
};
