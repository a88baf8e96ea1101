#include "client/scripting/timers/ScriptTimer.h"

#include "engine/log/ScriptError.h"

std::uint64_t ScriptTimer::Register(std::uint64_t frame) {
    dueFrames.insert(frame);
    return frame;
}

// Scripts may give any number. With one that leads to a frame below 0, the call never comes.
std::uint64_t ScriptTimer::RegisterAfter(std::int32_t frames) {
    const std::uint32_t frame = static_cast<std::uint32_t>(logicFrame) + static_cast<std::uint32_t>(frames);
    return Register(static_cast<std::uint64_t>(static_cast<std::int32_t>(frame)));
}

void ScriptTimer::CountStep(std::uint64_t count) {
    constexpr std::uint64_t Interval = 3;
    if (count - lastStepFixedFrame < Interval)
        return;
    lastStepFixedFrame += Interval;
    ++logicFrame;
    // The callback may add frames that are due at once, and clear all of them. Afterwards, the frame that it was called for is removed,
    // and earlier ones wait for the next logic frame: else two calls that add each other would never end.
    for (auto next = dueFrames.begin(); next != dueFrames.end() && *next <= static_cast<std::uint64_t>(logicFrame);) {
        const std::uint64_t due = *next;
        FireFrame(due);
        dueFrames.erase(due);
        next = dueFrames.upper_bound(due);
    }
}

void ScriptTimer::FireFrame(std::uint64_t frame) const {
    try {
        onTimeCallback(static_cast<double>(frame), isScalable);
    } catch (const std::exception& error) {
        LogException(error, "in a script timer");
    }
}
