#pragma once

#include "client/framework/GameModule.h"
#include "engine/script/Callback.h"

#include <cstdint>
#include <set>

// Wakes the scripts at moments that they count in logic frames, three steps of the game manager each.
class ScriptTimer : public GameModule {
public:
    // One function for both timers. It gets the number of the frame, and whether that was one of game time.
    static void RegisterOnTimeCallback(Callback<void(double, bool)> callback) { onTimeCallback = std::move(callback); }

    // Calls back once in this frame, or in the next one if it is over. Returns the frame's number.
    std::uint64_t Register(std::uint64_t frame);
    std::uint64_t RegisterAfter(std::int32_t frames);
    void Reset() { dueFrames.clear(); }  // cancels all calls; the count goes on

protected:
    explicit ScriptTimer(bool isScalable) : isScalable(isScalable) {}

    void CountStep(std::uint64_t count);

    std::int32_t logicFrame = 0;  // the latest one

private:
    static inline Callback<void(double, bool)> onTimeCallback;

    void FireFrame(std::uint64_t frame) const;

    const bool isScalable;
    std::uint64_t lastStepFixedFrame = 0;
    std::set<std::uint64_t> dueFrames;
};
