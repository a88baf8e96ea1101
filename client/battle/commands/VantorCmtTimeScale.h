#pragma once

#include "client/battle/commands/VantorCmtBase.h"

// Slows the whole game down for a moment, or speeds it up: from the speed that scripts gave to the game manager's SetTimeScale to
// TimeScaleRate times that speed, and back. For a pause of the battle, the command sets the time scale to 1. If scripts have stopped game
// time with SetTimeScale(0), it stays stopped.
//
// All its seconds are game time: each lasts longer while the game is slow.
class VantorCmtTimeScale final : public VantorCmtBase {
public:
    void Stop(bool immediately) override;
    void Play() override;
    void OnPause(bool pause) override;

    void OnFrame() override;

private:
    static const Class<VantorCmtTimeScale> s_Class;

    float TimeScaleRate = 0;  // 0.2 is five times slower. With 0 or less, the speed stays as it is, and an error is logged
    float FirstTime = 0;      // seconds until the game has the speed of TimeScaleRate
    float ThirdTime = 0;      // seconds at the end in which the game returns to its normal speed

    float ElapsedTime = 0;
    float m_SavedTimeScale = 0;  // the time scale before the pause
};
