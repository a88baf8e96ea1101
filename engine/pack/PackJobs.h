#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>

// Something that a worker does, and what the main thread makes of it between two frames.
struct PackJob {
    std::function<void(PackJob&)> Work;  // runs on a worker thread; if it throws, Error gets the exception's text
    std::function<void(PackJob&)> Finish;
    std::string Error;
    std::atomic<float> Progress = 0;
    std::atomic<bool> IsWorked = false;
    bool IsDone = false;  // only for the main thread
};

namespace PackJobs {

std::shared_ptr<PackJob> Start(std::function<void(PackJob&)> work, std::function<void(PackJob&)> finish);
// Calls Finish of the jobs whose work is done, in the order of starting, as far as a frame has time for it. With
// `waitForAll`, waits for all jobs, also those that are started meanwhile.
void Finish(bool waitForAll);
// Gives up all jobs that are under way: their Finish isn't called any more.
void Drop();

}  // namespace PackJobs
