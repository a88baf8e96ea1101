#pragma once

#include "engine/log/Log.h"

#include <string>
#include <utility>
#include <vector>

/// What is logged while it lives, as "error: text".
struct Logged {
    std::vector<std::string> Lines;

    Logged() : m_Listener(Log::AddListener([this](const Log::Entry& entry) {
                   constexpr const char* Levels[] = {"info: ", "warning: ", "error: ", "exception: "};
                   Lines.push_back(Levels[static_cast<int>(entry.Kind)] + entry.Text);
               })) {}
    ~Logged() { Log::RemoveListener(m_Listener); }
    Logged(const Logged&) = delete;

    /// Those since the last call.
    std::vector<std::string> Take() { return std::exchange(Lines, {}); }

private:
    int m_Listener;
};
