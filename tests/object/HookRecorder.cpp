/*
 * Keeps one list of hooks for all recorders, so the order across objects shows.
 */
#include "tests/object/HookRecorder.h"

#include "engine/object/Class.h"

#include <utility>

std::vector<std::string> HookRecorder::Hooks;
std::map<std::string, std::function<void(HookRecorder&)>> HookRecorder::Actions;

std::string HookRecorder::Take() {
    std::string all;
    for (const std::string& hook : std::exchange(Hooks, {}))
        all += (all.empty() ? "" : ", ") + hook;
    return all;
}

void HookRecorder::Note(const char* hook) {
    const std::string text = Name() + " " + hook;
    // Noted before the action runs, so hooks that the action causes come after it.
    Hooks.push_back(text);
    // A copy is called, because the action may change Actions and so destroy the stored function
    // while it runs.
    if (const auto action = Actions.find(text); action != Actions.end())
        std::function(action->second)(*this);
}

const Class<HookRecorder> HookRecorder::s_Class("HookRecorder", [](Builder<HookRecorder>& c) { c.Base<Behaviour>(); });
