#include "client/ui/UITools.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/assets/packs/UIABConfigClass.h"
#include "client/framework/DebugLog.h"
#include "client/ui/panels/UIButtonHelper.h"
#include "engine/base/Files.h"
#include "engine/controls/Button.h"
#include "engine/device/Folders.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Texture2D.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Image.h"

namespace {

void ReportError(std::string_view text) {
    Log::Error(std::string(text));
    DebugLog::LogScriptStack(Log::Level::Error);
}

Image* ImageOf(const Ref<SceneObject>& object, std::optional<std::string_view> childPath) {
    return (childPath.value_or("").empty() ? *object : object->NeedChild(*childPath)).GetComponent<Image>();
}

}  // namespace

// --- Pictures of the tables ---

void UITools::LoadSpriteAsync(int type, int id, const Callback<void(Sprite*)>& callback, bool unloadAssets) {
    Ref(AssetBundleModule::GetInst())->LoadSprite(static_cast<UIConfigTypeEnum>(type), id, callback, unloadAssets);
}

template <class K> bool UITools::Arrives(std::map<K, ImageData>& pending, const K& target, const ImageData& picture) {
    const auto awaited = pending.find(target);
    if (awaited == pending.end() || awaited->second != picture)
        return false;
    pending.erase(awaited);
    return true;
}

void UITools::SetImageSpriteGo(SceneObject* object, int type, int id, int, Path childPath) {
    SetImageSprite(ImageOf(object, childPath), type, id);
}

void UITools::SetImageSpriteWithCallback(Image* image, int type, int id, Callback<void()> callback) {
    if (!image)
        return ReportError("ChangeImageSprite error: image is null");
    const ImageData picture(type, id);
    s_PendingImages[image->Id()] = picture;
    const auto show = [image = Ref(image), picture, callback = std::move(callback)](Sprite* sprite) {
        if (!Arrives(s_PendingImages, image.Id(), picture) || !image)
            return;
        if (!sprite)
            return image->SetAwaitsSprite(false);
        image->SetSprite(sprite);
        s_UsedSprites.insert(sprite->Name());
        callback();
    };
    const bool comes = Ref(AssetBundleModule::GetInst())->LoadSprite(static_cast<UIConfigTypeEnum>(type), id, {nullptr, show}, true);
    image->SetAwaitsSprite(comes && s_PendingImages.contains(image->Id()));
}

void UITools::SetButtonSpriteState(SceneObject* object, int type, int id, int state) {
    if (!object)
        return ReportError("SetButtonSpriteState error: button gameobject is null");
    Button* const button = object->GetComponent<Button>();
    if (!button || button->GetTransition() != Transition::SpriteSwap)
        return ReportError("SetButtonSpriteState error: button component is null or transition error");
    const ImageData picture(type, id);
    s_PendingButtons[{button->Id(), state}] = picture;
    LoadSpriteAsync(type, id, {nullptr, [button = Ref(button), state, picture](Sprite* sprite) {
                                   if (!Arrives(s_PendingButtons, {button.Id(), state}, picture) || !button || !sprite)
                                       return;
                                   StateSprites sprites = button->Sprites();
                                   switch (static_cast<ButtonSpriteState>(state)) {
                                   case ButtonSpriteState::Highlighted: sprites.Highlighted = sprite; break;
                                   case ButtonSpriteState::Pressed: sprites.Pressed = sprite; break;
                                   case ButtonSpriteState::Disabled: sprites.Disabled = sprite; break;
                                   }
                                   button->SetSprites(sprites);
                                   s_UsedSprites.insert(sprite->Name());
                               }});
}

// --- Gray ones ---

bool UITools::SetGrayImageType(Image* image, bool gray) {
    if (!image)
        return false;
    if (gray && !s_GrayMaterial)
        s_GrayMaterial = Resources::Load<Material>("Material/DefaultGray");
    if (!gray || s_GrayMaterial)
        image->SetMaterial(gray ? s_GrayMaterial.Get() : nullptr);
    return gray && s_GrayMaterial;
}

void UITools::SetGrayImageGo(SceneObject* object, bool gray, Path childPath) {
    if (object)
        SetGrayImageType(ImageOf(object, childPath), gray);
    else
        Log::Error("Go为空");
}

void UITools::SetButtonGray(SceneObject* object, bool gray) {
    Image* const image = object ? object->GetComponent<Image>() : nullptr;
    const Button* const button = object ? object->GetComponent<Button>() : nullptr;
    if (!image || !button)
        return;
    auto* looks = object->GetComponent<UIButtonHelper>();
    if (!looks) {
        if (!image->GetSprite())
            return Log::Error("Please Set Source Image for " + object->Name());
        if (!button->Sprites().Disabled)
            return Log::Error("Please Set Disabled Sprite for " + object->Name());
        looks = object->AddComponent<UIButtonHelper>();
        looks->normal = image->GetSprite();
        looks->gray = button->Sprites().Disabled;
    }
    image->SetSprite(gray ? looks->gray.Get() : looks->normal.Get());
}

// --- For developers ---

void UITools::OutputUsedSprites() {
    const std::string path = Files::Join(Folders::WorkingDirectory(), "usedSprites.html");
    if (!Files::Exists(path))
        return Log::Info("OutputUsedSprites " + path + " do not exist!");
    const std::string text = Files::ReadText(path);
    std::string added;
    for (const std::string& name : s_UsedSprites)
        if (text.find(name) == text.npos)
            added += name + "<br>";
    Files::AllowChanges(path);
    Files::Write(path, text + added);
}

const Class<UITools> UITools::s_Class("UITools", [](Builder<UITools>& c) {
    c.Base<Behaviour>();
    c.Function("SetImageSprite", &UITools::SetImageSprite);
    c.Function("SetImageSprite", [](Image* image, int type, int id, int unused) { SetImageSprite(image, type, id); });
    c.Function("SetImageSpriteGo", &UITools::SetImageSpriteGo);
    c.Function("SetImageSpriteWithCallback", &UITools::SetImageSpriteWithCallback);
    c.Function("LoadSpriteAsync", &UITools::LoadSpriteAsync, Defaults(true));
    c.Function("SetButtonSpriteState", &UITools::SetButtonSpriteState);
    c.Function("SetGrayImageType", &UITools::SetGrayImageType);
    c.Function("SetGrayImageGo", &UITools::SetGrayImageGo);
    c.Function("SetButtonGray", &UITools::SetButtonGray);
    c.Function("GetObjByFindChild", Overload<Transform*, std::string_view>(&UITools::GetObjByFindChild));
    c.Function("GetObjByFindChild", Overload<Transform*, std::string_view, bool>(&UITools::GetObjByFindChild));
    c.Function("GetComponentByFindChild", &UITools::GetComponentByFindChild);
    c.Function("GetComponentInChildren", &UITools::GetComponentInChildren);
    c.Function("SetImagesColorInChildren", &UITools::SetImagesColorInChildren);
    c.Function("SetRectSize", &UITools::SetRectSize);
    c.Function("HideAllUI", &UITools::HideAllUI);
    c.Function("CaptureScreen", Overload<const Rect&>(&UITools::CaptureScreen));
    c.Function("CaptureScreen", [](UITools&, Camera& camera, const Rect& rect) { return CaptureScreen(camera, rect); });
    c.Variable("IsPassedEvent", &IsPassedEvent);
    c.Property("EnableUIEvent", nullptr, &UITools::SetEnableUIEvent);
});
