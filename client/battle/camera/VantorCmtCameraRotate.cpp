/*
 * Turns the camera on the spot or swings it round a character, out to TargetRot and back to
 * Origin.Rot. Begin fixes the target rotation and, for a swing, the distance to the pivot. In each
 * frame, Move takes a rotation from GetRotationAt and either sets it or derives the camera's place
 * from it. The pivot is looked up anew each time, so a swing goes along with a character that
 * moves.
 */
#include "client/battle/camera/VantorCmtCameraRotate.h"

#include "client/camera/CameraModule.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void VantorCmtCameraRotate::Begin(CameraModule& hub, Camera& camera) {
    TargetRot = FindTargetRot(camera);
    if (m_eRotationAxis != RotationAxisType::Camera)
        OrbitRadius = (EyePos(hub) - PivotPos()).Length();
}

Quaternion VantorCmtCameraRotate::FindTargetRot(const Camera& camera) const {
    switch (RotateType) {
    case CameraRotateType::ROTATE_TO: return Quaternion::Euler(m_kRotate);
    case CameraRotateType::ROTATE_BY: return Quaternion::Euler(m_kRotate) * Origin.Rot;
    case CameraRotateType::ROTATE_TO_TARGET: {
        const Transform& eye = camera.GetTransform();
        return TurnRoundTo(PlaceOf(Target()->GetSceneObject()) - eye.Position(), eye.Forward()) * Origin.Rot;
    }
    }
    return TargetRot;
}

// Returns the point that the camera goes round, which moves with the model. Once the character was destroyed or is used
// for somebody else, the point stays where it was.
const Vector3& VantorCmtCameraRotate::PivotPos() {
    const Ref<VantorActorCtrl>& actor = m_eRotationAxis == RotationAxisType::Self ? OwnerCtrl : Target();
    if (!actor || IsSomebodyElse(*actor))
        return m_PivotPos;
    const SceneObject* const node = actor->GetRoot(m_eEffectNode);
    // If GetRoot finds no such part, the character's own place serves as the pivot.
    m_PivotPos = PlaceOf(node ? *node : actor->GetSceneObject());
    return m_PivotPos;
}

Quaternion VantorCmtCameraRotate::GetRotationAt(float time) const {
    // Checked first, so the way back wins if it overlaps with the way there. With Start 0, End 4
    // and both times 1, the rotation is half way at 0.5 seconds, TargetRot from 1 to 3, and half
    // way back at 3.5. A ThirdTime of 0 gives Origin.Rot at once.
    if (time >= TimeOfReturn())
        return Lerp(TargetRot, Origin.Rot, ThirdTime == 0 ? 1 : (time - TimeOfReturn()) / ThirdTime);
    if (time >= FirstTime)
        return TargetRot;
    // FirstTime is greater than `time` here, and so can't be 0.
    return Lerp(Origin.Rot, TargetRot, time / FirstTime);
}

void VantorCmtCameraRotate::Move(CameraModule& hub) {
    const Quaternion rotation = GetRotationAt(ElapsedTime);
    if (m_eRotationAxis == RotationAxisType::Camera)
        return hub.SetRot(rotation);
    const Vector3& pivot = PivotPos();
    // Puts the camera OrbitRadius behind the pivot, as seen along `rotation`: with a yaw of 90
    // degrees and a radius of 10, it stands at x -10 from the pivot and looks along x.
    SetEyePos(hub, pivot - rotation * Vector3::Forward * OrbitRadius);
    hub.SetRot(Quaternion::Look(pivot - EyePos(hub)));
}

void VantorCmtCameraRotate::PutBack(CameraModule& hub) {
    SetEyePos(hub, Origin.Pos);
    hub.SetRot(Origin.Rot);
}

static const Class<VantorCmtCameraRotate::CameraRotateType> s_CameraRotateType("VantorCmtCameraRotate.CameraRotateType");

static const Class<VantorCmtCameraRotate::RotationAxisType> s_RotationAxisType("VantorCmtCameraRotate.RotationAxisType");

const Class<VantorCmtCameraRotate> VantorCmtCameraRotate::s_Class("VantorCmtCameraRotate", [](Builder<VantorCmtCameraRotate>& c) {
    c.Base<VantorCmtCameraMove>();
    c.Saved("RotateType", &VantorCmtCameraRotate::RotateType);
    c.Saved("m_kRotate", &VantorCmtCameraRotate::m_kRotate);  // degrees
    // Whether the camera turns where it stands, or goes round the timeline's owner or target.
    c.Saved("m_eRotationAxis", &VantorCmtCameraRotate::m_eRotationAxis);
    c.Saved("m_eEffectNode", &VantorCmtCameraRotate::m_eEffectNode);
    c.Variable("Rotate", &VantorCmtCameraRotate::m_kRotate);              // the value of m_kRotate
    c.Variable("RotationAxis", &VantorCmtCameraRotate::m_eRotationAxis);  // the value of m_eRotationAxis
    c.Variable("EffectNode", &VantorCmtCameraRotate::m_eEffectNode);
});
