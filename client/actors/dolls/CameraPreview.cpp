#include "client/actors/dolls/CameraPreview.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RawImage.h"

// Gives the camera a texture as its target: without one, it would draw over the whole screen.
void CameraPreview::SetCamera(Camera* camera) {
    if (!camera)
        return;
    if (!PreviewTexture) {
        PreviewTexture = Keep<RenderTexture>(new RenderTexture(1920, 1080, 0)).Get();  // destroyed when nothing uses it any more
        PreviewTexture->SetFilter(TextureFilter::Point);
    }
    ObjectCamera = camera;
    ObjectCamera->SetTarget(PreviewTexture.Get());
    GetSceneObject().Need<RawImage>().SetTexture(PreviewTexture.Get());
}

void CameraPreview::OnCreated() { SetCamera(ObjectCamera.Get()); }
void CameraPreview::OnStarted() { SetCamera(ObjectCamera.Get()); }  // scripts may have set the variable

const Class<CameraPreview> CameraPreview::s_Class("CameraPreview", [](Builder<CameraPreview>& c) {
    c.Base<Behaviour>();
    c.Field("ObjectCamera", &CameraPreview::ObjectCamera);
    c.Function("SetCamera", &CameraPreview::SetCamera);
});
