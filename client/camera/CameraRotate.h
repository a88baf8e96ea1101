#pragma once

#include "engine/object/Behaviour.h"

class Transform;

// Circles round a target, at its own height and distance, and always faces it. Not for the main camera, which the CameraModule
// places.
class CameraRotate final : public Behaviour {
public:
    void OnFrame() override;

private:
    static const Class<CameraRotate> s_Class;

    Ref<Transform> target;
    float speedMod = 0.1f;  // 1: 20 degrees a second
};
