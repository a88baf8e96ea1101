#pragma once

#include "engine/draw/Texture2D.h"
#include "engine/object/Ref.h"

#include <vector>

class Camera;
class SpriteRenderer;

// Takes still pictures of what some cameras see, and puts them in front of a camera, for transitions of the whole screen.
class ScreenSwitchBase {
public:
    ScreenSwitchBase() { Setup(); }
    virtual ~ScreenSwitchBase() = default;

    // Call after the size of the screen has changed, and then SetWatchCamera.
    void Setup();

    // Adds a camera, unless it was added already. Cameras draw in the order in which they were added, each over the
    // picture of the earlier ones unless it clears that picture.
    void AddCamera(Camera* camera);
    // Sets the camera in front of which the pictures are put.
    void SetWatchCamera(Camera* camera);

    // Puts a new picture in front of the watch camera, over the earlier ones, which stay. The added cameras draw a
    // picture of `width` x `height` pixels, of which the part in `rect` is taken.
    virtual void CreateSprite(const Rect& rect, int width, int height);
    virtual Texture2D* CaptureScreenshot(const Rect& rect, int width, int height);

private:
    Ref<Camera> m_WatchCamera;
    int m_PixelWidth = 0, m_PixelHeight = 0;
    std::vector<Ref<SpriteRenderer>> m_SpriteList;
    std::vector<Ref<Camera>> m_CamToRenderList;
    float m_fSpriteScale = 0;
};
