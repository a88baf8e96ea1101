#include "engine/device/MainThread.h"

#include "engine/log/ScriptError.h"

#include <exception>
#include <mutex>
#include <utility>
#include <vector>

namespace MainThread {
namespace {

std::mutex s_Mutex;
std::vector<std::function<void()>> s_Calls;

}  // namespace

void Post(std::function<void()> call) {
    std::lock_guard lock(s_Mutex);
    s_Calls.push_back(std::move(call));
}

void RunPosted() {
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(s_Mutex);
        calls.swap(s_Calls);
    }
    for (const auto& call : calls) {
        try {
            call();
        } catch (const std::exception& error) {
            LogException(error);
        }
    }
}

}  // namespace MainThread
