#pragma once

class Camera;
class Component;
class RenderTexture;
class Texture;

// For components, as a second base. They are called even while they are disabled, as long as their object is drawn.
class BeforeDrawHook {
public:
    // The object is in view of this camera, which has not drawn anything yet. Once for each render of each camera.
    // Another camera may render from in here, which calls the hooks of what that one sees.
    virtual void OnBeforeDraw(Camera& camera) = 0;

protected:
    BeforeDrawHook();
    virtual ~BeforeDrawHook();
};

// For components on a camera's object, as a second base: a pass over the finished picture of that camera. Must fill the
// target, which is null for the screen; see ImagePass.h. Skipped while the component is disabled.
class ImageHook {
public:
    virtual void OnImage(RenderTexture& source, RenderTexture* target) = 0;

protected:
    virtual ~ImageHook() = default;
};
