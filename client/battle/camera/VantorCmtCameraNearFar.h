#pragma once

#include "client/battle/camera/VantorCmtCameraMove.h"

// Brings the camera closer or further away, and back. It also moves the camera sideways, so that owner and target are
// on either side of the picture's middle.
class VantorCmtCameraNearFar final : public VantorCmtCameraMove {
protected:
    void Begin(CameraModule& hub, Camera& camera) override;
    void Move(CameraModule& hub) override;
    void PutBack(CameraModule& hub) override;

private:
    static const Class<VantorCmtCameraNearFar> s_Class;

    float OffsetY = 0;   // how far the camera moves upwards, in its own directions
    float Distance = 0;  // how far the camera moves forwards
    Vector3 NearPos;
};
