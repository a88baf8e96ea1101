#include "client/ui/elements/UI_MaskScreenSwitch_Update.h"

#include "engine/base/Errors.h"
#include "engine/device/Screen.h"
#include "engine/draw/Texture2D.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Image.h"

namespace {

Texture2D* TakePicture() {
    auto* const picture = new Texture2D(Screen::Width(), Screen::Height(), TextureFormat::Rgb24);
    picture->ReadPixels({0, 0, static_cast<float>(picture->Width()), static_cast<float>(picture->Height())}, 0, 0);
    picture->Apply();
    return picture;
}

}  // namespace

void UI_MaskScreenSwitch_Update::TryPlay(const Callback<void()>& onCaptured) { StartRoutine(Capture(onCaptured)); }

Routine UI_MaskScreenSwitch_Update::Capture(Callback<void()> onCaptured) {
    // All images without a material of their own share one: with that, the whole user interface would show the picture.
    if (!m_ImageMask->MaterialForRendering()->HasProperty("_Progress"))
        throw KeyError("The image " + m_ImageMask->Name() +
                       " needs a material of its own with \"_Progress\", such as one of the shader UI/Transition.");
    m_ImageMask->GetSceneObject().SetActive(false);  // it isn't part of the picture
    co_await EndOfFrame();
    m_Material = m_ImageMask->MaterialForRendering();
    Show(TakePicture());
    m_ImageMask->GetSceneObject().SetActive(true);
    onCaptured();
}

void UI_MaskScreenSwitch_Update::MakeTextureTransparent() {
    auto* const picture = new Texture2D(1, 1);
    picture->SetPixel(0, 0, {0, 0, 0, 0});
    picture->Apply();
    Show(picture);
    SetStep(0);
}

// Pictures are as large as the screen. So the former one is destroyed now or, if other images show it, with the last of them: the end
// of the Keep sees to that.
void UI_MaskScreenSwitch_Update::Show(Texture* picture) {
    const Keep<Texture> last = m_Picture.Get();
    m_tex = m_Picture = picture;
    m_Material->SetMainTexture(picture);
}

// The material, which refers to the picture, outlives the panel.
void UI_MaskScreenSwitch_Update::OnDestroyed() {
    if (m_Picture)
        DestroyNow(m_Picture.Get());
}

const Class<UI_MaskScreenSwitch_Update> UI_MaskScreenSwitch_Update::s_Class(
    "UI_MaskScreenSwitch_Update", [](Builder<UI_MaskScreenSwitch_Update>& c) {
        using Self = UI_MaskScreenSwitch_Update;
        c.Base<Behaviour>();
        c.Needed("m_ImageMask", &Self::m_ImageMask);
        c.Field("m_Material", &Self::m_Material);  // the mask's, from the first picture on
        c.Variable("m_tex", &Self::m_tex);         // what the material shows
        c.Property("Step", &Self::Step, &Self::SetStep);
        c.Function("TryPlay", &Self::TryPlay);
        c.Function("MakeTextureTransparent", &Self::MakeTextureTransparent);
    });
