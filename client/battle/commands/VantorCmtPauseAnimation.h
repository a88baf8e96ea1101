#pragma once

#include "client/battle/commands/VantorCmtBase.h"

// The owner stands still, as if frozen.
class VantorCmtPauseAnimation final : public VantorCmtBase {
public:
    void Show(bool visible) override;  // the owner moves while the timeline is hidden
    void Stop(bool immediately) override;
    void Play() override;

private:
    static const Class<VantorCmtPauseAnimation> s_Class;
};
