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
    // All images without a material of their own share one: if the picture were set there, the whole user interface would show it.
    if (!m_ImageMask->MaterialForRendering()->HasProperty("_Progress"))
        throw KeyError("The image " + m_ImageMask->Name() +
                       " needs a material of its own with \"_Progress\", such as one of the shader UI/Transition.");
    m_ImageMask->GetSceneObject().SetActive(false);  // the mask mustn't be in the picture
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

// Pictures are as large as the screen, so the former one mustn't stay in memory: the destructor of `last` destroys it
// or, if other images still show it, leaves that until none does.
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
        c.Field("m_Material", &Self::m_Material);  // the mask's material; set by TryPlay before the callback
        c.Variable("m_tex", &Self::m_tex);         // the picture on the mask; setting it has no effect
        c.Property("Step", &Self::Step, &Self::SetStep);
        c.Function("TryPlay", &Self::TryPlay);
        c.Function("MakeTextureTransparent", &Self::MakeTextureTransparent);
    });
