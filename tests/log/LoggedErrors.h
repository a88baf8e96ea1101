#pragma once

#include "engine/log/Log.h"

#include <string>
#include <utility>
#include <vector>

// The warnings and errors since it was made, or since the last look.
class LoggedErrors {
public:
    LoggedErrors()
        : m_Listener(Log::AddListener([this](const Log::Entry& entry) {
              if (entry.Kind != Log::Level::Info)
                  m_Texts.push_back(entry.Text);
          })) {}
    ~LoggedErrors() { Log::RemoveListener(m_Listener); }
    LoggedErrors(const LoggedErrors&) = delete;
    LoggedErrors& operator=(const LoggedErrors&) = delete;

    std::vector<std::string> Take() const { return std::exchange(m_Texts, {}); }

private:
    mutable std::vector<std::string> m_Texts;
    int m_Listener;
};
