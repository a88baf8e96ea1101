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

    float FirstTime = 0;  // seconds that he takes to turn there
    float ThirdTime = 0;  // seconds to turn back, which he has done when the command ends

    std::optional<Quaternion> StartRot;  // null until he begins to turn
    Quaternion TargetRot;
};
