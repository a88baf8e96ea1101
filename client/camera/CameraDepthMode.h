#pragma once

#include "engine/object/Behaviour.h"

// While it is on, the camera beside it leaves its depth for shaders to read, which water needs for soft shores. It alone decides
// what the camera leaves.
class CameraDepthMode final : public Behaviour {
public:
    void OnEnabled() override;
    void OnStarted() override;
    void OnDisabled() override;

private:
    static const Class<CameraDepthMode> s_Class;
};
