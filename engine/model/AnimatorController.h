#pragma once

#include "engine/model/AnimationClip.h"

#include <string>
#include <vector>

// Leads from one state to another, once all conditions hold: the Animator's switches that are listed in If are on, and
// those in IfNot are off.
struct AnimatorTransition {
    std::string To;  // the name of the state that follows
    std::vector<std::string> If, IfNot;
    bool AfterEnd = false;  // only once the state's clip has been played to its end

    static const Class<AnimatorTransition> s_Class;
};

// One thing that an animated object can be doing.
struct AnimatorState {
    std::string Name;
    Use<AnimationClip> Clip;  // none: nothing moves
    std::vector<AnimatorTransition> Transitions;  // the first whose conditions hold is taken

    static const Class<AnimatorState> s_Class;
};

// The state machine of an Animator: states with their clips, and when one follows another. Begins in the first state.
class AnimatorController : public Asset {
public:
    const std::vector<AnimatorState>& States() const { return m_States; }
    int FindState(const std::string& name) const;  // -1 when there is none
    // All switches: those that content lists, and those that conditions name. They are off at first, except where IsOnAtFirst.
    const std::vector<std::string>& Switches() const { return m_Switches; }
    bool IsOnAtFirst(const std::string& name) const;

private:
    static const Class<AnimatorController> s_Class;

    void Check();

    std::vector<AnimatorState> m_States;
    std::vector<std::string> m_Switches, m_OnAtFirst;
};
