#include "client/battle/TimelineModule.h"

#include "engine/log/ScriptError.h"

#include <algorithm>

std::shared_ptr<TimelineModule> TimelineModule::Create() {
    const auto module = std::make_shared<TimelineModule>();
    s_Instance = module;
    return module;
}

void TimelineModule::RegisterUpdate(const Callback<void()>& update) {
    if (update)
        UpdateList.push_back(update);
}

void TimelineModule::UnRegisterUpdate(const Callback<void()>& update) {
    if (const auto found = std::ranges::find(UpdateList, update); found != UpdateList.end())
        UpdateList.erase(found);
}

void TimelineModule::OnScaledFixedUpdate(std::uint64_t count) {
    constexpr std::uint64_t Interval = 2;
    if (count - PrevFrame < Interval)
        return;
    PrevFrame += Interval;
    for (const Callback<void()>& update : std::vector(UpdateList)) {  // scripts may even begin the next tick meanwhile
        try {
            update();
        } catch (const std::exception& error) {
            LogException(error, "in a timeline");
        }
    }
}
