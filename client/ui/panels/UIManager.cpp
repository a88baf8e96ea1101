/*
 * Finds or builds the root of the user interface and keeps it fitted to the screen. While no
 * instance is known, GetInst goes through FindRoot or BuildRoot, which attach one as soon as there
 * is an object for the panels. The references are static, so they outlast a single instance. In
 * each frame OnFrame checks the screen's size, renews the scales if it differs, and then lets the
 * panels fit. Reset drops the instance and searches again, while Restore only repairs the objects
 * that are already known.
 */
#include "client/ui/panels/UIManager.h"

#include "client/framework/DebugLog.h"
#include "client/framework/MyComponentCtrl.h"
#include "client/ui/fitting/ScreenScale.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Shader.h"
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasScaler.h"

#include <cmath>
#include <utility>

namespace {

// An integer division, exact for 750 / 2 = 375; an odd height would lose half a unit.
constexpr float HalfHeight = UIManager::ManualHeight / 2;
constexpr const char* ModelProjection = "_PerspCamProj";
constexpr float CameraDistance = 1000;
constexpr std::uint32_t SeenLayers = Layers::BitOf(Layers::UI) | Layers::BitOf(Layers::UI2);

SceneObject* AddChild(SceneObject* parent, const char* name, int layer, const char* tag = "") {
    SceneObject* const child = SceneObject::Create(name);
    child->SetLayer(layer);
    child->SetTag(tag);
    child->SetParent(parent, false);
    return child;
}

Camera* AddCamera(SceneObject* object, ClearMode clearing, const Color& background, std::uint32_t layers, float depth) {
    auto* const camera = object->AddComponent<Camera>();
    camera->SetClearing(clearing);
    camera->SetBackground(background);
    camera->SetCullingMask(layers);
    camera->SetDepth(depth);
    camera->SetAllowsHdr(false);
    camera->SetAllowsMultisampling(false);
    return camera;
}

// Undoes the ways in which a script can hide or block an object: inactive, with disabled
// behaviours, or below a CanvasGroup that is transparent or takes no input.
void SwitchOn(SceneObject& object) {
    object.SetActive(true);
    for (Component* const component : object.GetComponents(Class<Behaviour>::Info()))
        static_cast<Behaviour*>(component)->SetEnabled(true);
    if (auto* const group = object.GetComponent<CanvasGroup>()) {
        group->SetAlpha(1);
        group->SetInteractable(true);
        group->SetBlocksRaycasts(true);
    }
}

}  // namespace

UIManager* UIManager::GetInst() {
    if (m_Instance)
        return m_Instance.Get();
    // Replaces the known canvas only on success. If an inactive one were forgotten here, BuildRoot
    // would make a second root.
    if (SceneObject* const canvas = SceneObject::Find("UICanvas"))
        m_UICanvasObj = canvas;
    if (m_UICanvasObj)
        FindRoot();
    else
        BuildRoot();
    // BuildRoot makes no EventSystem, so that one from the scene is preferred and AddEventSystem
    // is the last resort.
    if (!m_EventSystem)
        m_EventSystem = SceneObject::FindComponent<EventSystem>();
    if (!m_EventSystem)
        AddEventSystem();
    m_UICanvasObj->KeepAcrossLoads();
    return m_Instance.Get();
}

// Searches by name and tag only find active objects. If an object isn't found, a script may have made it inactive: then
// this class keeps the object that it found or built before.
void UIManager::FindRoot() {
    if (SceneObject* const root = SceneObject::FindWithTag("GUIRoot"))
        m_GUIRoot = root;
    // Without this object no instance is attached, so GetInst returns null and searches again at
    // its next call.
    if (m_GUIRoot) {
        AttachInstance();
        m_GUIRoot->GetTransform().SetLocalPosition({});
    } else {
        DebugLog::LogError("Can't find GUIRoot!!!");
    }
    SceneObject* eye = SceneObject::FindWithTag("GuiCamera");
    if (!eye)
        eye = SceneObject::Find("UICamera");
    if (eye) {
        // A camera that was found by its name only gets the tag, so the next search finds it at
        // the first try.
        eye->SetTag("GuiCamera");
        m_UICamera = eye->GetComponent<Camera>();
    } else if (!m_UICamera) {
        DebugLog::LogError("Can't find UICamera");
    }
    if (!m_CanvasScaler)
        m_CanvasScaler = m_UICanvasObj->GetComponent<CanvasScaler>();
    if (!m_Canvas) {
        m_Canvas = m_UICanvasObj->GetComponent<Canvas>();
        if (!m_Canvas)
            DebugLog::LogError("UICanvas <Canvas> is not exist!!!");
    }
}

