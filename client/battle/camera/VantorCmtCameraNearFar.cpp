/*
 * Shifts the camera itself, not its rig, to a point that Begin works out once, and back again by
 * PartOfWay.
 */
#include "client/battle/camera/VantorCmtCameraNearFar.h"

#include "client/actors/VantorActorCtrl.h"
#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void VantorCmtCameraNearFar::Begin(CameraModule& hub, Camera& camera) {
    const Transform& eye = camera.GetTransform();
    // Half of this sum is the sideways place of the middle between the two. With the owner at x -1
    // and the target at x 5, the camera moves by 2 along its x axis, which leaves them at -3 and
    // 3.
    const float aside = eye.InverseTransformPoint(PlaceOf(OwnerCtrl->GetSceneObject())).x +
                        eye.InverseTransformPoint(PlaceOf(Target()->GetSceneObject())).x;
    NearPos = EyePos(hub) + hub.Rot() * Vector3(aside / 2, OffsetY, Distance);
}

void VantorCmtCameraNearFar::Move(CameraModule& hub) {
    if (const auto part = PartOfWay())
        SetEyePos(hub, Lerp(Origin.Pos, NearPos, *part));
}

void VantorCmtCameraNearFar::PutBack(CameraModule& hub) { SetEyePos(hub, Origin.Pos); }

const Class<VantorCmtCameraNearFar> VantorCmtCameraNearFar::s_Class("VantorCmtCameraNearFar", [](Builder<VantorCmtCameraNearFar>& c) {
    c.Base<VantorCmtCameraMove>();
    c.Saved("OffsetY", &VantorCmtCameraNearFar::OffsetY);
    c.Saved("Distance", &VantorCmtCameraNearFar::Distance);
});
