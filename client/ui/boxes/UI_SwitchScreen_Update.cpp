/*
 * Plays a transition: it takes a picture with the listed cameras, puts it on a mesh as large as
 * the screen, and plays the mesh's clip in front of everything through a camera of its own.
 * Instance finds or builds the host object, and OnStarted loads the two templates, whose copies
 * wait inactive under the host. DoCaptureAndPlay needs the loaded mesh; it starts one timer for
 * the clip and one for FinishSwitch, both driven by OnFrame. ReleaseUI drops the mesh, the
 * background and the picture, and ReleaseAll also the templates.
 */
#include "client/ui/boxes/UI_SwitchScreen_Update.h"

#include "client/assets/ResourceManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/RenderSettings.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/math/Math.h"
#include "engine/model/Animation.h"
#include "engine/model/AnimationClip.h"
#include "engine/model/SkinnedMeshRenderer.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace {

constexpr const char* HostName = "UI_SwitchScreen_Update";
constexpr const char* TimedClip = "Cut_Screen";  // the mesh's clip, whatever its template is called
constexpr float PixelsPerUnit = 100;
constexpr float SizeMargin = 1;  // by how much the picture is wider and higher than the screen, in units of the canvas

Ref<Camera> UICamera() { return Ref(UIManager::GetInst())->UICamera(); }

// The copy goes to the one layer that m_ShowCamera draws, and stays inactive until a transition
// shows it. Scale and position are set after the parent because they are relative to it.
SceneObject* CopyInto(SceneObject& host, const SceneObject* original, const Vector3& position, const Vector3& scale) {
    SceneObject* const copy = SceneObject::Copy(original);
    copy->SetLayer(Layers::UI);
    copy->SetActive(false);
    copy->SetParent(&host);
    copy->GetTransform().SetLocalScale(scale);
    copy->GetTransform().SetLocalPosition(position);
    return copy;
}

void Show(const Ref<SceneObject>& object, bool show) {
    if (object)
        object->SetActive(show);
}

}  // namespace

// Tries the known instance, then an object with the host's name, then makes a new one. Only a
// newly added component has its object placed beside the UI camera; a host that already has the
// component stays where it is.
UI_SwitchScreen_Update* UI_SwitchScreen_Update::Instance() {
    if (m_Instance)
        return m_Instance.Get();
    SceneObject* const found = SceneObject::Find(HostName);
    m_HostObj = found ? found : SceneObject::Create(HostName);
    m_Instance = m_HostObj->GetComponent<UI_SwitchScreen_Update>();
    if (!m_Instance) {
        m_Instance = m_HostObj->AddComponent<UI_SwitchScreen_Update>();
        m_HostObj->SetParent(UICamera()->GetSceneObject().Parent());
        m_HostObj->SetLayer(Layers::UI);
        m_HostObj->GetTransform().SetLocalPosition({0, 0, 60});
    }
    return &*m_Instance;  // throws if scripts on its object have destroyed it again
}

void UI_SwitchScreen_Update::OnStarted() {
    InitShowCamera();
    using Arrive = void (UI_SwitchScreen_Update::*)(const std::string&, Object*);
    const auto load = [this](const Template& have, const std::string& name, Arrive arrive) {
        // The name is copied into the callback, because SetPrefabName may change the member before
        // the asset arrives, and the template has to be released under the name it was loaded
        // with.
        if (!have.Original)
            ResourceManager::LoadPrefabAsync(name, {this, [this, name, arrive](Object* asset) { (this->*arrive)(name, asset); }});
    };
    load(m_DoorTemplate, m_DoorName, &UI_SwitchScreen_Update::OnDoorLoaded);
    load(m_CutScreenTemplate, m_CutScreenName, &UI_SwitchScreen_Update::OnCutScreenLoaded);
    GetTransform().SetLocalScale({1, 1, 1});
}

void UI_SwitchScreen_Update::InitShowCamera() {
    m_ShowCamera = GetSceneObject().GetOrAddComponent<Camera>();
    m_ShowCamera->SetOrthographic(true);
    // The copies have the local depth 0, in the plane of this camera, so the near plane has to lie
    // behind it. With a positive value they would be cut off.
    m_ShowCamera->SetNear(-1);
    m_ShowCamera->SetFar(50);
    m_ShowCamera->SetDepth(std::numeric_limits<float>::max());  // over everything
    m_ShowCamera->SetCullingMask(Layers::BitOf(Layers::UI));
    // Keeps the colors that the other cameras have drawn, so the screen stays visible wherever the
    // transition draws nothing.
    m_ShowCamera->SetClearing(ClearMode::DepthOnly);
    m_ShowCamera->SetOrthographicSize(UICamera()->OrthographicSize());
    // Enabled by DoCaptureAndPlay for the length of a transition, and disabled again by
    // FinishSwitch.
    m_ShowCamera->SetEnabled(false);
    m_ShowCamera->SetAllowsHdr(false);
    m_ShowCamera->SetAllowsMultisampling(false);
}

