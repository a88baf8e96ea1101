#include "client/camera/CameraModule.h"

#include "client/audio/AudioManager.h"
#include "client/camera/ResetCameraTransform.h"
#include "client/camera/SubCamera.h"
#include "engine/draw/Camera.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <utility>

std::shared_ptr<CameraModule> CameraModule::Create() {
    const auto module = std::make_shared<CameraModule>();
    s_Instance = module;
    return module;
}

std::shared_ptr<CameraModule> CameraModule::InstanceFor(const Ref<Camera>& camera) {
    auto hub = camera ? Instance() : nullptr;
    return hub && hub->GetCamera() == camera.Get() ? hub : nullptr;
}

// --- Once a frame ---

void CameraModule::OnLateUpdate() {
    // If the main camera has only changed now, no values were set for it yet: it stays where its scene has placed it.
    if (!Camera::Main() || EnsureMainCamera())
        return;
    if (Transform* const rig = Rig()) {
        m_ShownParentPosOffset = m_ParentPosOffset;
        rig->SetLocalPosition(m_ParentPos + m_ShownParentPosOffset);
        rig->SetLocalRotation(m_ParentRot);
        m_ShownRig = Placement::Of(*rig);
    }
    m_GravityTilt.OnLateUpdate();
    if (!Enable)
        return;
    Transform& transform = m_Camera->GetTransform();
    transform.SetLocalPosition(m_Pos);
    transform.SetLocalRotation(GetFinalRot());
    m_Shown = Placement::Of(transform);
    m_Camera->SetFieldOfView(m_Fov + m_FovOffset);
    // The position relative to the rig, not in the world: the distances of the game's sounds are made for that.
    AudioManager::SetAudioListenerPosCameraModule(m_Pos);
}

Quaternion CameraModule::GetFinalRot() const { return m_Rot * m_RotOffset * m_GravityTilt.GetGravityRotate(); }

// --- Whichever camera is the main one ---

// Takes over a new main camera. Returns false when the main camera is still the same.
bool CameraModule::EnsureMainCamera() {
    if (m_Camera)
        FollowRig();
    Camera* const main = Camera::Main();
    if (m_Camera.Get() == main)
        return false;
    if (m_Camera) {
        LeaveCamera();
    } else {
        m_MaskCache = 0;
    }
    m_Camera = main;
    if (main) {
        m_GravityTilt.OnCameraChange(*main);
        m_FovAdapter.OnCameraChange(main);
    }
    OnStart();
    return true;
}

// When the camera or its rig has got another parent, or none, keeps both where SetParent has left them.
void CameraModule::FollowRig() {
    Transform* const rig = Rig();
    Transform* const above = rig ? rig->Parent() : nullptr;
    if (!m_Rig.IsSame(Ref<Transform>(rig))) {  // IsSame, since m_Rig may have been destroyed
        LeaveShakeBehind();
        if (Enable)
            Rehang(m_Camera->GetTransform(), m_Shown, m_Pos, m_Rot);
        TakeRig(rig);
    } else if (above != m_AboveRig.Get()) {
        m_AboveRig = above;
        m_ShownParentPosOffset = Rehang(*rig, m_ShownRig, m_ParentPos, m_ParentRot).Vector(m_ShownParentPosOffset);
    }
}

// Takes the offset of a shake away from the last rig, and from the camera, which has another parent now.
void CameraModule::LeaveShakeBehind() {
    if (!m_Rig)
        return;
    Transform& camera = m_Camera->GetTransform();
    const Vector3 place = camera.Position(), shaken = m_Rig->Position();
    m_Rig->SetLocalPosition(m_Rig->LocalPosition() - std::exchange(m_ShownParentPosOffset, {}));
    camera.SetPosition(place + m_Rig->Position() - shaken);
}

// Converts the position and rotation that were set for an object, and may not have been applied yet, from its last parent to its
// present one. Returns the matrix that does this.
Matrix CameraModule::Rehang(const Transform& hung, Placement& shown, Vector3& position, Quaternion& rotation) {
    const Placement before = std::exchange(shown, Placement::Of(hung));
    const Matrix way = shown.ToParent() * before.ToParent().Inverse();
    position = way.Point(position);
    rotation = shown.Rot * before.Rot.Inverse() * rotation;
    return way;
}

CameraModule::Placement CameraModule::Placement::Of(const Transform& transform) {
    return {transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale()};
}

