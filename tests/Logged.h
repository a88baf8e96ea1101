#pragma once

#include "engine/log/Log.h"

#include <string>
#include <utility>
#include <vector>

// Records log entries while the object exists, each as "error: text". The constructor gets the lowest level to record.
struct Logged {
    std::vector<std::string> Lines;

    explicit Logged(Log::Level from = Log::Level::Info)
        : m_Listener(Log::AddListener([this, from](const Log::Entry& entry) {
              constexpr const char* Levels[] = {"info: ", "warning: ", "error: ", "exception: "};
              if (entry.Kind >= from)
                  Lines.push_back(Levels[static_cast<int>(entry.Kind)] + entry.Text);
          })) {}
    ~Logged() { Log::RemoveListener(m_Listener); }
    Logged(const Logged&) = delete;

    // Returns the lines since the last call.
    std::vector<std::string> Take() { return std::exchange(Lines, {}); }

private:
    int m_Listener;
};
