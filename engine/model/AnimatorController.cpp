/*
 * Holds the states and switches of a state machine and completes them once they are read. Check
 * limits the size, collects switches from the conditions into one list and reports transitions
 * that lead nowhere. Animator then builds its own switches from that list and looks up the target
 * of a transition with FindState, so the controller itself keeps no playing state.
 */
#include "engine/model/AnimatorController.h"

#include "engine/base/Errors.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"

#include <algorithm>

namespace {

constexpr std::size_t MostNames = 10'000;  // in total: each is searched for among the others, which would take too long for a huge file

bool Has(const std::vector<std::string>& names, const std::string& name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

// Keeps the order and adds a name once, even if it is repeated within the new ones.
void AddAll(std::vector<std::string>& names, const std::vector<std::string>& more) {
    for (const std::string& name : more)
        if (!Has(names, name))
            names.push_back(name);
}

}  // namespace

// Where states share a name, the first is found, so transitions can't lead to the later ones.
int AnimatorController::FindState(const std::string& name) const {
    const auto found = std::find_if(m_States.begin(), m_States.end(), [&](const AnimatorState& state) { return state.Name == name; });
    return found == m_States.end() ? -1 : static_cast<int>(found - m_States.begin());
}

bool AnimatorController::IsOnAtFirst(const std::string& name) const { return Has(m_OnAtFirst, name); }

void AnimatorController::Check() {
    // Counted before anything is searched or changed. For example, 100 states with 3 transitions
    // each, of 2 conditions each, make 100 + 300 * 3 = 1000 names.
    std::size_t names = m_States.size() + m_Switches.size() + m_OnAtFirst.size();
    for (const AnimatorState& state : m_States)
        for (const AnimatorTransition& transition : state.Transitions)
            names += 1 + transition.If.size() + transition.IfNot.size();
    if (names > MostNames)
        throw RangeError("An animator controller can't have " + std::to_string(names) + " states, transitions and conditions.");
    // A switch that is listed only as on at first has to be in m_Switches too, as an Animator
    // makes its switches from that list.
    AddAll(m_Switches, m_OnAtFirst);
    for (AnimatorState& state : m_States)
        for (const AnimatorTransition& transition : state.Transitions) {
            AddAll(m_Switches, transition.If);
            AddAll(m_Switches, transition.IfNot);
            // Content with such a transition still loads: Animator gets -1 from FindState and
            // skips it.
            if (FindState(transition.To) < 0)
                Log::Error("Animator controller \"" + Name() + "\": \"" + state.Name + "\" leads to \"" + transition.To +
                           "\", which is no state.");
        }
}

const Class<AnimatorTransition> AnimatorTransition::s_Class("AnimatorTransition", [](Builder<AnimatorTransition>& c) {
    c.Saved("To", &AnimatorTransition::To);
    c.Saved("If", &AnimatorTransition::If);
    c.Saved("IfNot", &AnimatorTransition::IfNot);
    c.Saved("AfterEnd", &AnimatorTransition::AfterEnd);
});

const Class<AnimatorState> AnimatorState::s_Class("AnimatorState", [](Builder<AnimatorState>& c) {
    c.Saved("Name", &AnimatorState::Name);
    c.Saved("Clip", &AnimatorState::Clip);
    c.Saved("Transitions", &AnimatorState::Transitions);
});

const Class<AnimatorController> AnimatorController::s_Class("AnimatorController", [](Builder<AnimatorController>& c) {
    c.Base<Asset>();
    c.Saved("States", &AnimatorController::m_States);
    c.Saved("Switches", &AnimatorController::m_Switches);    // only needed for switches that no condition names
    c.Saved("OnAtFirst", &AnimatorController::m_OnAtFirst);  // the switches that are on when the Animator starts
    // Runs after reading, since Check needs all three lists to complete the switches.
    c.AfterRead<&AnimatorController::Check>();
});
