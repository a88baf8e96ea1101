/*
 * Takes a small picture of the screen, blurs it and shows it behind a panel's children. Snapshot
 * stores the options, draws both cameras into a new m_ShotTexture and blurs that in place; Mount
 * then puts a copy of the prefab with this texture into the target. So a Snapshot has to come
 * before Mount, and after Remove a new one is needed. Material, shader and prefab are loaded on
 * first use and kept for later snapshots.
 */
#include "client/ui/BlurShotManager.h"

#include "client/assets/ResourceManager.h"
#include "client/looks/MirrorReflection.h"
#include "client/ui/BlurShotPicture.h"
#include "client/ui/fitting/AutoAdjustAllScreen.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/ImagePass.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr const char* Template = "UIPrefab/UI_BlurBackgroundShot";
// Mount recognizes a picture that is already there by this name, so it has to be the name that a
// copy of the template gets.
constexpr const char* MountedName = "UI_BlurBackgroundShot(Clone)";
constexpr const char* Spread = "_DownSampleValue";
constexpr int MostIterations = 100;  // scripts may ask for any number; this many blur a picture of the default size to almost one colour

// Shifting an int by 32 or more is undefined, so only the lowest five bits count: 33 acts like 1.
// A side of 1920 halved twice is 480; a side of 3 would become 0 and is kept at 1.
int Halved(int side, int times) { return std::max(side >> (times & 31), 1); }

void RenderInto(RenderTexture* picture, Camera* camera) {
    if (!camera)
        return;
    camera->SetTarget(picture);
    camera->Render();
    // Otherwise the camera would go on drawing into the picture in later frames.
    camera->SetTarget(nullptr);
}

// Draws the source through a pass of the material. The caller has to release the returned temporary texture.
RenderTexture* Pass(RenderTexture& source, Material& material, int pass) {
    RenderTexture* const target = RenderTexture::GetTemporary(source.Width(), source.Height(), 0, source.Format());
    target->SetFilter(TextureFilter::Bilinear);
    ImagePass::Copy(&source, target, material, pass);
    return target;
}

}  // namespace

const std::shared_ptr<BlurShotManager>& BlurShotManager::Instance() {
    if (!s_Instance)
        s_Instance = std::make_shared<BlurShotManager>();
    return s_Instance;
}

void BlurShotManager::Snapshot(const BlurOptions& options) {
    // Stored first, since both steps below read the options from the member.
    m_Options = options;
    CaptureScreen();
    BlurTexture(*m_ShotTexture);
}

void BlurShotManager::CaptureScreen() {
    // Each snapshot gets a texture of its own, so pictures mounted earlier keep showing theirs.
    ForgetShotTexture();
    const int times = m_Options.DownSampleNum;
    m_ShotTexture = new RenderTexture(Halved(Screen::Width(), times), Halved(Screen::Height(), times), 16, RenderTextureFormat::Argb32);
    m_ShotTexture->SetFilter(TextureFilter::Bilinear);
    m_ShotTexture->SetMipMaps(false);
    Camera* const eye = Camera::Main();
    if (!eye)
        return;
    // Water chooses the size of its reflection when a camera first draws it, for good: here that would be the small picture's.
    for (Component* const water : SceneObject::FindComponents(Class<MirrorReflection>::Info()))
        static_cast<MirrorReflection*>(water)->Prepare(*eye);
    // The order matters: the user interface is drawn over the scene.
    RenderInto(m_ShotTexture.Get(), eye);
    RenderInto(m_ShotTexture.Get(), PanelManager::UICamera());
}

void BlurShotManager::BlurTexture(RenderTexture& source) {
    // Converts pixels of the screen into pixels of the small picture: a spread of 8 with two
    // halvings is 8 / 4 = 2. The mask is the same as in Halved, so that both use the same number
    // of halvings.
    const float spread = std::ldexp(m_Options.BlurSpreadSize, -(m_Options.DownSampleNum & 31));
    Material& blur = GetBlurMaterial();
    // Releases its input as soon as the result is drawn, so temporary textures don't pile up over
    // the iterations.
    const auto next = [&](RenderTexture* picture, int pass) {
        RenderTexture* const blurred = Pass(*picture, blur, pass);
        RenderTexture::ReleaseTemporary(picture);
        return blurred;
    };
    blur.SetFloat(Spread, spread);
    // Pass 0 runs once, outside of `next`, because the source is no temporary texture and mustn't
    // be released as one.
    RenderTexture* picture = Pass(source, blur, 0);
    // Each round runs passes 1 and 2 with a spread that is larger by 1: starting from 2, it is 2,
    // 3, 4 and so on. With 0 or fewer iterations only pass 0 is applied.
    for (int i = 0; i < std::min(m_Options.BlurIterations, MostIterations); ++i) {
        blur.SetFloat(Spread, spread + static_cast<float>(i));
        picture = next(next(picture, 1), 2);
    }
    // The old contents aren't needed any more, as the blurred picture replaces them in the next
    // line.
    source.DiscardContents();
    ImagePass::Copy(picture, &source);
    RenderTexture::ReleaseTemporary(picture);
}

