#pragma once

#include "client/framework/GameModule.h"
#include "engine/script/Callback.h"

#include <cstdint>
#include <memory>
#include <vector>

// The clock of the timelines: 30 times a second of game time, it calls the functions that were registered, in that order.
class TimelineModule final : public GameModule {
public:
    TimelineModule();

    static std::shared_ptr<TimelineModule> Create();  // for the game manager, who drives it
    static std::shared_ptr<TimelineModule> Instance() { return s_Instance.lock(); }  // null before the start

    // A function that is registered twice is called twice, until it is unregistered twice. Within a tick, both only take effect after it.
    void RegisterUpdate(const Callback<void()>& update);
    void UnRegisterUpdate(const Callback<void()>& update);

    void OnScaledFixedUpdate(std::uint64_t count) override;

private:
    void Remove(const Callback<void()>& update);

    static inline std::weak_ptr<TimelineModule> s_Instance;

    std::uint64_t PrevFrame = 0;  // steps that have become ticks
    std::vector<Callback<void()>> UpdateList;
    std::vector<Callback<void()>> RemoveList;  // waits for the end of the tick
    bool IsUpdating = false;
};
