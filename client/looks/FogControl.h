#pragma once

#include "engine/object/Behaviour.h"

class Camera;
class UnderWaterFog;

// Enables the UnderWaterFog on its object while the camera there is below the top of the fog, and fades the fog in and out.
class FogControl final : public Behaviour {
public:
    void OnEnabled() override { InitFog(); }
    void OnStarted() override { InitFog(); }
    void OnFrame() override;

private:
    static const Class<FogControl> s_Class;

    void InitFog();

    float FadeSpeed = 10;
    float FadeFactor = 1;  // the part of its missing strength that the fog gains in a frame
    Ref<Camera> ViewCamera;
    Ref<UnderWaterFog> FogEffect;
};