// The order matters: the camera's size needs the scaler, PlaceCamera needs the canvas and the
// camera, and AttachInstance needs m_GUIRoot.
void UIManager::BuildRoot() {
    SceneObject* const canvasObject = SceneObject::Create("UICanvas");
    m_UICanvasObj = canvasObject;
    canvasObject->SetLayer(Layers::UI);
    RectTransform::OfOrMake(*canvasObject).SetLocalPosition({});
    m_Canvas = canvasObject->AddComponent<Canvas>();
    m_Canvas->SetMode(CanvasMode::Camera);
    m_Canvas->SetPlaneDistance(10);
    m_CanvasScaler = canvasObject->AddComponent<CanvasScaler>();
    m_CanvasScaler->SetScaleMode(CanvasScaleMode::ScaleWithScreenSize);
    m_CanvasScaler->SetReferenceResolution({ManualWidth, ManualHeight});
    // Holds until InitScreenScale sets the match for the actual screen.
    m_CanvasScaler->SetMatchWidthOrHeight(1);
    m_CanvasScaler->SetReferencePixelsPerUnit(100);
    canvasObject->AddComponent<CanvasCaster>();

    SceneObject* const eye = AddChild(canvasObject, "UICamera", Layers::UI, "GuiCamera");
    // Clears only the depth, so that what cameras of lower depth have drawn stays visible behind
    // the interface. The SafeCamera below has -50, against 10 here.
    m_UICamera = AddCamera(eye, ClearMode::DepthOnly, {0, 0, 0, 0}, SeenLayers, 10);
    PlaceCamera();
    m_UICamera->SetOrthographic(true);
    // Half the height of the view in world units: 375 / 100 = 3.75.
    m_UICamera->SetOrthographicSize(HalfHeight / m_CanvasScaler->ReferencePixelsPerUnit());
    m_Canvas->SetWorldCamera(m_UICamera.Get());

    // Paints black what no other camera covers.
    AddCamera(AddChild(canvasObject, "SafeCamera", Layers::Default), ClearMode::Color, {0, 0, 0, 1}, 0, -50);

    m_GUIRoot = AddChild(canvasObject, "GUIRoot", Layers::UI, "GUIRoot");
    FillCanvas();
    AttachInstance();
}

// Only places a camera that is a child of the canvas. A scene's own camera may be anywhere: the canvas follows it.
void UIManager::PlaceCamera() {
    Transform& eye = m_UICamera->GetTransform();
    if (!eye.Parent() || m_UICanvasObj != &eye.Parent()->GetSceneObject())
        return;
    eye.SetLocalPosition({0, 0, -CameraDistance});
    eye.SetLocalRotation(Quaternion::Identity);
}

// Offsets are measured from the anchors, so the anchors go to opposite corners first. With offsets
// of zero the panels' object then covers the canvas at any size.
void UIManager::FillCanvas() {
    RectTransform& rect = RectTransform::OfOrMake(*m_GUIRoot);
    rect.SetLocalRotation(Quaternion::Identity);
    rect.SetLocalScale({1, 1, 1});
    rect.SetAnchors({0, 0}, {1, 1});
    rect.SetAnchoredPosition3D({});
    rect.SetOffsetMin({});
    rect.SetOffsetMax({});
}

void UIManager::AttachInstance() { m_Instance = MyComponentCtrl::Attach<UIManager>("_UIManager", false, m_GUIRoot.Get()); }

// m_Match is static and may still hold the value of an earlier instance, perhaps for another
// scaler. Empty, it differs from every number, so InitScreenScale sets the match even if it is the
// same as before.
void UIManager::OnStarted() {
    m_Match.reset();
    InitScreenScale();
}

void UIManager::OnFrame() {
    FollowScreen();
    // A scene's own EventSystem was destroyed with the scene.
    if (!m_EventSystem)
        AddEventSystem();
    PanelManager::FitPanels();
}

void UIManager::AddEventSystem() {
    SceneObject* const object = AddChild(m_UICanvasObj.Get(), "EventSystem", Layers::Default);
    m_EventSystem = m_UIEventSystem = object->AddComponent<EventSystem>();
    // Makes the threshold grow with the pixel density, in whole pixels: 420 dpi gives 420 * 5 /
    // 210 = 10, and 96 dpi gives 480 / 210 = 2. The multiplication has to come first, as 96 / 210
    // would already be 0.
    m_UIEventSystem->SetDragThreshold(static_cast<int>(Screen::Dpi()) * 5 / 210);
}

