#pragma once

#include "client/battle/commands/VantorCmtBase.h"

// Slows the whole game down for a moment, or speeds it up: from the speed that scripts gave to the game manager's SetTimeScale to
// a part of it, and back. In a pause of the battle, the game has its normal speed. Time that scripts have stopped stands still.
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

    float TimeScaleRate = 0;  // 0.2 is five times slower. Has to be above 0, or time would never go on
    float FirstTime = 0;      // seconds until the game has the speed of TimeScaleRate
    float ThirdTime = 0;      // seconds at the end in which the game returns to its speed

    float ElapsedTime = 0;
    float m_SavedTimeScale = 0;  // the time scale before the pause
};
