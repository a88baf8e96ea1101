#include "engine/app/FrameWatch.h"

#include "engine/log/Log.h"

#include <utility>

void FrameWatch::Run(const std::stop_token& stop) {
    std::unique_lock lock(m_Mutex);
    unsigned told = 0;
    while (!stop.stop_requested()) {
        const unsigned frame = m_Frames;
        m_Wait.wait_for(lock, stop, m_Longest, [] { return false; });
        if (!stop.stop_requested() && m_Frames == frame && std::exchange(told, frame) != frame)
            Log::Error("This frame doesn't end. Is a script in an endless loop?");
    }
}
