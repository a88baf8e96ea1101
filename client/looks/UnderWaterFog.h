#pragma once

#include "engine/draw/DrawHooks.h"
#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

class Camera;

// Adds fog below a certain height to what the camera on its object draws. The camera has to be a perspective one. See FogControl.
class UnderWaterFog final : public Behaviour, public ImageHook {
public:
    Color fogColor{1, 1, 1, 1};  // its opacity is how strong the fog is
    float height = 1;            // of the fog's top, in the world

    // Returns whether there can be fog: this needs a camera on the object, the shader, and support by the device. If so, the camera
    // draws a depth texture from then on.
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
