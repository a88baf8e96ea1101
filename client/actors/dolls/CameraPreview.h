#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/object/Behaviour.h"

class Camera;
template <class T> class Class;

// Shows the picture of a camera in the RawImage on the same object.
class CameraPreview final : public Behaviour {
public:
    Ref<Camera> ObjectCamera;  // read when the component starts; later, call SetCamera

    // A camera that was set before goes on drawing into the same picture.
    void SetCamera(Camera* camera);

    void OnCreated() override;
    void OnStarted() override;

private:
    static const Class<CameraPreview> s_Class;

    Use<RenderTexture> PreviewTexture;
};
