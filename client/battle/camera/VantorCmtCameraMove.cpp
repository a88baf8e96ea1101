/*
 * Takes the main camera for a timeline command, times the move and gives the camera back
 * afterwards. Play saves the pose in Origin, calls the subclass's Begin and switches the
 * BattleCamera off; OnFrame calls Move, and GiveBack calls PutBack. Commands may overlap, so the
 * static s_AtOnce and s_BeforeAll keep the pose from before the first of them.
 */
#include "client/battle/camera/VantorCmtCameraMove.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "client/battle/camera/BattleCamera.h"
#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

void VantorCmtCameraMove::Init(VantorCmtTimeLineCtrl& ctrl) {
    VantorCmtBase::Init(ctrl);
    ElapsedTime = 0;
}

void VantorCmtCameraMove::Play() {
    VantorCmtBase::Play();
    const auto hub = CameraModule::Instance();
    Camera* const camera = hub ? hub->GetCamera() : nullptr;
    if (!camera)
        return;
    if (!camera->GetTransform().Parent())
        Log::Error("[VantorCmtCameraAnim]no camera parent node");
    Origin = {EyePos(*hub), hub->ParentPos(), hub->Rot(), hub->ParentRot()};
    // No command has the camera yet, so this pose is the one to return to after all commands that
    // overlap from here on.
    if (!IsLed(*camera)) {
        s_AtOnce.clear();
        s_BeforeAll = Origin;
    }
    s_AtOnce.emplace_back(this);
    Begin(*hub, *camera);
    // Has to be set before LetBattleCameraFollow, which finds the BattleCamera through it.
    m_Camera = camera;
    LetBattleCameraFollow(false);
}

// With the camera at height 10 and a shake of 0.5, this gives 9.5. SetEyePos adds the shake of its
// own moment, so an old offset doesn't get into a saved pose.
Vector3 VantorCmtCameraMove::EyePos(CameraModule& hub) { return hub.Pos() - hub.Shake(); }

void VantorCmtCameraMove::SetEyePos(CameraModule& hub, const Vector3& place) { hub.SetPos(place + hub.Shake()); }

void VantorCmtCameraMove::Stop(bool immediately) {
    VantorCmtBase::Stop(immediately);
    GiveBack();
}

bool VantorCmtCameraMove::IsLed(const Camera& camera) {
    return std::ranges::any_of(s_AtOnce, [&camera](const auto& command) { return command && command->m_Camera.Get() == &camera; });
}

void VantorCmtCameraMove::GiveBack() {
    const auto hub = Hub();
    if (hub) {
        PutBack(*hub);
        if (IsPause()) {  // the BattleCamera has moved the camera meanwhile
            SetEyePos(*hub, Origin.Pos);
            hub->SetRot(Origin.Rot);
        }
    } else if (m_Camera) {
        PutBackLeftCamera();
    }
    LetBattleCameraFollow(true);
    m_Camera = nullptr;
    // For example, A moves the camera from 0 to 4, and B begins there with Origin 4. A ends and
    // puts it at 0, B ends and puts it at 4, and this step returns it to 0.
    if (hub && s_AtOnce.size() > 1 && !IsLed(*hub->GetCamera())) {
        hub->SetParentPos(s_BeforeAll.ParentPos);
        hub->SetParentRot(s_BeforeAll.ParentRot);
        hub->OnLateUpdate();
        SetEyePos(*hub, s_BeforeAll.Pos);
        hub->SetRot(s_BeforeAll.Rot);
    }
}

// Puts back a camera that isn't the main one any more: the player has left its scene, and may come again.
void VantorCmtCameraMove::PutBackLeftCamera() const {
    Transform& eye = m_Camera->GetTransform();
    // The rig comes first, because moving it takes the camera along.
    if (Transform* const rig = eye.Parent()) {
        rig->SetPosition(Origin.ParentPos);
        rig->SetLocalRotation(Origin.ParentRot);
        rig->SetLocalScale({1, 1, 1});
    }
    eye.SetPosition(Origin.Pos);
    eye.SetRotation(Origin.Rot);
}

void VantorCmtCameraMove::OnPause(bool pause) {
    // A second call for the same pause would replace the saved pose with the one that the
    // BattleCamera has set meanwhile.
    if (pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    if (const auto hub = Hub()) {
        hub->OnLateUpdate();  // moves the camera along if its rig was moved in this frame
        if (pause) {
            m_PausedPos = EyePos(*hub);
            m_PausedRot = hub->Rot();
        } else {
            SetEyePos(*hub, m_PausedPos);
            hub->SetRot(m_PausedRot);
        }
    }
    LetBattleCameraFollow(pause);
}

void VantorCmtCameraMove::OnFrame() {
    if (!IsPlaying() || IsPause())
        return;
    if (const auto hub = Hub())
        Move(*hub);
    ElapsedTime += Clock::DeltaTime();
}

std::shared_ptr<CameraModule> VantorCmtCameraMove::Hub() const { return CameraModule::InstanceFor(m_Camera); }

void VantorCmtCameraMove::LetBattleCameraFollow(bool on) const {
    if (auto* const follower = m_Camera ? m_Camera->GetSceneObject().GetComponent<BattleCamera>() : nullptr)
        follower->SetEnabled(on);
}

std::optional<float> VantorCmtCameraMove::PartOfWay() const {
    // With Start 0, End 5, FirstTime 1 and ThirdTime 2, TimeOfReturn is 3: the result is 0.5 after
    // 0.5 seconds, 1 after 2 seconds and 0.5 again after 4. The checks for 0 prevent a division by
    // 0 where a way takes no time.
    if (FirstTime != 0 && ElapsedTime <= FirstTime)
        return ElapsedTime / FirstTime;
    if (FirstTime < ElapsedTime && ElapsedTime < TimeOfReturn())
        return 1.0f;
    if (ThirdTime != 0 && ElapsedTime > TimeOfReturn())
        return 1 - (ElapsedTime - TimeOfReturn()) / ThirdTime;
    return std::nullopt;
}

const Ref<VantorActorCtrl>& VantorCmtCameraMove::Target() const { return TimeLineCtrl->TargetActor ? TargetCtrl : OwnerCtrl; }

const Class<VantorCmtCameraMove> VantorCmtCameraMove::s_Class("VantorCmtCameraMove", [](Builder<VantorCmtCameraMove>& c) {
    c.Base<VantorCmtBase>();
    c.Saved("FirstTime", &VantorCmtCameraMove::FirstTime);
    c.Saved("ThirdTime", &VantorCmtCameraMove::ThirdTime);
});
