#pragma once

#include "engine/draw/DrawHooks.h"
#include "engine/draw/Material.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <set>

class Camera;

// Lets the material of its object, a water surface in the layer Water, show what each camera sees mirrored in it. Objects of the same
// name share one picture, as for the tiles of a lake: it fits the one that was drawn last.
class MirrorReflection final : public Behaviour, public BeforeDrawHook {
public:
    // Makes the picture, with half the size of what this camera draws now. Does nothing if there is one.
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

    Ref<Camera> m_HelpCamera;  // one for all cameras, as large as half the first one's picture
    Use<Material> m_WaterMaterial;
    std::set<int> m_ServedCameras;  // the Ids of the cameras for which the picture was drawn in this frame
};
