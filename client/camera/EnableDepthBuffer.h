#pragma once

#include "engine/object/Behaviour.h"

// Makes the camera on its object write its depth into a texture for shaders, in addition to what it writes already.
class EnableDepthBuffer final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<EnableDepthBuffer> s_Class;

    void ApplyDepthTexture();

    bool enable = true;
};
