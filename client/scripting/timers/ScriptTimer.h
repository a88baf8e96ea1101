#pragma once

#include "client/framework/GameModule.h"
#include "engine/script/Callback.h"

#include <cstdint>
#include <set>

// Calls scripts in the logic frames that they have registered. A logic frame lasts three fixed steps of the game manager.
class ScriptTimer : public GameModule {
public:
    // Sets the function that both timers call. It gets the number of the registered frame, and whether that is a frame of game time.
    static void RegisterOnTimeCallback(Callback<void(double, bool)> callback) { onTimeCallback = std::move(callback); }

    // Requests one call in the logic frame with this number or, if that frame is over, in the next one. Returns the number. During the
    // call for a frame, a request for the same frame is ignored.
    std::uint64_t Register(std::uint64_t frame);
    std::uint64_t RegisterAfter(std::int32_t frames);
    void Reset() { dueFrames.clear(); }  // cancels all calls; the count goes on

protected:
    explicit ScriptTimer(bool isScalable) : isScalable(isScalable) {}

    void CountStep(std::uint64_t count);

    std::int32_t logicFrame = 0;  // the number of the latest logic frame

private:
    static inline Callback<void(double, bool)> onTimeCallback;

    void FireFrame(std::uint64_t frame) const;

    const bool isScalable;
    std::uint64_t lastStepFixedFrame = 0;
    std::set<std::uint64_t> dueFrames;
};
