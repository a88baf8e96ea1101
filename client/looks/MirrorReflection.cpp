/*
 * Draws the mirrored scene into a texture for a water surface, and gives that texture to the
 * surface's material before a camera draws. OnBeforeDraw leads through RenderHelpCameras, which
 * sees to it that the help camera exists and then has it draw. The set of served cameras spares a
 * second drawing for the same camera until OnLateFrame clears it.
 */
#include "client/looks/MirrorReflection.h"

#include "client/looks/Reflection.h"
#include "engine/base/Restore.h"
#include "engine/draw/Camera.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SkyBox.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

// Runs when the component is enabled and when it starts. A material that the renderer gets later
// is not noticed until the next such call.
void MirrorReflection::setMaterial() {
    const auto* const renderer = GetSceneObject().GetComponent<Renderer>();
    m_WaterMaterial = renderer ? renderer->SharedMaterial() : nullptr;
}

void MirrorReflection::OnBeforeDraw(Camera& camera) {
    if (Reflection::IsRendering())
        return;
    RenderHelpCameras(camera);
    // This also happens when no new picture was drawn, so that the material has the texture in any
    // case.
    if (m_HelpCamera && m_WaterMaterial)
        m_WaterMaterial->SetTexture(m_ReflectionTexName, m_HelpCamera->Target());
}

void MirrorReflection::Prepare(const Camera& camera) {
    if (!m_HelpCamera)
        m_HelpCamera = CreateHelpCamera(camera);
}

void MirrorReflection::RenderHelpCameras(const Camera& camera) {
    if (m_ServedCameras.contains(camera.Id()) && !UpdateSceneView)
        return;
    // This has to come first: it fills m_HelpCamera, which the next line dereferences.
    Prepare(camera);
    RenderReflection(camera, *m_HelpCamera);
    m_ServedCameras.insert(camera.Id());
}

Camera* MirrorReflection::CreateHelpCamera(const Camera& camera) const {
    const std::string name = Name() + "Reflection" + camera.Name();
    // An object "Lake" and a camera "Main" give "LakeReflectionMain". A second "Lake" finds the
    // object that the first one created and takes over its camera and texture.
    SceneObject* object = SceneObject::Find(name);
    if (!object) {
        object = SceneObject::Create(name);
        object->HideFlags = HelperFlags;
        object->KeepAcrossLoads();
    }
    auto* const help = object->GetOrAddComponent<Camera>();
    help->SetEnabled(false);
    if (!help->Target()) {
        // A camera that draws 1920 by 1080 pixels gets a texture of 960 by 540.
        auto* const picture = new RenderTexture(camera.PixelWidth() / 2, camera.PixelHeight() / 2, 24);
        picture->HideFlags = HelperFlags;
        help->SetTarget(picture);
    }
    return help;
}

void MirrorReflection::RenderReflection(const Camera& camera, Camera& help) const {
    // A shader without this property couldn't show the picture, so the cost of drawing it is
    // saved.
    if (m_WaterMaterial && !m_WaterMaterial->HasProperty(m_ReflectionTexName))
        return;
    // The surface lies in the layer Water itself. Taking out this bit keeps it from covering its
    // own reflection, even if the mask has all bits set.
    help.SetCullingMask(reflectionMask & ~Layers::BitOf(Layers::Water));
    help.SetBackground(clearColor);
    help.SetClearing(reflectSkybox ? ClearMode::Sky : ClearMode::Color);
    if (const auto* const sky = reflectSkybox ? camera.GetSceneObject().GetComponent<SkyBox>() : nullptr)
        help.GetSceneObject().GetOrAddComponent<SkyBox>()->SetMaterial(sky->GetMaterial());
    const Restore lights(RenderSettings::PixelLightCount, m_DisablePixelLights ? 0 : RenderSettings::PixelLightCount);
    Reflection::Render(camera, help, GetTransform().Position(), GetTransform().Up(), clipPlaneOffset);
}

const Class<MirrorReflection> MirrorReflection::s_Class("MirrorReflection", [](Builder<MirrorReflection>& c) {
    c.Base<Behaviour>();
    c.Saved("reflectionMask", &MirrorReflection::reflectionMask);  // what it shows, a bit for each layer; never the layer Water
    c.Saved("clearColor", &MirrorReflection::clearColor);  // the background where no sky is drawn
    c.Saved("reflectSkybox", &MirrorReflection::reflectSkybox);  // shows the sky of the camera that looks at it
    c.Saved("m_DisablePixelLights", &MirrorReflection::m_DisablePixelLights);  // has no effect
    c.Saved("UpdateSceneView", &MirrorReflection::UpdateSceneView);  // also updates the image when a camera draws again in a frame
    c.Saved("clipPlaneOffset", &MirrorReflection::clipPlaneOffset);  // how far above the object the mirror image begins
});
