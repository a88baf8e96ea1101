#pragma once

#include "client/framework/GameModule.h"
#include "engine/script/Callback.h"

#include <cstdint>
#include <memory>
#include <vector>

// The clock of the timelines: 30 times in a second of game time, it calls the registered functions, in the order of their registration.
class TimelineModule final : public GameModule {
public:
    TimelineModule();

    static std::shared_ptr<TimelineModule> Create();  // for GameManager, which calls its updates
    static std::shared_ptr<TimelineModule> Instance() { return s_Instance.lock(); }  // null without a game manager

    // A function that is registered twice is called twice in each tick, and has to be unregistered twice. When a registered function
    // calls RegisterUpdate or UnRegisterUpdate, that only takes effect in the next tick.
    void RegisterUpdate(const Callback<void()>& update);
    void UnRegisterUpdate(const Callback<void()>& update);

    void OnScaledFixedUpdate(std::uint64_t count) override;

private:
    void Remove(const Callback<void()>& update);

    static inline std::weak_ptr<TimelineModule> s_Instance;

    std::uint64_t PrevFrame = 0;  // the number of steps for which ticks were made
    std::vector<Callback<void()>> UpdateList;
    std::vector<Callback<void()>> RemoveList;  // unregistered during a tick, and removed after it
    bool IsUpdating = false;
};
