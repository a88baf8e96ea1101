#pragma once

#include "engine/draw/DrawHooks.h"
#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <set>

class Camera;

// Lets the material of its object, a water surface in the layer Water, show what each camera sees mirrored in it. This
// needs the shader "Surface/Water" or another one with the property "_ReflectionTex". Objects of the same name share
// one picture, as for the tiles of a lake: they should lie at the same height, since the picture only fits one height.
class MirrorReflection final : public Behaviour, public BeforeDrawHook {
public:
    // Creates the texture for the reflection, half as wide and high as what this camera draws now, but draws nothing into it. Does nothing
    // if the texture exists.
    void Prepare(const Camera& camera);

    void OnEnabled() override { setMaterial(); }
    void OnStarted() override { setMaterial(); }
    void OnLateFrame() override { m_ServedCameras.clear(); }
    void OnBeforeDraw(Camera& camera) override;

private:
    static const Class<MirrorReflection> s_Class;

    void setMaterial();
    void RenderHelpCameras(const Camera& camera);
    Camera* CreateHelpCamera(const Camera& camera) const;
    void RenderReflection(const Camera& camera, Camera& help) const;

    std::uint32_t reflectionMask = 0xFFFFFFFF;
    Color clearColor{0.5f, 0.5f, 0.5f, 1};
    bool reflectSkybox = true;
    bool m_DisablePixelLights = false;
    bool UpdateSceneView = false;
    float clipPlaneOffset = 0.07f;
    std::string m_ReflectionTexName = "_ReflectionTex";

    Ref<Camera> m_HelpCamera;  // draws the reflection for all cameras, half as wide and high as the picture of the first one
    Use<Material> m_WaterMaterial;
    std::set<int> m_ServedCameras;  // the Ids of the cameras for which the picture was drawn in this frame
};
