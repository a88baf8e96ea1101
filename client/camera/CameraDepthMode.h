#pragma once

#include "engine/object/Behaviour.h"

// While it is enabled, the camera on its object writes its depth into a texture for shaders, which water needs for soft shores.
// Enabling and disabling it both replace what others have set for the camera's depth textures.
class CameraDepthMode final : public Behaviour {
public:
    void OnEnabled() override;
    void OnStarted() override;
    void OnDisabled() override;

private:
    static const Class<CameraDepthMode> s_Class;
};
