#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

// Logs a warning, once for each frame that takes very long: a script in an endless loop says nothing itself.
class FrameWatch {
public:
    explicit FrameWatch(std::chrono::milliseconds longest)
        : m_Longest(longest), m_Thread([this](const std::stop_token& stop) { Run(stop); }) {}

    void Begin() { ++m_Frames; }  // has to be called at the beginning of each frame

private:
    void Run(const std::stop_token& stop);

    const std::chrono::milliseconds m_Longest;
    std::atomic<unsigned> m_Frames = 0;
    std::mutex m_Mutex;
    std::condition_variable_any m_Wait;
    std::jthread m_Thread;  // last: it uses all of the above
};