void CameraModule::TakeRig(Transform* rig) {
    m_Rig = rig;
    m_AboveRig = rig ? rig->Parent() : nullptr;
    if (!rig)
        return;
    m_ShownRig = Placement::Of(*rig);
    m_ParentPos = m_ShownRig.Pos;
    m_ParentRot = m_ShownRig.Rot;
}

void CameraModule::LeaveCamera() {
    // Without offsets such as a shake: else the camera would stand like that when it becomes the main one again.
    if (Transform* const rig = Rig())
        rig->SetLocalPosition(m_ParentPos);
    if (Enable) {
        m_Camera->GetTransform().SetLocalRotation(m_Rot);
        m_Camera->SetFieldOfView(m_Fov);
    }
    if (auto* const placement = m_Camera->GetSceneObject().GetComponent<ResetCameraTransform>())
        placement->Reset();
    ActiveCamera(true);
}

void CameraModule::OnStart() {
    const Camera* const main = Camera::Main();
    if (!main)
        return;
    if (auto* const placement = main->GetSceneObject().GetComponent<ResetCameraTransform>())
        placement->Save();
    const Transform& transform = main->GetTransform();
    m_Fov = main->FieldOfView();
    m_Shown = Placement::Of(transform);
    m_Pos = m_Shown.Pos;
    m_Rot = m_Shown.Rot;
    TakeRig(transform.Parent());
    m_ParentPosOffset = m_ShownParentPosOffset = {};
    m_RotOffset = Quaternion::Identity;
    m_FovOffset = 0;
}

Camera* CameraModule::GetCamera() {
    EnsureMainCamera();
    return m_Camera.Get();
}

Transform* CameraModule::Rig() const { return m_Camera ? m_Camera->GetTransform().Parent() : nullptr; }

// --- Where it is ---

Vector3 CameraModule::Pos() {
    EnsureMainCamera();
    const Transform* const rig = Rig();
    return rig ? rig->TransformPoint(m_Pos) : m_Pos;
}

void CameraModule::SetPos(const Vector3& position) {
    EnsureMainCamera();
    const Transform* const rig = Rig();
    m_Pos = rig ? rig->InverseTransformPoint(position) : position;
}

Quaternion CameraModule::Rot() {
    EnsureMainCamera();
    const Transform* const rig = Rig();
    return rig ? rig->Rotation() * m_Rot : m_Rot;
}

void CameraModule::SetRot(const Quaternion& rotation) {
    EnsureMainCamera();
    const Transform* const rig = Rig();
    m_Rot = rig ? rig->Rotation().Inverse() * rotation : rotation;
}

void CameraModule::GoOnFromAnimation() {
    const Camera* const camera = GetCamera();
    if (!camera)
        return;
    const Placement now = Placement::Of(camera->GetTransform());
    if (now.Pos == m_Shown.Pos && now.Rot == m_Shown.Rot)
        return;
    m_Pos = now.Pos;
    m_Rot = now.Rot;
}

Vector3 CameraModule::ParentPos() {
    EnsureMainCamera();
    const Transform* const rig = Rig();
    if (!rig)
        return {};
    const Transform* const above = rig->Parent();
    return above ? above->TransformPoint(m_ParentPos) : m_ParentPos;
}

void CameraModule::SetParentPos(const Vector3& position) {
    EnsureMainCamera();
    const Transform* const rig = Rig();
    if (!rig)
        return;
    const Transform* const above = rig->Parent();
    m_ParentPos = above ? above->InverseTransformPoint(position) : position;
}

Quaternion CameraModule::ParentRot() {
    EnsureMainCamera();
    return Rig() ? m_ParentRot : Quaternion::Identity;
}

void CameraModule::SetParentRot(const Quaternion& rotation) {
    EnsureMainCamera();
    m_ParentRot = rotation;
}

Vector3 CameraModule::ParentScale() {
    EnsureMainCamera();
    const Transform* const rig = Rig();
    return rig ? rig->LocalScale() : Vector3(1, 1, 1);
}

void CameraModule::SetParentScale(const Vector3& scale) {
    EnsureMainCamera();
    if (Transform* const rig = Rig()) {
        rig->SetLocalScale(scale);
        m_ShownRig.Scale = rig->LocalScale();
    }
}

Vector3 CameraModule::Shake() const {
    const Transform* const rig = Rig();
    const Transform* const above = rig ? rig->Parent() : nullptr;
    if (!rig)
        return {};
    return above ? above->TransformVector(m_ShownParentPosOffset) : m_ShownParentPosOffset;
}

