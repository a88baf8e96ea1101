#include "engine/input/InputFeed.h"

#include <deque>
#include <utility>

namespace {

std::deque<std::function<bool()>> s_Changes;

}  // namespace

void InputFeed::Add(std::function<bool()> change) { s_Changes.push_back(std::move(change)); }

void InputFeed::Apply() {
    while (!s_Changes.empty() && s_Changes.front()())
        s_Changes.pop_front();
}
