#include "engine/pack/PackJobs.h"

#include "engine/frame/Clock.h"
#include "engine/log/ScriptError.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace {

// A few threads that end with the program. What they have not begun by then is dropped.
class Workers {
public:
    void Add(std::shared_ptr<PackJob> job) {
        const std::scoped_lock lock(m_Lock);
        m_Waiting.push_back(std::move(job));
        if (m_Waiting.size() > m_Idle && m_Threads.size() < std::clamp(std::thread::hardware_concurrency(), 2u, 4u))
            m_Threads.emplace_back([this] { Run(); });
        m_Changed.notify_all();
    }
    void WaitFor(const PackJob& job) {
        std::unique_lock lock(m_Lock);
        m_Changed.wait(lock, [&] { return job.IsWorked.load(); });
    }
    ~Workers() {
        {
            const std::scoped_lock lock(m_Lock);
            m_Ending = true;
        }
        m_Changed.notify_all();
        for (std::thread& thread : m_Threads)
            thread.join();
    }

private:
    void Run() {
        std::unique_lock lock(m_Lock);
        while (true) {
            ++m_Idle;
            m_Changed.wait(lock, [&] { return m_Ending || !m_Waiting.empty(); });
            --m_Idle;
            if (m_Ending)
                return;
            const std::shared_ptr<PackJob> job = std::move(m_Waiting.front());
            m_Waiting.pop_front();
            lock.unlock();
            try {
                job->Work(*job);
            } catch (const std::exception& error) {
                job->Error = error.what();
            }
            lock.lock();
            job->IsWorked = true;
            m_Changed.notify_all();
        }
    }

    std::mutex m_Lock;
    std::condition_variable m_Changed;
    std::deque<std::shared_ptr<PackJob>> m_Waiting;
    std::vector<std::thread> m_Threads;
    std::size_t m_Idle = 0;
    bool m_Ending = false;
};

Workers& TheWorkers() {
    static Workers workers;
    return workers;
}

std::vector<std::shared_ptr<PackJob>> s_UnderWay;

// Seconds that a frame may spend on finishing jobs. The rest waits for the next frame, so that a game that loads in the
// background runs smoothly. Slow frames may spend more: else, loading would mostly wait for the next frame.
double LongestFinish() { return std::max(0.005, Clock::UnscaledDeltaTime() / 4.0); }

}  // namespace

std::shared_ptr<PackJob> PackJobs::Start(std::function<void(PackJob&)> work, std::function<void(PackJob&)> finish) {
    auto job = std::make_shared<PackJob>(std::move(work), std::move(finish));
    s_UnderWay.push_back(job);
    if (job->Work)
        TheWorkers().Add(job);
    else
        job->IsWorked = true;
    return job;
}

void PackJobs::Finish(bool waitForAll) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(LongestFinish());
    // Finishing a job may start others, which are added at the end.
    for (std::size_t i = 0; i < s_UnderWay.size() && (waitForAll || std::chrono::steady_clock::now() < end); ++i) {
        const std::shared_ptr<PackJob> job = s_UnderWay[i];
        if (waitForAll && !job->IsWorked)
            TheWorkers().WaitFor(*job);
        if (!job->IsWorked)
            continue;
        // Work and Finish may hold the operation that holds this job: clearing them ends the reference cycle.
        job->Work = nullptr;
        Attempt([&] { std::exchange(job->Finish, nullptr)(*job); });
        job->Progress = 1;
        job->IsDone = true;
    }
    std::erase_if(s_UnderWay, [](const auto& job) { return job->IsDone; });
}

void PackJobs::Drop() {
    for (const std::shared_ptr<PackJob>& job : std::exchange(s_UnderWay, {}))
        job->Finish = nullptr;  // ends the reference cycle with the operation that holds the job
}
