#include "client/ui/elements/ScreenSwitchBase.h"

#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

void ScreenSwitchBase::Setup() {
    m_PixelWidth = Screen::Width();
    m_PixelHeight = Screen::Height();
}

void ScreenSwitchBase::AddCamera(Camera* camera) {
    if (std::ranges::find(m_CamToRenderList, Ref(camera)) == m_CamToRenderList.end())
        m_CamToRenderList.emplace_back(camera);
}

void ScreenSwitchBase::SetWatchCamera(Camera* camera) {
    m_WatchCamera = camera;
    const float distance = m_WatchCamera->Near() + 1;
    const float right = m_WatchCamera->ViewportToWorldPoint({1, 0, distance}).x;
    const float left = m_WatchCamera->ViewportToWorldPoint({0, 0, distance}).x;
    // The width of a screen pixel, times 100 since sprites have 100 pixels per unit, and times 100 once more since the
    // camera of the user interface is a child of the canvas, which has a scale of 1/100. On screens narrower than 16:9, the
    // canvas's scale is smaller, so the pictures don't fill the screen.
    m_fSpriteScale = (right - left) / static_cast<float>(m_PixelWidth) * 100 * 100;
}

void ScreenSwitchBase::CreateSprite(const Rect& rect, int width, int height) {
    SceneObject& watcher = m_WatchCamera->GetSceneObject();
    const Keep<Texture2D> image = CaptureScreenshot(rect, width, height);
    const Keep<Sprite> sprite =
        new Sprite(image.Get(), {0, 0, static_cast<float>(width), static_cast<float>(height)});  // both are destroyed with `picture`
    SceneObject* const picture = SceneObject::Create("Sprite_");
    picture->SetParent(&watcher);
    picture->GetTransform().SetLocalPosition({0, 0, 100});
    picture->GetTransform().SetLocalScale({m_fSpriteScale, m_fSpriteScale, 1});
    picture->SetLayer(Layers::Number("UI"));
    auto* const renderer = picture->AddComponent<SpriteRenderer>();
    renderer->SetSortingOrder(100);
    renderer->SetSprite(sprite.Get());
    m_SpriteList.emplace_back(renderer);
}

Texture2D* ScreenSwitchBase::CaptureScreenshot(const Rect& rect, int width, int height) {
    const Use<RenderTexture> target = new RenderTexture(width, height, 0);
    auto* const image = new Texture2D(width, height);
    for (const Ref<Camera>& camera : m_CamToRenderList)
        if (camera) {
            camera->SetTarget(target.Get());
            camera->Render();
        }
    RenderTexture::SetActive(target.Get());
    image->ReadPixels(rect, 0, 0);
    image->Apply();
    for (const Ref<Camera>& camera : m_CamToRenderList)
        if (camera)
            camera->SetTarget(nullptr);
    RenderTexture::SetActive(nullptr);
    DestroyNow(target.Get());
    return image;
}
