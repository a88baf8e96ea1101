/*
 * Keeps one list of lines, to which See adds each event with its frame's number and which Seen and
 * Happened empty; hooks of a Witness come to it through Note, which also runs the test's actions.
 */
#include "tests/frame/Witness.h"

#include "engine/object/Class.h"

#include <utility>

static std::vector<std::string> s_Seen;

std::vector<std::string> Seen() { return std::exchange(s_Seen, {}); }

std::vector<std::string> Happened() {
    std::vector<std::string> seen = Seen();
    // Cuts through the first space: "11 rings" becomes "rings".
    for (std::string& line : seen)
        line.erase(0, line.find(' ') + 1);
    return seen;
}

void See(std::string_view what) { s_Seen.push_back(std::to_string(Clock::FrameCount()) + " " + std::string(what)); }

void Witness::Note(const std::string& hook, bool loud) {
    if (loud)
        See(Name() + " " + hook);
    if (const auto action = m_Actions.find(hook); action != m_Actions.end() && action->second)
        std::function<void()>(action->second)();  // a copy, since the action may replace itself by calling Do
}

const Class<Witness> Witness::s_Class("Witness", [](Builder<Witness>& c) { c.Base<Behaviour>(); });
