#pragma once

#include "client/framework/GameModule.h"
#include "engine/script/Callback.h"

#include <cstdint>
#include <memory>
#include <vector>

// The clock of the cut-scenes: 30 times a second of game time it calls everybody who registered, in that order.
class TimelineModule final : public GameModule {
public:
    TimelineModule();

    static std::shared_ptr<TimelineModule> Create();  // for the game manager, who drives it
    static std::shared_ptr<TimelineModule> Instance() { return s_Instance.lock(); }  // that one; none before the start

    // The same one twice is called twice, until it is taken back twice. During a tick both take effect after it.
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
