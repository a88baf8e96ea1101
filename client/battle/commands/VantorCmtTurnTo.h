#pragma once

#include "client/battle/commands/VantorCmtMotion.h"
#include "engine/math/Quaternion.h"

#include <optional>

// The owner turns to the target, and back in the end.
class VantorCmtTurnTo final : public VantorCmtMotion {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Play() override;

private:
    static const Class<VantorCmtTurnTo> s_Class;

    void Step(Transform& owner, float seconds) override;
    void Finish(Transform& owner) override;

    float FirstTime = 0;  // seconds in which the owner turns to the target
    float ThirdTime = 0;  // seconds in which the owner turns back, at the end of the command

    std::optional<Quaternion> StartRot;  // null until the owner begins to turn
    Quaternion TargetRot;
};
