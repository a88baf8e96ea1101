/*
 * Asks for the depth texture only when the component starts: changing enable later has no effect,
 * and without a camera on the same object nothing happens.
 */
#include "client/camera/EnableDepthBuffer.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void EnableDepthBuffer::OnStarted() { ApplyDepthTexture(); }

void EnableDepthBuffer::ApplyDepthTexture() {
    if (auto* const camera = GetSceneObject().GetComponent<Camera>(); camera && enable)
        camera->AddDepthTexture(DepthTextureMode::Depth);
}

const Class<EnableDepthBuffer> EnableDepthBuffer::s_Class("EnableDepthBuffer", [](Builder<EnableDepthBuffer>& c) {
    c.Base<Behaviour>();
    c.Saved("enable", &EnableDepthBuffer::enable);
});
