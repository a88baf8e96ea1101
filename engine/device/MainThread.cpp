#include "engine/device/MainThread.h"

#include "engine/log/ScriptError.h"

#include <exception>
#include <mutex>
#include <utility>
#include <vector>

namespace MainThread {
namespace {

std::mutex s_Mutex;

// Never destroyed: connections may still post calls while the program ends.
std::vector<std::function<void()>>& Calls() {
    static auto& calls = *new std::vector<std::function<void()>>;
    return calls;
}

}  // namespace

void Post(std::function<void()> call) {
    std::lock_guard lock(s_Mutex);
    Calls().push_back(std::move(call));
}

void RunPosted() {
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard lock(s_Mutex);
        calls.swap(Calls());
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
