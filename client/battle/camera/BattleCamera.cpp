#include "client/battle/camera/BattleCamera.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/camera/CamCfg.h"
#include "client/camera/CameraModule.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void BattleCamera::CameraLook(Transform* target, bool forEvolution, bool immediately) {
    m_Target = target;
    m_TargetActor = m_Target->GetSceneObject().GetComponentInParent<VantorActorCtrl>(true);
    m_TargetTurn = m_TargetActor ? m_TargetActor->Turn() : 0;
    const CamCfg* const own = m_Target->GetSceneObject().GetComponent<CamCfg>();
    if (own && !forEvolution) {
        m_VectorOffset = own->offset_config;
        m_VectorSmooth = own->vectorSmooth;
        m_RotationSmooth = own->rotationSmooth;
        m_RotationOffset = m_TargetOffset = {};
    } else {
        const offset_cfg& offset = forEvolution ? PelokinEvolutionOffset_ : PelokinDefaultOffset_;
        m_VectorOffset = offset.vectorOffset;
        m_VectorSmooth = offset.vectorSmooth;
        m_RotationSmooth = offset.rotationSmooth;
        m_RotationOffset = offset.rotationOffset;
        m_TargetOffset = PlayerTargetOffset;
    }
    if (m_RotationSmooth == 0)
        m_RotationSmooth = 0.01f;
    if (immediately)
        CameraLookNow();
}

void BattleCamera::CameraLookNow() {
    CameraModule* const hub = Hub();
    if (!hub)
        return;
    const Pose pose = TargetPose();
    hub->SetPos(pose.Eye);
    hub->SetRot(Quaternion::Look(pose.LookPoint - hub->Pos()));
    m_Velocity = {};
    hub->OnLateUpdate();
}

void BattleCamera::OnLateFrame() {
    DrawMarks();
    CameraModule* const hub = Hub();
    if (!hub || !IsTargetThere())
        return;
    const float seconds = Clock::DeltaTime();
    const Pose pose = TargetPose();
    hub->SetPos(SmoothDamp(hub->Pos(), pose.Eye, m_Velocity, m_VectorSmooth, seconds));
    hub->SetRot(Lerp(hub->Rot(), Quaternion::Look(pose.LookPoint - pose.Eye), seconds / m_RotationSmooth));
}

// False once the target's model went back to its pool and is used for another character, who may be far away.
bool BattleCamera::IsTargetThere() const { return m_Target && !(m_TargetActor && m_TargetActor->IsSomebodyElse(m_TargetTurn)); }

BattleCamera::Pose BattleCamera::TargetPose() const {
    const Quaternion rotation = Quaternion::Euler(m_Target->LocalEulerAngles() + m_RotationOffset);
    const float depth = m_TargetActor ? m_TargetActor->Depth() : 0;  // how far a hidden character is below its place
    const Vector3 lookPoint = m_Target->Position() + Vector3::Up * depth + m_Target->Rotation() * m_TargetOffset;
    return {lookPoint - rotation * m_VectorOffset, lookPoint};
}

CameraModule* BattleCamera::Hub() {
    if (!CamModule)
        CamModule = CameraModule::Instance();
    return CamModule.get();
}

// Draws PelokinEvolutionOffset_ for scene editors, as a line that begins at this object.
void BattleCamera::DrawMarks() const {
    const Color blue{0, 0, 1, 1};
    const Vector3 place = GetTransform().Position();
    const Quaternion rotation = Quaternion::Euler(GetTransform().LocalEulerAngles() + PelokinEvolutionOffset_.rotationOffset);
    const Vector3 point = place + rotation * PelokinEvolutionOffset_.vectorOffset;
    EditorOverlay::DrawSphere(point, 0.5f, blue);
    EditorOverlay::DrawLine(place, point, blue);
}

const Class<BattleCamera> BattleCamera::s_Class("BattleCamera", [](Builder<BattleCamera>& c) {
    c.Base<Behaviour>();
    c.LateOrder(-150);  // after the scripts, before the game manager gives the camera its place
    // Where the camera is, seen from a monster that it follows.
    c.Saved("PelokinDefaultOffset_", &BattleCamera::PelokinDefaultOffset_);
    // Where the camera is, seen from a monster that evolves.
    c.Saved("PelokinEvolutionOffset_", &BattleCamera::PelokinEvolutionOffset_);
    c.Saved("PlayerTargetOffset", &BattleCamera::PlayerTargetOffset);
});
