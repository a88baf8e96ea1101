#pragma once

#include "engine/draw/DrawHooks.h"
#include "engine/object/Behaviour.h"

#include <cstdint>
#include <map>

class Camera;
class RenderTexture;

// Lets the material of its object show what each camera sees in it. This needs the shader "Surface/Mirror" or another
// one with the property "_ReflectionTex". The mirror faces -z, as the built-in quad does. Its object must not be
// rotated: the mirror image wouldn't follow.
//
// Things that the camera itself doesn't have in view are missing in the mirror, too.
class Mirror final : public Behaviour, public BeforeDrawHook {
public:
    void OnBeforeDraw(Camera& camera) override;
    void OnDisabled() override;

private:
    static const Class<Mirror> s_Class;

    Ref<Camera> PrepareMirrorTargets(const Camera& camera);
    static void CopyCameraSetup(const Camera& from, Camera& to);

    int textureSize = 256;         // width and height of the mirror image, in pixels
    float clipPlaneOffset = 0.07f;
    std::uint32_t reflectLayers = 0xFFFFFFFF;

    std::map<int, Ref<Camera>> m_HelpCameras;  // by the Id of the camera that each one helps
    Ref<RenderTexture> m_MirrorTexture;
    int m_MirrorTextureSize = 0;
};