// --- The two objects ---

void UI_SwitchScreen_Update::OnDoorLoaded(const std::string& name, Object* asset) {
    // An asset that is null or no SceneObject gives a null Original, and then no copy is made. A
    // door copy that exists already is kept, while OnCutScreenLoaded replaces its own.
    m_DoorTemplate = {dynamic_cast<SceneObject*>(asset), name};
    if (!m_DoorObj && m_DoorTemplate.Original)
        m_DoorObj = CopyInto(GetSceneObject(), m_DoorTemplate.Original.Get(), {1, 0, 0}, {1.1f, 1.1f, 1.1f});
}

void UI_SwitchScreen_Update::OnCutScreenLoaded(const std::string& name, Object* asset) {
    m_CutScreenTemplate = {dynamic_cast<SceneObject*>(asset), name};
    // The old copy and its length go first, so that a failed load doesn't leave the old mesh in
    // use.
    Destroy(m_CutScreenObj.Get());
    m_CutScreenObj = nullptr;
    m_CutScreenLength = 0;
    if (!m_CutScreenTemplate.Original)
        return;
    m_CutScreenObj = CopyInto(GetSceneObject(), m_CutScreenTemplate.Original.Get(), {}, {1, 1, 1});
    // CopyInto has deactivated the copy, so both searches have to include inactive objects, hence
    // the true.
    m_CutScreenRenderer = m_CutScreenObj->GetComponentInChildren<SkinnedMeshRenderer>(true);
    m_CutScreenAnimation = m_CutScreenObj->GetComponentInChildren<Animation>(true);
    const AnimationClip* const clip = m_CutScreenAnimation ? m_CutScreenAnimation->GetClip(TimedClip) : nullptr;
    // Without the clip, the length stays 0, and FinishSwitch comes after the two delays alone.
    if (clip)
        m_CutScreenLength = clip->Length();
    else
        Log::Error("The template " + name + " has no clip " + TimedClip);
}

// OnStarted reads the names when it begins to load. A later call doesn't exchange what is loaded.
void UI_SwitchScreen_Update::SetPrefabName(std::string cutScreenName, std::string doorName) {
    m_CutScreenName = std::move(cutScreenName);
    m_DoorName = std::move(doorName);
}

// --- The picture ---

void UI_SwitchScreen_Update::AddCamera(Camera* camera) {
    // A camera that is added twice would be rendered twice into the picture.
    if (camera && std::ranges::find(m_CamToRenderList, Ref(camera)) == m_CamToRenderList.end())
        m_CamToRenderList.emplace_back(camera);
}

void UI_SwitchScreen_Update::SetSwitchScreenParam(int depthBits, int height) {
    m_Depth = depthBits;
    m_Height = height;
}

// The caller owns the picture. DoCaptureAndPlay keeps it in m_rt, where ReleaseRenderTexture finds
// it, and has to release the previous one first.
RenderTexture* UI_SwitchScreen_Update::CaptureCameras() {
    // Gives the picture the shape of the screen, with fractions cut off: a height of 500 on a
    // screen of 1920 x 1080 gives 888.9 and so 888.
    const int width =
        Math::TruncateToInt(static_cast<float>(m_Height) * static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height()));
    // Argb1555 takes 16 bits per pixel instead of 32, with a single bit for alpha.
    const auto format =
        RenderSupport::DeviceKind() == RenderSupport::OpenGles3 ? RenderTextureFormat::Argb1555 : RenderTextureFormat::Argb32;
    auto* const picture = new RenderTexture(width, m_Height, m_Depth, format);
    // From the last camera to the first, so the camera that was added first draws last, over the
    // others. Cameras that have been destroyed since are skipped.
    for (auto camera = m_CamToRenderList.rbegin(); camera != m_CamToRenderList.rend(); ++camera)
        if (*camera) {
            (*camera)->SetTarget(picture);
            (*camera)->Render();
            (*camera)->SetTarget(nullptr);
        }
    return picture;
}

void UI_SwitchScreen_Update::ReleaseRenderTexture() {
    DestroyNow(m_rt.Get());
    m_rt = nullptr;
}

// --- One transition ---

