#pragma once

#include "client/battle/commands/VantorCmtMotion.h"
#include "engine/math/Quaternion.h"

// The owner spins round, and in the end looks where they looked when the timeline began.
class VantorCmtRotate final : public VantorCmtMotion {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;

private:
    static const Class<VantorCmtRotate> s_Class;

    void Step(Transform& owner, float seconds) override;
    void Finish(Transform& owner) override;

    float RotateSpeed = 180;  // degrees a second
    float Acceleration = 90;  // added to RotateSpeed in each second

    Quaternion StartRotation;
};
