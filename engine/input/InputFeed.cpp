#include "engine/input/InputFeed.h"

#include <algorithm>
#include <deque>
#include <utility>
#include <vector>

namespace {

struct Change {
    std::optional<std::int64_t> Pointer;
    std::function<bool()> Happen;
};
std::deque<Change> s_Changes;

}  // namespace

void InputFeed::Add(std::function<void()> change) {
    s_Changes.push_back({std::nullopt, [change = std::move(change)] { return change(), true; }});
}

void InputFeed::Add(std::int64_t pointer, std::function<bool()> change) {
    s_Changes.push_back({pointer, std::move(change)});
}

void InputFeed::Apply() {
    std::vector<std::int64_t> waiting;
    std::deque<Change> left;
    for (Change& change : std::exchange(s_Changes, {})) {
        const bool mayHappen = !change.Pointer || !std::ranges::count(waiting, *change.Pointer);
        if (mayHappen && change.Happen())
            continue;
        if (mayHappen)
            waiting.push_back(*change.Pointer);
        left.push_back(std::move(change));
    }
    s_Changes = std::move(left);
}
