// Objects of screens, and pictures of them.
#include "client/ui/UITools.h"

#include "client/scripting/Util.h"
#include "client/ui/panels/UIManager.h"
#include "engine/base/Files.h"
#include "engine/device/Folders.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture2D.h"
#include "engine/events/EventSystem.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"

namespace {

Texture2D* NewPicture(const Rect& rect) {
    return new Texture2D(Math::TruncateToInt(rect.width), Math::TruncateToInt(rect.height), TextureFormat::Rgb24);
}

Texture2D* Save(Texture2D* picture) {
    picture->Apply();
    Files::Write(Files::Join(Folders::Persistent(), "ScreenShot.png"), picture->EncodeToPng());
    return picture;
}

}  // namespace

SceneObject* UITools::GetObjByFindChild(Transform* parent, std::string_view path) {
    return parent ? parent->GetSceneObject().FindChild(path) : SceneObject::Find(path);
}

SceneObject* UITools::GetObjByFindChild(Transform* parent, std::string_view path, bool active) {
    SceneObject* const found = GetObjByFindChild(parent, path);
    if (found)
        found->SetActive(active);
    return found;
}

Component* UITools::GetComponentByFindChild(Transform* parent, std::string_view path, std::string_view typeName) {
    const SceneObject* const found = GetObjByFindChild(parent, path);
    const ClassInfo* const type = ClassInfo::Find(typeName);
    return found && type ? found->GetComponent(*type) : nullptr;
}

Component* UITools::GetComponentInChildren(SceneObject* object, const ClassInfo& type) {
    return object ? object->GetComponentInChildren(type) : nullptr;
}

void UITools::SetImagesColorInChildren(SceneObject* object, float red, float green, float blue, float alpha) {
    if (!object)
        return;
    for (Component* const image : object->GetComponentsInChildren(Class<Image>::Info()))
        static_cast<Image*>(image)->SetColor({red, green, blue, alpha});
}

void UITools::SetRectSize(SceneObject* object, float width, float height) {
    if (!object)
        return;
    const Ref<RectTransform> rect = RectTransform::Of(&object->GetTransform());
    rect->SetSize(RectAxis::Horizontal, width);
    rect->SetSize(RectAxis::Vertical, height);
}

void UITools::HideAllUI(bool hide) {
    Camera* const camera = Util::GetUICamera();
    if (!camera)
        return;
    s_IsSeenAfter = !hide;
    camera->SetEnabled(!hide || s_Questions > 0);
    SetEnableUIEvent(!hide);
}

bool UITools::IsAllUIHidden() {
    const Camera* const camera = UIManager::UICanvasObj() ? Util::GetUICamera() : nullptr;
    return camera && !camera->IsEnabled();
}

void UITools::SetEnableUIEvent(bool enabled) {
    s_IsHeardAfter = enabled;
    Ref(UIManager::UIEventSystem())->SetEnabled(enabled || s_Questions > 0);
}

void UITools::ShowAllUI() {
    if (UIManager::UIEventSystem())
        SetEnableUIEvent(true);
    s_IsSeenAfter = true;
    if (Camera* const camera = UIManager::UICanvasObj() ? Util::GetUICamera() : nullptr)
        camera->SetEnabled(true);
}

// BeginQuestion and EndQuestion change the count first, so that it stays right when something after that throws.
void UITools::BeginQuestion() {
    if (s_Questions++ > 0)
        return;
    Camera* const camera = Util::GetUICamera();
    EventSystem* const events = UIManager::UIEventSystem();
    if (camera) {
        s_IsSeenAfter = camera->IsEnabled();
        camera->SetEnabled(true);
    }
    if (events) {
        s_IsHeardAfter = events->IsEnabled();
        events->SetEnabled(true);
    }
}

void UITools::EndQuestion() {
    if (--s_Questions > 0)
        return;
    Camera* const camera = Util::GetUICamera();
    EventSystem* const events = UIManager::UIEventSystem();
    if (camera)
        camera->SetEnabled(s_IsSeenAfter);
    if (events)
        events->SetEnabled(s_IsHeardAfter);
}

Texture2D* UITools::CaptureScreen(const Rect& rect) {
    Texture2D* const picture = NewPicture(rect);
    picture->ReadPixels(rect, 0, 0);
    return Save(picture);
}

Texture2D* UITools::CaptureScreen(Camera& camera, const Rect& rect) {
    Texture2D* const picture = NewPicture(rect);
    const Use<RenderTexture> target = new RenderTexture(picture->Width(), picture->Height(), 0);
    camera.SetTarget(target.Get());
    camera.Render();
    camera.SetTarget(nullptr);
    RenderTexture::SetActive(target.Get());
    picture->ReadPixels(rect, 0, 0);
    RenderTexture::SetActive(nullptr);
    DestroyNow(target.Get());
    return Save(picture);
}
