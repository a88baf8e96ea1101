#pragma once

#include "client/battle/commands/VantorCmtLinearMove.h"

// The owner goes back to where they stood when the timeline began.
class VantorCmtReturn final : public VantorCmtLinearMove {
public:
    void Init(VantorCmtTimeLineCtrl& ctrl) override;
    void Play() override;

private:
    static const Class<VantorCmtReturn> s_Class;
};
