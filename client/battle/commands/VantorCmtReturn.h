#pragma once

#include "client/battle/commands/VantorCmtLinearMove.h"

// The owner goes back to where he stood when the timeline began.
class VantorCmtReturn final : public VantorCmtLinearMove {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Play() override;

private:
    static const Class<VantorCmtReturn> s_Class;
};
