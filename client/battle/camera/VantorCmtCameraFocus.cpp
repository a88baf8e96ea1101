/*
 * Slides the camera's rig to a character or to the middle of a side, and back, with the timing of
 * the base class. Begin picks the destination once, Move blends from Origin towards it by
 * PartOfWay, and PutBack restores the rig.
 */
#include "client/battle/camera/VantorCmtCameraFocus.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/VantorBattleFormation.h"
#include "client/camera/CameraModule.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

// The place is read only here, so the rig doesn't follow a character that walks on during the
// command.
void VantorCmtCameraFocus::Begin(CameraModule& hub, Camera& camera) { FocusPos = FindFocus(); }

Vector3 VantorCmtCameraFocus::FindFocus() const {
    switch (TargetPos) {
    case CameraTargetPos::SELF: return PlaceOf(OwnerCtrl->GetSceneObject());
    case CameraTargetPos::TARGET: return PlaceOf(Target()->GetSceneObject());
    case CameraTargetPos::SELF_CENTER: return VantorBattleFormation::GetFormationCenterPos(OwnerCtrl->ForceID);
    case CameraTargetPos::TARGET_CENTER: return VantorBattleFormation::GetFormationCenterPos(Target()->ForceID);
    }
    // Reached with a saved number that matches no case: start and destination are then the same,
    // and the rig stands still.
    return Origin.ParentPos;
}

void VantorCmtCameraFocus::Move(CameraModule& hub) {
    if (const auto part = PartOfWay())
        hub.SetParentPos(Lerp(Origin.ParentPos, FocusPos, *part));
}

void VantorCmtCameraFocus::PutBack(CameraModule& hub) {
    hub.SetParentPos(Origin.ParentPos);
    hub.OnLateUpdate();  // moves the camera now: the next command may begin in this frame, and asks where it is
}

static const Class<VantorCmtCameraFocus::CameraTargetPos> s_CameraTargetPos("VantorCmtCameraFocus.CameraTargetPos");

const Class<VantorCmtCameraFocus> VantorCmtCameraFocus::s_Class("VantorCmtCameraFocus", [](Builder<VantorCmtCameraFocus>& c) {
    c.Base<VantorCmtCameraMove>();
    c.Saved("TargetPos", &VantorCmtCameraFocus::TargetPos);
});
