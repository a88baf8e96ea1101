/*
 * Lets a second camera draw some layers over the main camera's picture, while the main camera
 * leaves them out. InitSubCamera comes first: it copies the main camera and hides the copy.
 * ShowSubCamera then moves the layers between the two culling masks, and OnLateFrame keeps the
 * fields of view equal.
 */
#include "client/camera/SubCamera.h"

#include "client/camera/CameraModule.h"
#include "engine/object/Class.h"
#include "engine/object/Layers.h"
#include "engine/object/SceneObject.h"

SubCamera* SubCamera::CreateSubCamera(const std::string& path, std::vector<std::string> layers) {
    SceneObject* object = SceneObject::Find(path);
    if (!object)
        object = SceneObject::Create(path);
    auto* const camera = object->GetOrAddComponent<SubCamera>();
    camera->InitSubCamera(std::move(layers));
    return camera;
}

void SubCamera::InitSubCamera(std::vector<std::string> layers) {
    // Must come before m_Layers changes: the covered camera has to get back the layers that were
    // taken from it.
    if (m_CoveredCamera)
        ShowSubCamera(false);
    m_LastMainCamera = nullptr;
    if (!layers.empty())
        m_Layers = std::move(layers);
    m_SubCamera = GetSceneObject().GetOrAddComponent<Camera>();
    if (Camera* const main = LastMainCamera()) {
        m_SubCamera->CopyFrom(*main);
        m_SubCamera->SetDepth(main->Depth() + 1);
        GetTransform().SetParent(&main->GetTransform());
        GetTransform().SetLocalPosition({});
    }
    // These settings follow CopyFrom, which would overwrite them. Without clearing, the main
    // camera's picture stays beneath.
    m_SubCamera->SetCullingMask(0);
    m_SubCamera->SetClearing(ClearMode::Nothing);
    m_SubCamera->SetAllowsHdr(false);
    m_SubCamera->SetAllowsMultisampling(false);
    GetSceneObject().SetActive(false);
}

// With a main mask of 1111 and layers 0100 in binary, showing leaves 1011 to the main camera and
// 0100 to this one; hiding brings back 1111 and 0.
void SubCamera::ShowSubCamera(bool show) {
    if (!m_SubCamera)
        return;
    GetSceneObject().SetActive(show);
    std::uint32_t layers = 0;
    for (const std::string& name : m_Layers)
        layers |= Layers::BitOf(Layers::Number(name));
    m_SubCamera->SetCullingMask(show ? layers : 0);
    // The layers go back to the camera that lost them, even if another is the main one by now.
    if (Camera* const covered = m_CoveredCamera ? m_CoveredCamera.Get() : Camera::Main())
        covered->SetCullingMask(covered->CullingMask() | layers);
    m_CoveredCamera = show ? Camera::Main() : nullptr;
    if (m_CoveredCamera)
        m_CoveredCamera->SetCullingMask(m_CoveredCamera->CullingMask() & ~layers);
}

void SubCamera::OnLateFrame() {
    if (m_SubCamera && m_CoveredCamera)
        m_SubCamera->SetFieldOfView(m_CoveredCamera->FieldOfView());
}

void SubCamera::SetSubCameraClearFlags(ClearMode clearing) {
    if (m_SubCamera)
        m_SubCamera->SetClearing(clearing);
}

Camera* SubCamera::LastMainCamera() {
    if (m_LastMainCamera)
        return m_LastMainCamera.Get();
    if (!m_CameraModule)
        m_CameraModule = CameraModule::Instance();
    m_LastMainCamera = m_CameraModule ? m_CameraModule->GetCamera() : Camera::Main();
    return m_LastMainCamera.Get();
}

// The module is told too, as it would otherwise put the camera back when it next places it; moving
// the camera itself makes the position hold at once.
void SubCamera::SetMainCameraPos(const Vector3& position) {
    if (m_CameraModule)
        m_CameraModule->SetPos(position);
    if (Camera* const camera = m_CameraModule ? m_CameraModule->GetCamera() : LastMainCamera())
        camera->GetTransform().SetPosition(position);
}

void SubCamera::SetMainCameraRot(const Vector3& degrees) {
    Quaternion rotation = Quaternion::Euler(degrees);
    if (m_CameraModule) {
        m_CameraModule->SetRot(rotation);
        rotation = m_CameraModule->Rot();
    }
    if (Camera* const camera = m_CameraModule ? m_CameraModule->GetCamera() : LastMainCamera())
        camera->GetTransform().SetRotation(rotation);
}

const Class<SubCamera> SubCamera::s_Class("SubCamera", [](Builder<SubCamera>& c) { c.Base<Behaviour>(); });
