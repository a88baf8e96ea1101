#pragma once

#include "client/battle/camera/VantorCmtCameraMove.h"

// Brings the camera closer or further away, and back. Meanwhile, it has owner and target on either side of the picture's middle.
class VantorCmtCameraNearFar final : public VantorCmtCameraMove {
protected:
    void Begin(CameraModule& hub, Camera& camera) override;
    void Move(CameraModule& hub) override;
    void PutBack(CameraModule& hub) override;

private:
    static const Class<VantorCmtCameraNearFar> s_Class;

    float OffsetY = 0;   // upwards, as the camera is turned
    float Distance = 0;  // forwards
    Vector3 NearPos;
};
