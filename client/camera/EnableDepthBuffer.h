#pragma once

#include "engine/object/Behaviour.h"

// From its start, the camera beside it leaves its depth for shaders to read, with all that it leaves already.
class EnableDepthBuffer final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<EnableDepthBuffer> s_Class;

    void ApplyDepthTexture();

    bool enable = true;
};
