#pragma once

#include <functional>

// How other threads hand work to the main thread.
namespace MainThread {

// The call runs in phase 1 of the next frame, in order of arrival. Any thread, the main one included.
void Post(std::function<void()> call);

// The main loop's part. Runs what had arrived when it began; an error ends only the call that raised it.
void RunPosted();

}  // namespace MainThread
