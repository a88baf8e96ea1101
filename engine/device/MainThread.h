#pragma once

#include <functional>

// How other threads hand work to the main thread.
namespace MainThread {

// Makes the main thread call a function in phase 1 of the next frame, after those that were posted before. Any thread may post.
void Post(std::function<void()> call);

// For the main loop. Calls what was posted before this call began; an error ends only the function that raised it.
void RunPosted();

}  // namespace MainThread
