#pragma once

#include "client/battle/camera/VantorCmtCameraMove.h"

// Moves the camera's rig, its parent object, to the timeline's owner or target, or to the middle of their side, and back. The camera keeps
// its place relative to the rig, and so sees each of these places from the same distance and direction.
class VantorCmtCameraFocus final : public VantorCmtCameraMove {
public:
    enum class CameraTargetPos : int { SELF = 0, TARGET = 1, SELF_CENTER = 2, TARGET_CENTER = 3 };

protected:
    void Begin(CameraModule& hub, Camera& camera) override;
    void Move(CameraModule& hub) override;
    void PutBack(CameraModule& hub) override;

private:
    static const Class<VantorCmtCameraFocus> s_Class;

    Vector3 FindFocus() const;

    CameraTargetPos TargetPos = CameraTargetPos::SELF;
    Vector3 FocusPos;  // where the camera's rig goes
};
