/*
 * Plays an animation clip on the main camera, inside a rig (the camera's parent object) that is
 * placed, turned and scaled to suit the characters. Play claims the camera from CameraModule, then
 * the base class saves the pose and calls Begin, which sets up the rig and starts the clip. The
 * end runs through OnCameraAnimEnd, the callback given to StartCameraAnim, which drops the clip
 * before GiveBack and PutBack restore the pose.
 */
#include "client/battle/camera/VantorCmtCameraAnim.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "client/battle/VantorBattleFormation.h"
#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/model/Animation.h"
#include "engine/model/AnimationClip.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

constexpr const char* ClipName = "CameraAnim";

}  // namespace

void VantorCmtCameraAnim::Play() {
    const auto hub = CameraModule::Instance();
    if (!hub || !m_kAnimClip || TimeLineCtrl->CameraMode() == CameraAnimMode::SKIP)
        return;
    // Has to come before the base class's Play, which saves Origin: otherwise Origin would be a
    // pose from the middle of the other clip, and PutBack would return the camera there.
    hub->StartCameraAnim(Id(), {this, &VantorCmtCameraAnim::OnCameraAnimEnd});  // ends another one, which puts the camera back first
    VantorCmtCameraMove::Play();
}

void VantorCmtCameraAnim::Begin(CameraModule& hub, Camera& camera) {
    const float side = IsMirrored() ? -1.0f : 1.0f, size = OwnerCtrl->GetTransform().LocalScale().x;
    // Yaw -90 turns the clip's x to the character's front and its z to the left. Mirrored, yaw 90
    // turns x to the back and z to the right, and the scale of -1 along x brings x to the front
    // again. With an owner of scale 1.5, 2 units in the clip become 3 in the battle.
    PlaceRig(hub, -90 * side);
    hub.SetParentScale(Vector3(side, 1, 1) * size);
    hub.Enable = false;
    CamAnimation = camera.GetSceneObject().GetOrAddComponent<Animation>();
    CamAnimation->AddClip(m_kAnimClip.Get(), ClipName);
    CamAnimation->Play(ClipName);
    m_kAnimClip->Sample(camera.GetSceneObject(), 0);  // shows its beginning at once, as clips may have been updated in this frame already
}

bool VantorCmtCameraAnim::IsMirrored() const {
    return MirrorCamera && OwnerCtrl->ForceID != 1 && TimeLineCtrl->PlayMode() == PlayTimeLineMode::DEFAULT_MODE;
}

void VantorCmtCameraAnim::PlaceRig(CameraModule& hub, float yaw) {
    const auto standOn = [&hub, yaw](const VantorActorCtrl& actor, const Quaternion& turn = Quaternion::Identity) {
        hub.SetParentPos(PlaceOf(actor.GetSceneObject()));
        hub.SetParentRot(turn * actor.GetTransform().Rotation() * Quaternion::Euler(0, yaw, 0));
    };
    switch (StartPos) {
    case CameraStartPos::SELF: {
        const Vector3 toTarget = PlaceOf(Target()->GetSceneObject()) - PlaceOf(OwnerCtrl->GetSceneObject());
        standOn(*OwnerCtrl, TurnTo(toTarget, OwnerCtrl->GetTransform().Forward()));
        MoveFromPos = hub.ParentPos();
        MoveToPos = MoveFromPos + GetApproachOffset(toTarget);
        break;
    }
    case CameraStartPos::SELF_NO_ROTATE: standOn(*OwnerCtrl); break;
    case CameraStartPos::TARGET: standOn(*Target()); break;
    case CameraStartPos::SELF_CENTER: hub.SetParentPos(VantorBattleFormation::GetFormationCenterPos(OwnerCtrl->ForceID)); break;
    case CameraStartPos::TARGET_CENTER: hub.SetParentPos(VantorBattleFormation::GetFormationCenterPos(Target()->ForceID)); break;
    }
}

Vector3 VantorCmtCameraAnim::GetApproachOffset(const Vector3& toTarget) {
    // With a DefaultDis of 6 and a target 10 units away, the rig goes 4 units towards it. At 6
    // units or less, it stays where it is.
    const float further = toTarget.Length() - VantorBattleFormation::DefaultDis();
    return further > 0 ? toTarget.Normalized() * further : Vector3();
}

void VantorCmtCameraAnim::Move(CameraModule& hub) {
    // The strict comparisons also keep the divisor above 0. From TimeOfReturn on, the rig stays
    // where it has got to until PutBack.
    if (StartPos == CameraStartPos::SELF && FirstTime < ElapsedTime && ElapsedTime < TimeOfReturn())
        hub.SetParentPos(Lerp(MoveFromPos, MoveToPos, (ElapsedTime - FirstTime) / (TimeOfReturn() - FirstTime)));
}

void VantorCmtCameraAnim::Stop(bool immediately) {
    // Passes over VantorCmtCameraMove::Stop, because giving the camera back is the work of
    // OnCameraAnimEnd.
    VantorCmtBase::Stop(immediately);
    if (const auto hub = CameraModule::Instance())
        hub->StopCameraAnim(Id());
}

void VantorCmtCameraAnim::OnCameraAnimEnd() {
    if (CamAnimation)
        CamAnimation->RemoveClip(ClipName);
    if (const auto hub = CameraModule::Instance())
        hub->Enable = true;  // for whichever camera is the main one by now
    GiveBack();
}

void VantorCmtCameraAnim::PutBack(CameraModule& hub) {
    hub.SetParentScale({1, 1, 1});
    hub.SetParentPos(Origin.ParentPos);
    hub.SetParentRot(Origin.ParentRot);
    // The camera's own position is set after this, since a moved rig takes the camera along.
    hub.OnLateUpdate();
    SetEyePos(hub, Origin.Pos);
}

void VantorCmtCameraAnim::OnPause(bool pause) {
    if (pause == IsPause())
        return;
    VantorCmtBase::OnPause(pause);
    const auto hub = Hub();
    if (!hub)
        return;  // this command doesn't move the main camera now
    // Freezes the clip where it is and leaves the BattleCamera off, so there is no pose to save as
    // in the base class.
    if (AnimationState* const state = CamAnimation ? CamAnimation->GetState(ClipName) : nullptr) {
        state->Speed = pause ? 0 : 1;
    } else {
        hub->Enable = pause;
        LetBattleCameraFollow(pause);
    }
}

static const Class<VantorCmtCameraAnim::CameraStartPos> s_CameraStartPos("VantorCmtCameraAnim.CameraStartPos");

const Class<VantorCmtCameraAnim> VantorCmtCameraAnim::s_Class("VantorCmtCameraAnim", [](Builder<VantorCmtCameraAnim>& c) {
    c.Base<VantorCmtCameraMove>();
    c.Saved("StartPos", &VantorCmtCameraAnim::StartPos);
    c.Saved("m_kAnimClip", &VantorCmtCameraAnim::m_kAnimClip);
    c.Saved("MirrorCamera", &VantorCmtCameraAnim::MirrorCamera);
});
