#pragma once

#include "client/scripting/timers/ScriptTimer.h"

// Calls scripts by game time, which can be scaled and paused.
class ScalableScriptTimer final : public ScriptTimer {
public:
    ScalableScriptTimer() : ScriptTimer(true) {}

    std::int32_t GetBattleLogicFrame() const { return logicFrame; }
    void OnScaledFixedUpdate(std::uint64_t count) override { CountStep(count); }
};
