#include "engine/base/Chain.h"

#include <utility>
#include <vector>

namespace {

// What is still to be destroyed; null while this thread isn't inside of Free.
constinit thread_local std::vector<std::shared_ptr<void>>* s_Waiting = nullptr;

}  // namespace

void Chain::Free(std::shared_ptr<void> held) {
    if (!held)
        return;
    if (s_Waiting) {
        s_Waiting->push_back(std::move(held));
        return;
    }
    std::vector<std::shared_ptr<void>> waiting;
    s_Waiting = &waiting;
    for (held.reset(); !waiting.empty(); held.reset()) {
        held = std::move(waiting.back());
        waiting.pop_back();
    }
    s_Waiting = nullptr;
}
