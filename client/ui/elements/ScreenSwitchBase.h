#pragma once

#include "engine/draw/Texture2D.h"
#include "engine/object/Ref.h"

#include <vector>

class Camera;
class SpriteRenderer;

// Keeps what some cameras see as still pictures in front of one of them, for changes of the whole screen.
class ScreenSwitchBase {
public:
    ScreenSwitchBase() { Setup(); }
    virtual ~ScreenSwitchBase() = default;

    // After a change of the screen's size. Then the watch camera has to be set again, too.
    void Setup();

    // In the order in which they draw, each over what the others have drawn, unless it clears that. Each counts once.
    void AddCamera(Camera* camera);
    // Pictures stand in front of this one.
    void SetWatchCamera(Camera* camera);

    // Puts a new picture there, in front of the older ones. The rectangle is the part that is taken of a picture of this size.
    virtual void CreateSprite(const Rect& rect, int width, int height);
    virtual Texture2D* CaptureScreenshot(const Rect& rect, int width, int height);

private:
    Ref<Camera> m_WatchCamera;
    int m_PixelWidth = 0, m_PixelHeight = 0;
    std::vector<Ref<SpriteRenderer>> m_SpriteList;
    std::vector<Ref<Camera>> m_CamToRenderList;
    float m_fSpriteScale = 0;
};