Material& BlurShotManager::GetBlurMaterial() {
    if (!m_BlurMaterial) {
        m_BlurMaterial = new Material(GetBlurShader());
        m_BlurMaterial->HideFlags = Object::HelperFlags;
    }
    return *m_BlurMaterial;
}

Shader* BlurShotManager::GetBlurShader() {
    if (!m_BlurShader)
        m_BlurShader = Shader::Find("WenkGame/Efx/RapidBlurEffect");
    return m_BlurShader.Get();
}

void BlurShotManager::Mount(SceneObject* target, float z) {
    if (!target || target->FindChild(MountedName) || !m_ShotTexture)
        return;
    const SceneObject* const original = GetShotPrefab();
    if (!original)
        return;
    SceneObject* const picture = SceneObject::Copy(original);
    // Only the latest picture is remembered, which is why Remove can't destroy earlier ones.
    m_ShotObject = picture;
    picture->SetParent(target, false);
    picture->SetAsFirstSibling();
    picture->GetTransform().SetLocalPosition({0, 0, z});
    FitToWideScreen(*picture);
    picture->AddComponent<AutoAdjustAllScreen>()->Align = AllScreenAlignment::LEFT_AND_RIGHT;  // for when the screen changes later
    // Has to come after the fitting: this component takes the size it first finds as the one that
    // shows the whole picture.
    picture->AddComponent<BlurShotPicture>();
    Attempt([&] { picture->Need<RawImage>().SetTexture(m_ShotTexture.Get()); });
}

const SceneObject* BlurShotManager::GetShotPrefab() {
    if (!s_ShotPrefab)
        s_ShotPrefab = ResourceManager::LoadFromLocalRes<SceneObject>(Template);
    return s_ShotPrefab.Get();
}

void BlurShotManager::FitToWideScreen(SceneObject& picture) {
    auto* const rect = RectTransform::Of(&picture.GetTransform());
    if (!rect)
        return;
    // The size is reset first, then both sides are moved outwards. With an inset of 40 the left
    // edge goes 40 to the left and the right edge 40 to the right, so the picture gets 80 wider;
    // its height stays.
    rect->SetSizeDelta({});
    const float beyond = PanelManager::Inset();
    rect->SetOffsetMin(rect->OffsetMin() - Vector2{beyond, 0});
    rect->SetOffsetMax(rect->OffsetMax() + Vector2{beyond, 0});
}

void BlurShotManager::Remove(int) {
    ForgetShotTexture();
    DestroyShotObject();
}

// Destroys the texture now or, if images still show it, together with the last of them: the destructor of `last` does so.
void BlurShotManager::ForgetShotTexture() {
    // Holds the texture until the end of the function, so the member is already null when the
    // texture may be destroyed.
    const Keep<RenderTexture> last = m_ShotTexture.Get();
    m_ShotTexture = nullptr;
}

void BlurShotManager::DestroyShotObject() {
    Destroy(m_ShotObject.Get());
    m_ShotObject = nullptr;
}

const Class<BlurShotManager> BlurShotManager::s_Class("BlurShotManager", [](Builder<BlurShotManager>& c) {
    c.New<>();
    // Scripts see both versions under one name: without arguments the default options apply, with
    // three numbers their own.
    c.Function("Lua_Snapshot", Overload<>(&BlurShotManager::Lua_Snapshot));
    c.Function("Lua_Snapshot", Overload<int, float, int>(&BlurShotManager::Lua_Snapshot));
    c.OneErrorText("Lua_Snapshot");
    c.Function("Lua_Mount", &BlurShotManager::Lua_Mount);
    c.Function("Lua_Remove", &BlurShotManager::Lua_Remove);
});
