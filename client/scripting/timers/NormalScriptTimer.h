#pragma once

#include "client/scripting/timers/ScriptTimer.h"

// Counts real time: goes on while the game stands still.
class NormalScriptTimer final : public ScriptTimer {
public:
    NormalScriptTimer() : ScriptTimer(false) {}

    std::int32_t GetLogicFrame() const { return logicFrame; }
    void OnUnscaledFixedUpdate(std::uint64_t count) override { CountStep(count); }
};
