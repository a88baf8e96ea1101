#pragma once

#include "client/battle/commands/VantorCmtBase.h"

// The BattleCamera follows the owner, and then goes to the view "Node3_SelfRangeAttack".
class VantorCmtCameraFollow final : public VantorCmtBase {
public:
    void Stop(bool immediately) override;
    void Play() override;
    void OnPause(bool pause) override;

private:
    static const Class<VantorCmtCameraFollow> s_Class;

    void LookAtOwner() const;
};
