#pragma once

#include "client/scripting/timers/ScriptTimer.h"

// Calls scripts by real time, which also goes on while game time is paused.
class NormalScriptTimer final : public ScriptTimer {
public:
    NormalScriptTimer() : ScriptTimer(false) {}

    std::int32_t GetLogicFrame() const { return logicFrame; }
    void OnUnscaledFixedUpdate(std::uint64_t count) override { CountStep(count); }
};
