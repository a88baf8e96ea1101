/*
 * Measures the frame rate over intervals of unscaled time, and reports memory in MiB. Each frame
 * adds to frameCount and elapsedTime until RefreshInterval is reached; then FPS is updated and
 * RefreshAction is called. The memory figures are asked for at each call and don't wait for an
 * interval.
 */
#include "client/scripting/OmniProfiler.h"

#include "engine/device/Memory.h"
#include "engine/frame/Clock.h"
#include "engine/object/Class.h"

namespace {

// The divisor is 1,048,576, so 3,145,728 bytes give 3.
float InMiB(std::uint64_t bytes) { return static_cast<float>(bytes) / (1 << 20); }

}  // namespace

float OmniProfiler::TotalUsedMemory() { return InMiB(Memory::Used()); }
float OmniProfiler::TotalAllocMemory() { return InMiB(Memory::Reserved()); }
float OmniProfiler::ManagedUsedMemory() { return InMiB(Memory::HeapUsed()); }
float OmniProfiler::ManagedAllocMemory() { return InMiB(Memory::HeapReserved()); }

void OmniProfiler::OnFrame() {
    const float seconds = Clock::UnscaledDeltaTime();
    // A frame longer than the whole interval is rated by itself: 0.8 seconds at an interval of 0.5
    // give 1.25. The running counts stay as they are.
    if (RefreshInterval < seconds) {
        m_FPS = 1 / seconds;
    } else {
        ++frameCount;
        elapsedTime += seconds;
        if (elapsedTime < RefreshInterval)
            return;
        m_FPS = static_cast<float>(frameCount) / elapsedTime;
        // The time beyond the interval is carried over instead of dropped: at an interval of 1, a
        // sum of 1.2 leaves 0.2.
        elapsedTime -= RefreshInterval;
        frameCount = 0;
    }
    RefreshAction();
}

const Class<OmniProfiler> OmniProfiler::s_Class("OmniProfiler", [](Builder<OmniProfiler>& c) {
    c.Base<Behaviour>();
    c.Field("RefreshInterval", &OmniProfiler::RefreshInterval);
    c.Variable("RefreshAction", &OmniProfiler::RefreshAction);
    c.Property("FPS", &OmniProfiler::FPS);
    c.Property("TotalUsedMemory", &OmniProfiler::TotalUsedMemory);
    c.Property("TotalAllocMemory", &OmniProfiler::TotalAllocMemory);
    c.Property("ManagedUsedMemory", &OmniProfiler::ManagedUsedMemory);
    c.Property("ManagedAllocMemory", &OmniProfiler::ManagedAllocMemory);
});
