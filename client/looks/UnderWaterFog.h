#pragma once

#include "engine/draw/DrawHooks.h"
#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

class Camera;

// Fog in what the camera beside it draws, a perspective one, but only below a certain height. See FogControl.
class UnderWaterFog final : public Behaviour, public ImageHook {
public:
    Color fogColor{1, 1, 1, 1};  // its opacity is how strong the fog is
    float height = 1;            // of the top, in the world

    // Whether there can be fog on this device. The camera leaves its depth from then on.
    bool CheckResources();

    void OnEnabled() override { CheckResources(); }
    void OnImage(RenderTexture& source, RenderTexture* target) override;

private:
    static const Class<UnderWaterFog> s_Class;

    void SetParameters(const Camera& camera);
    void BlitFrustumQuad(RenderTexture& source, RenderTexture* target, Material& material, int pass);

    float heightDensity = 2;
    float startDistance = 0;
    std::string fogShader = "Hidden/UnderWaterFog";
    Use<Material> fogMaterial;
};
