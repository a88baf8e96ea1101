#pragma once

#include "engine/object/Behaviour.h"

// While this component is enabled, the camera on its object writes its depth into a texture, which the shader Surface/Water needs
// for soft edges. Enabling and disabling the component both replace what others have set for the camera's depth textures.
class CameraDepthMode final : public Behaviour {
public:
    void OnEnabled() override;
    void OnStarted() override;
    void OnDisabled() override;

private:
    static const Class<CameraDepthMode> s_Class;
};
