#include "engine/app/FrameWatch.h"

#include "engine/log/Log.h"

#include <utility>

namespace {

// A frame is reported after so many short waits, and not after a long one. When the whole program is frozen, by the
// system or in a debugger, this thread is, too: only one of its waits gets longer, and nothing is reported.
constexpr int Waits = 10;

}  // namespace

void FrameWatch::Run(const std::stop_token& stop) {
    std::unique_lock lock(m_Mutex);
    unsigned frame = 0;
    for (int waits = 0; !m_Wait.wait_for(lock, stop, m_Longest / Waits, [&] { return stop.stop_requested(); });) {
        const unsigned present = m_Frames;
        waits = std::exchange(frame, present) == present ? waits + 1 : 0;
        if (waits == Waits)
            Log::Warning("This frame hasn't ended for a long time. Is a script in an endless loop?");
    }
}
