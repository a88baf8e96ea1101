/*
 * Switches the depth texture of its object's camera on and off together with the component, and
 * does nothing on an object without a camera.
 */
#include "client/camera/CameraDepthMode.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

void Leave(DepthTextureMode mode, const SceneObject& object) {
    // Looked up at each call, so a camera added after OnEnabled is still found by OnStarted.
    if (auto* const camera = object.GetComponent<Camera>())
        camera->SetDepthTextures(static_cast<int>(mode));
}

}  // namespace

void CameraDepthMode::OnEnabled() { Leave(DepthTextureMode::Depth, GetSceneObject()); }
void CameraDepthMode::OnStarted() { OnEnabled(); }  // others may have set something else in between
void CameraDepthMode::OnDisabled() { Leave(DepthTextureMode::None, GetSceneObject()); }

const Class<CameraDepthMode> CameraDepthMode::s_Class("CameraDepthMode", [](Builder<CameraDepthMode>& c) { c.Base<Behaviour>(); });
