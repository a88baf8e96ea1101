#pragma once

#include "engine/object/Behaviour.h"

class Camera;
class UnderWaterFog;

// Switches the UnderWaterFog beside it on while the camera beside it is below the top of the fog, and fades it.
class FogControl final : public Behaviour {
public:
    void OnEnabled() override { InitFog(); }
    void OnStarted() override { InitFog(); }
    void OnFrame() override;

private:
    static const Class<FogControl> s_Class;

    void InitFog();

    float FadeSpeed = 10;
    float FadeFactor = 1;  // the part of the way that the fade goes in a frame
    Ref<Camera> ViewCamera;
    Ref<UnderWaterFog> FogEffect;
};
