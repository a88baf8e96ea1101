#pragma once

#include "engine/draw/RenderTexture.h"
#include "engine/object/Behaviour.h"

class Camera;
template <class T> class Class;

// Shows what a camera sees in the raw image of its object.
class CameraPreview final : public Behaviour {
public:
    Ref<Camera> ObjectCamera;

    // One that was shown before goes on drawing into the same picture.
    void SetCamera(Camera* camera);

    void OnCreated() override;
    void OnStarted() override;

private:
    static const Class<CameraPreview> s_Class;

    Use<RenderTexture> PreviewTexture;
};
