#pragma once

#include "engine/object/Behaviour.h"

// Makes the camera on its object write its depth into a texture, which the shader Surface/Water needs for soft edges, in addition to what
// the camera writes already.
class EnableDepthBuffer final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<EnableDepthBuffer> s_Class;

    void ApplyDepthTexture();

    bool enable = true;
};
