#pragma once

class Camera;
class Component;
class RenderTexture;
class Texture;

// Second base class for components that prepare something before their object is drawn. OnBeforeDraw is also called while
// the component is disabled.
class BeforeDrawHook {
public:
    // Called once in each render of each camera that has a renderer on the component's object in view, before the camera
    // draws anything. May let another camera render, which then calls the hooks of the objects in its view.
    virtual void OnBeforeDraw(Camera& camera) = 0;

protected:
    BeforeDrawHook();
    virtual ~BeforeDrawHook();
};

// Second base class for components on a camera's object: a pass over the finished picture of that camera. OnImage must
// fill the target, where null means the screen; see ImagePass.h. Not called while the component is disabled.
class ImageHook {
public:
    virtual void OnImage(RenderTexture& source, RenderTexture* target) = 0;

protected:
    virtual ~ImageHook() = default;
};
