#pragma once

#include "client/actors/VantorActorCtrl.h"
#include "client/battle/camera/VantorCmtCameraMove.h"

// Turns the camera, and back. It turns where it stands, or goes round somebody at whom it looks.
class VantorCmtCameraRotate final : public VantorCmtCameraMove {
public:
    // ROTATE_TO turns to the angles of m_kRotate, ROTATE_BY turns by them about the world's axes, and ROTATE_TO_TARGET turns to the
    // side until the target is straight ahead.
    enum class CameraRotateType : int { ROTATE_TO = 0, ROTATE_BY = 1, ROTATE_TO_TARGET = 2 };
    enum class RotationAxisType : int { Camera = 0, Self = 1, Target = 2 };

protected:
    void Begin(CameraModule& hub, Camera& camera) override;
    void Move(CameraModule& hub) override;
    void PutBack(CameraModule& hub) override;

private:
    static const Class<VantorCmtCameraRotate> s_Class;

    Quaternion FindTargetRot(const Camera& camera) const;
    Quaternion GetRotationAt(float time) const;
    const Vector3& PivotPos();

    CameraRotateType RotateType = CameraRotateType::ROTATE_TO;
    Vector3 m_kRotate;
    RotationAxisType m_eRotationAxis = RotationAxisType::Camera;
    RootType m_eEffectNode = RootType::ROOT;  // the part of the model that the camera goes round

    Quaternion TargetRot;
    Vector3 m_PivotPos;
    float OrbitRadius = 0;
};