void UIManager::InitScreenScale() {
    // Stored before the early returns below: FollowScreen compares these, and would otherwise
    // start anew in each frame.
    m_ScreenWidth = Screen::Width();
    m_ScreenHeight = Screen::Height();
    const SceneObject* const parent = GetSceneObject().Parent();
    if (!parent)
        return;
    m_Canvas = parent->GetComponentInChildren<Canvas>();
    m_CanvasScaler = parent->GetComponentInChildren<CanvasScaler>();
    if (!m_CanvasScaler)
        return;
    // Without a result the former scales and match stay in force.
    if (const auto scale = ScreenScale::Of(*m_CanvasScaler)) {
        m_ScreenWidthScale = scale->Width;
        m_ScreenHeightScale = scale->Height;
        // Only set when it changes: else a script's own choice would be lost when the screen merely gets more or fewer pixels.
        if (const float match = scale->Match(); std::exchange(m_Match, match) != match)
            m_CanvasScaler->SetMatchWidthOrHeight(match);
    }
}

// The canvas only has its new size at the end of the frame in which the screen changes, so the projection of the models follows in the
// next one. It is left alone before ResetUICameraOrthographicSize has first set it.
void UIManager::FollowScreen() {
    // Stands before the size check, so a flag set at the end of this method is only seen in the
    // next frame. The exchange clears it even if the other conditions fail.
    if (std::exchange(m_HasMoved, false) && m_UICamera && Shader::GetGlobalMatrix(ModelProjection)(3, 2) != 0)
        SetModelProjection(*m_UICamera);
    if (m_ScreenWidth == Screen::Width() && m_ScreenHeight == Screen::Height())
        return;
    InitScreenScale();
    m_HasMoved = true;
}

Camera* UIManager::UICamera() const { return m_UICamera.Get(); }
EventSystem* UIManager::UIEventSystem() { return m_UIEventSystem.Get(); }

void UIManager::Reset() {
    // Gets GetInst past its early return. The other references stay, as a fallback for objects
    // that the search misses.
    m_Instance = nullptr;
    GetInst();
    ResetUICameraOrthographicSize();
}

void UIManager::Restore() {
    if (m_UICanvasObj)
        SwitchOn(*m_UICanvasObj);
    // Only the EventSystem made here is switched on; one that belongs to a scene is left as it is.
    if (m_UIEventSystem)
        SwitchOn(m_UIEventSystem->GetSceneObject());
    if (m_UICamera) {
        SwitchOn(m_UICamera->GetSceneObject());
        PlaceCamera();
        m_UICamera->SetCullingMask(SeenLayers);
    }
    if (m_GUIRoot) {
        SwitchOn(*m_GUIRoot);
        FillCanvas();
    }
}

// Gives the shaders of models in the user interface a perspective projection, which shows the canvas as high as the orthographic camera
// does.
void UIManager::SetModelProjection(const Camera& camera) {
    // Treats the canvas as lying at world z 0, so that |z| is the camera's distance from it. With
    // a size of 3.75 and a distance of 10, the half angle is atan(0.375), about 20.6 degrees, and
    // the whole field of view about 41.1.
    const float halfAngle = std::atan2(camera.OrthographicSize(), std::abs(camera.GetTransform().Position().z));
    Shader::SetGlobalMatrix(
        ModelProjection, Matrix::Perspective(halfAngle * 2 * Math::RadiansToDegrees, camera.Aspect(), camera.Near(), camera.Far()));
}

void UIManager::ResetUICameraOrthographicSize() {
    GetInst();
    if (!m_UICamera)
        return;
    Camera& camera = *m_UICamera;
    SetModelProjection(camera);
    const Vector3 light = Quaternion::Euler(-147.02f, 13.7f, 0) * Vector3::Forward;
    Shader::SetGlobalFloatArray("_GlobalCharLight", {light.x, light.y, light.z});
    if (m_CanvasScaler)
        camera.SetOrthographicSize(HalfHeight / m_CanvasScaler->ReferencePixelsPerUnit());
}

void UIManager::SetUICameraOrthographicSize(float size) {
    GetInst();
    // Tests the camera and not the result of GetInst, which can be null although a camera is
    // known.
    if (m_UICamera)
        m_UICamera->SetOrthographicSize(size);
}

const Class<UIManager> UIManager::s_Class("UIManager", [](Builder<UIManager>& c) {
    c.Base<Behaviour>();
    c.FrameOrder(-95);  // before scripts
});
