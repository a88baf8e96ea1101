/*
 * Keeps a list of functions and calls them all on every second step of the fixed update.
 * IsUpdating marks a running tick: it blocks a tick within a tick, and makes UnRegisterUpdate put
 * its function aside until the loop is over.
 */
#include "client/battle/TimelineModule.h"

#include "engine/log/ScriptError.h"

#include <algorithm>

TimelineModule::TimelineModule() {
    UpdateList.reserve(64);
    RemoveList.reserve(8);
}

std::shared_ptr<TimelineModule> TimelineModule::Create() {
    const auto module = std::make_shared<TimelineModule>();
    // The instance is only held weakly, so the caller has to keep the returned pointer, or
    // Instance gives null.
    s_Instance = module;
    return module;
}

void TimelineModule::RegisterUpdate(const Callback<void()>& update) {
    if (update)
        UpdateList.push_back(update);
}

void TimelineModule::UnRegisterUpdate(const Callback<void()>& update) {
    if (!update)
        return;
    // Erasing during the loop would move later functions forward, so that one is skipped and the
    // index runs past the end.
    if (IsUpdating)
        RemoveList.push_back(update);
    else
        Remove(update);
}

void TimelineModule::Remove(const Callback<void()>& update) {
    // Erases just the first match, and ignores a function that isn't in the list.
    if (const auto found = std::ranges::find(UpdateList, update); found != UpdateList.end())
        UpdateList.erase(found);
}

void TimelineModule::OnScaledFixedUpdate(std::uint64_t count) {
    constexpr std::uint64_t Interval = 2;
    if (IsUpdating || count - PrevFrame < Interval)  // scripts may call this function within a tick
        return;
    // Adds 2 instead of taking over count, so no steps get lost: if count goes from 2 to 6, this
    // call makes one tick and the next call another.
    PrevFrame += Interval;

    IsUpdating = true;
    for (std::size_t i = 0, before = UpdateList.size(); i < before; ++i) {
        const Callback<void()> update = UpdateList[i];  // a copy, as the list may grow meanwhile
        // An error in one function must not keep the others from their turn, nor leave IsUpdating
        // set, which would block later ticks.
        try {
            update();
        } catch (const std::exception& error) {
            LogException(error, "in a timeline");
        }
    }
    IsUpdating = false;

    std::ranges::for_each(RemoveList, [this](const auto& update) { Remove(update); });
    RemoveList.clear();
}
