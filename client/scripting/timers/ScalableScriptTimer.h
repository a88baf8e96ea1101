#pragma once

#include "client/scripting/timers/ScriptTimer.h"

// Counts game time: faster, slower and halted with it.
class ScalableScriptTimer final : public ScriptTimer {
public:
    ScalableScriptTimer() : ScriptTimer(true) {}

    std::int32_t GetBattleLogicFrame() const { return logicFrame; }
    void OnScaledFixedUpdate(std::uint64_t count) override { CountStep(count); }
};
