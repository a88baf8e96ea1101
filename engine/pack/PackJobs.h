#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>

// Something that a worker does, and what the main thread makes of it between two frames.
struct PackJob {
    std::function<void(PackJob&)> Work;  // on a worker; an exception becomes the error
    std::function<void(PackJob&)> Finish;
    std::string Error;
    std::atomic<float> Progress = 0;
    std::atomic<bool> IsWorked = false;
    bool IsDone = false;  // the main thread's
};

namespace PackJobs {

std::shared_ptr<PackJob> Start(std::function<void(PackJob&)> work, std::function<void(PackJob&)> finish);
// Finishes, in the order of starting, what has been worked off, as far as a frame has time for it; or waits for all that had
// been started.
void Finish(bool waitForAll);
// Nobody waits for what is under way any more.
void Drop();

}  // namespace PackJobs