void CameraModule::SaveFov() {
    if (const Camera* const camera = GetCamera())
        m_SavedFov = camera->FieldOfView();
}

// --- What it draws ---

void CameraModule::ActiveCamera(bool active) {
    if (!m_Camera)
        return;
    if (active) {
        if (m_MaskCache != 0)  // a SubCamera may have given the camera back some layers meanwhile
            m_Camera->SetCullingMask(m_Camera->CullingMask() | std::exchange(m_MaskCache, 0));
        return;
    }
    if (m_MaskCache != 0)
        Log::Error("[ActiveCamera]MaskCache not zero");
    else
        m_MaskCache = m_Camera->CullingMask();
    m_Camera->SetCullingMask(0);
}

bool CameraModule::StandsOnMainCamera(const Ref<SubCamera>& camera) {
    return camera && Camera::Main() && camera->GetTransform().Parent() == &Camera::Main()->GetTransform();
}

void CameraModule::CreateBlackCamera() {
    EnsureMainCamera();
    if (std::ranges::any_of(m_BlackCameras, StandsOnMainCamera))
        return;
    std::erase(m_BlackCameras, nullptr);
    m_BlackCameras.emplace_back(SubCamera::CreateSubCamera("BattleCamera/CameraNode/Camera/BlackCamera"));
}

void CameraModule::ShowBlackCamera(bool show) {
    for (const Ref<SubCamera>& camera : std::vector(m_BlackCameras))
        if (StandsOnMainCamera(camera) || (!show && camera && camera->GetSceneObject().IsActive()))
            camera->ShowSubCamera(show);
}

// --- Animations ---

void CameraModule::StartCameraAnim(std::int32_t animId, Callback<void()> onStop) {
    EndCameraAnim();
    m_CameraAnimId = animId;
    m_CameraAnimStop = std::move(onStop);
}

void CameraModule::StopCameraAnim(std::int32_t animId) {
    if (animId == m_CameraAnimId)
        EndCameraAnim();
}

// Forgets the animation before the callback, which may call StopCameraAnim, too.
void CameraModule::EndCameraAnim() {
    m_CameraAnimId = 0;
    std::exchange(m_CameraAnimStop, {})();
}

const Class<CameraModule> CameraModule::s_Class("CameraModule", [](Builder<CameraModule>& c) {
    c.Base<GameModule>();
    c.New<>();
    c.Function("GetCamera", &CameraModule::GetCamera);
    c.Property("Pos", &CameraModule::Pos, &CameraModule::SetPos);  // in the world
    c.Property("Rot", &CameraModule::Rot, &CameraModule::SetRot);  // in the world
    c.Property("Fov", &CameraModule::Fov, &CameraModule::SetFov);  // vertical, in degrees
    c.Property("ParentPos", &CameraModule::ParentPos, &CameraModule::SetParentPos);  // the rig's position, in the world
    c.Property("ParentRot", &CameraModule::ParentRot, &CameraModule::SetParentRot);  // the rig's rotation, relative to its own parent
    c.Property("ParentScale", &CameraModule::ParentScale, &CameraModule::SetParentScale);  // the rig's scale; changes at once
    c.Property("ParentPosOffset", &CameraModule::ParentPosOffset, &CameraModule::SetParentPosOffset);
    c.Property("RotOffset", &CameraModule::RotOffset, &CameraModule::SetRotOffset);  // turns the camera further, about its own axes
    c.Property("FovOffset", &CameraModule::FovOffset, &CameraModule::SetFovOffset);  // added to Fov
    c.Variable("Enable", &CameraModule::Enable);
    c.Function("GetFinalRot", &CameraModule::GetFinalRot);
    c.Function("SaveFov", &CameraModule::SaveFov);
    c.Function("LoadFov", &CameraModule::LoadFov);  // returns what SaveFov remembered, without setting Fov
    c.Function("ActiveCamera", &CameraModule::ActiveCamera);
    c.Function("CreateBlackCamera", &CameraModule::CreateBlackCamera);
    c.Function("ShowBlackCamera", &CameraModule::ShowBlackCamera);  // shows or hides what CreateBlackCamera has made
    c.Function("OnStart", &CameraModule::OnStart);
    c.Function("OnLateUpdate", &CameraModule::OnLateUpdate);  // places the camera now; the game manager also calls this once a frame
});