// The player may have turned or unfolded the phone since the last transition.
void UI_SwitchScreen_Update::FitToScreen() {
    m_ShowCamera->SetOrthographicSize(UICamera()->OrthographicSize());
    const SceneObject* const canvas = UIManager::UICanvasObj();
    if (!canvas)
        return;
    const Rect screen = canvas->Need<RectTransform>().GetRect();
    // A canvas of 1280 x 720 gives (1280 + 1) / 100 = 12.81 and (720 + 1) / 100 = 7.21. The margin
    // keeps the screen from showing along the edges.
    m_CutScreenObj->GetTransform().SetLocalScale(
        {(screen.width + SizeMargin) / PixelsPerUnit, (screen.height + SizeMargin) / PixelsPerUnit, 1});
}

void UI_SwitchScreen_Update::SetBlackBGShow(bool show) { Show(m_BlackBG, show); }

void UI_SwitchScreen_Update::DoCaptureAndPlay(float startDelay, float endDelay, bool isAutoCloseBlackBG, const Callback<void()>& onDone) {
    FitToScreen();
    m_CutScreenObj->SetActive(false);  // it isn't part of the picture
    ReleaseRenderTexture();
    // Without a renderer or material, no picture is taken, but the clip still plays.
    if (Material* const material = m_CutScreenRenderer ? m_CutScreenRenderer->OwnMaterial() : nullptr) {
        m_rt = CaptureCameras();
        material->SetMainTexture(m_rt.Get());
    }
    if (m_CutScreenAnimation) {
        m_CutScreenAnimation->Stop();
        if (AnimationClip* const clip = m_CutScreenAnimation->DefaultClip())
            clip->Sample(m_CutScreenAnimation->GetSceneObject(), 0);  // else the mesh looks as after the last run until the clip begins
    }
    m_ShowCamera->SetEnabled(true);
    SetBlackBGShow(true);
    Show(m_DoorObj, true);
    if (m_DoorObj)
        Animation::BeginAnew(*m_DoorObj);
    if (!m_CutScreenAnimation)
        return;
    m_CutScreenObj->SetActive(true);
    // Only a delay of exactly 0 is changed. With startDelay 0, a clip of 1.5 seconds and endDelay
    // 0.5, the clip begins at 0.01 and FinishSwitch comes at 2.01.
    const float start = startDelay == 0 ? 0.01f : startDelay;
    // The callback holds copies of isAutoCloseBlackBG and onDone, since it runs long after this
    // call has returned.
    DelayCallLuaFunction(start + m_CutScreenLength + endDelay, {this, [=, this] { FinishSwitch(isAutoCloseBlackBG, onDone); }});
    DelayCallLuaFunction(start, {this, [this] { Ref(m_CutScreenAnimation)->Play(); }});
}

void UI_SwitchScreen_Update::FinishSwitch(bool isAutoCloseBlackBG, const Callback<void()>& onDone) {
    Show(m_CutScreenObj, false);
    // If this is false, the black background stays until someone calls SetBlackBGShow(false).
    if (isAutoCloseBlackBG)
        SetBlackBGShow(false);
    Show(m_DoorObj, false);
    if (m_ShowCamera)
        m_ShowCamera->SetEnabled(false);
    onDone();  // last: the callback may begin the next transition
}

void UI_SwitchScreen_Update::DelayCallLuaFunction(float delay, const Callback<void()>& callback) {
    if (callback)
        m_Timers.Wait(delay, callback);
}

// The timers advance only here, so a transition goes on only while this component gets its frames.
void UI_SwitchScreen_Update::OnFrame() { m_Timers.OnUpdate(Clock::DeltaTime()); }

// --- The end ---

void UI_SwitchScreen_Update::ReleaseUI() {
    for (Ref<SceneObject>* const object : {&m_CutScreenObj, &m_BlackBG}) {
        Destroy(object->Get());
        *object = nullptr;
    }
    // The waiting callbacks use the objects destroyed above. A transition that is still running
    // ends here without FinishSwitch, so its onDone isn't called.
    m_Timers.Clear();
    ReleaseRenderTexture();
}

void UI_SwitchScreen_Update::Template::Release() {
    // Clearing Original makes a second call do nothing, so the resource is given back once for
    // each load.
    if (Original)
        ResourceManager::ReleaseResource(Name);
    Original = nullptr;
}

void UI_SwitchScreen_Update::ReleaseAll() {
    ReleaseUI();
    if (m_CutScreenTemplate.Original) {  // a template that is still loading needs the host, which receives it
        DestroyNow(m_HostObj.Get());
        m_HostObj = nullptr;
        m_Instance = nullptr;
    }
    // Released after the copies made from them: ReleaseUI has dropped the mesh, and the door goes
    // with the host.
    m_DoorTemplate.Release();
    m_CutScreenTemplate.Release();
}

const Class<UI_SwitchScreen_Update> UI_SwitchScreen_Update::s_Class("UI_SwitchScreen_Update", [](Builder<UI_SwitchScreen_Update>& c) {
    c.Base<Behaviour>();
});
