/*
 * Draws the scene as seen in a flat mirror just before a camera draws, and hands the picture to
 * the mirror's material. OnBeforeDraw fetches the texture and a help camera, copies the watching
 * camera's setup to it and lets Reflection::Render draw. Help cameras are kept by camera Id, but
 * the texture is shared, so it fits only the camera that was served last. OnDisabled destroys
 * both, and a later draw creates them again.
 */
#include "client/looks/Mirror.h"

#include "client/looks/Reflection.h"
#include "engine/base/Format.h"
#include "engine/draw/Camera.h"
#include "engine/draw/LensFlareLayer.h"
#include "engine/draw/RenderSettings.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SkyBox.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

namespace {

constexpr int LeastDetail = 200;  // with a lower RenderSettings::ShaderDetailLimit, there are no mirrors

}  // namespace

void Mirror::OnBeforeDraw(Camera& camera) {
    const auto* const renderer = GetSceneObject().GetComponent<Renderer>();
    if (RenderSettings::ShaderDetailLimit < LeastDetail || !IsEnabled() || !renderer || !renderer->SharedMaterial() ||
        !renderer->IsEnabled() || Reflection::IsRendering())
        return;
    const Ref<Camera> help = PrepareMirrorTargets(camera);
    CopyCameraSetup(camera, *help);
    help->SetCulling(camera.Projection() * camera.View());
    help->SetCullingMask(reflectLayers);
    help->SetTarget(m_MirrorTexture.Get());
    // The object's up vector is turned into the normal of the mirror: without rotation, up is (0,
    // 1, 0), which gives (0, 0, -1), the side that the mirror faces.
    const Vector3 up = GetTransform().Up(), eye = camera.GetTransform().Position();
    Reflection::Render(camera, *help, GetTransform().Position(), {up.x, -up.z, -up.y}, clipPlaneOffset);
    if (!help)
        return;  // a hook of something in view has disabled the mirror, which destroys the help camera
    help->GetTransform().SetPosition(eye);
    // The material is fetched again because hooks that ran during the drawing may have removed it
    // since the check above.
    if (Material* const material = renderer->SharedMaterial())
        material->SetTexture("_ReflectionTex", m_MirrorTexture.Get());
}

Ref<Camera> Mirror::PrepareMirrorTargets(const Camera& camera) {
    // A changed textureSize takes effect at the next draw, since the size that the present texture
    // was made with is remembered beside it.
    if (!m_MirrorTexture || m_MirrorTextureSize != textureSize) {
        DestroyNow(m_MirrorTexture.Get());
        m_MirrorTexture = new RenderTexture(textureSize, textureSize, 16);
        m_MirrorTexture->SetName(Format("__MirrorReflection{0}", Id()));
        m_MirrorTexture->HideFlags = HelperFlags;
        m_MirrorTextureSize = textureSize;
    }
    Ref<Camera>& help = m_HelpCameras[camera.Id()];
    if (!help) {
        SceneObject* const object = SceneObject::Create(Format("Mirror Refl Camera id{0} for {1}", Id(), camera.Id()));
        object->HideFlags = HelperFlags;
        // The object outlives its scene from here on, so it stays until OnDisabled destroys it.
        object->KeepAcrossLoads();
        help = object->AddComponent<Camera>();
        help->SetEnabled(false);
        object->AddComponent<SkyBox>();
        object->AddComponent<LensFlareLayer>();
    }
    return help;
}

void Mirror::CopyCameraSetup(const Camera& from, Camera& to) {
    to.SetClearing(from.Clearing());
    to.SetBackground(from.Background());
    if (from.Clearing() == ClearMode::Sky) {
        const auto* const sky = from.GetSceneObject().GetComponent<SkyBox>();
        auto* const mirrored = to.GetSceneObject().GetOrAddComponent<SkyBox>();
        const bool hasSky = sky && sky->GetMaterial();
        // If the watching camera has no sky material of its own, the copy is switched off, or a
        // sky taken over in an earlier draw would still show.
        mirrored->SetEnabled(hasSky);
        if (hasSky)
            mirrored->SetMaterial(sky->GetMaterial());
    }
    to.SetFar(from.Far());
    to.SetNear(from.Near());
    to.SetOrthographic(from.IsOrthographic());
    to.SetFieldOfView(from.FieldOfView());
    to.SetAspect(from.Aspect());
    to.SetOrthographicSize(from.OrthographicSize());
}

void Mirror::OnDisabled() {
    DestroyNow(m_MirrorTexture.Get());
    // The member is emptied before the first object is destroyed, so the loop runs over a map that
    // nothing else can change.
    for (const auto& [camera, help] : std::exchange(m_HelpCameras, {}))
        if (help)
            DestroyNow(&help->GetSceneObject());
}

const Class<Mirror> Mirror::s_Class("Mirror", [](Builder<Mirror>& c) {
    c.Base<Behaviour>();
    c.Saved("textureSize", &Mirror::textureSize);
    c.Saved("clipPlaneOffset", &Mirror::clipPlaneOffset);  // how far in front of the object the mirror image begins
    c.Saved("reflectLayers", &Mirror::reflectLayers);  // what it shows, a bit for each layer
});
