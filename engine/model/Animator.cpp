/*
 * Plays the clips of a state machine on a model. In a step, Advance moves the time of the current
 * state on, has ClipPlayer note the clip's calls, takes at most one transition and poses the model
 * through ModelPose. Enter starts a state at time 0 with a new ModelPose::Part, and BeginAnew also
 * rebuilds the switches from the controller. Scripts change switches between steps, and
 * transitions read them by way of IsDue.
 */
#include "engine/model/Animator.h"

#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

void Animator::OnDisabled() {
    ClipPlayer::OnDisabled();
    // With only the component switched off, state, time and switches stay, and it goes on from
    // there when enabled.
    if (IsEnabled())
        BeginAnew();
}

void Animator::SetController(AnimatorController* controller) {
    m_Controller = controller;
    BeginAnew();
}

// Also drops the names that FindSwitch added, so these are warned about again after a new start.
void Animator::BeginAnew() {
    m_Switches.clear();
    if (const AnimatorController* controller = Controller())
        for (const std::string& name : controller->Switches())
            m_Switches.push_back({name, controller->IsOnAtFirst(name), true});
    Enter(0);
}

// The number may lie beyond the states, as 0 does when there are none: then no clip is set. The
// part is replaced as a whole because the node places in it belong to the clip before.
void Animator::Enter(int state) {
    m_State = state;
    m_Time = 0;
    m_EnteredIn = Clock::FrameCount();
    m_Part = {};
    const AnimatorController* controller = Controller();
    if (controller && state < static_cast<int>(controller->States().size()))
        m_Part.Clip = controller->States()[state].Clip;
}

// The reference points into m_Switches, so it only holds until another unknown name is added.
Animator::Switch& Animator::FindSwitch(std::string_view name) {
    const auto found = std::find_if(m_Switches.begin(), m_Switches.end(), [name](const Switch& one) { return one.Name == name; });
    if (found != m_Switches.end())
        return *found;
    Log::Warning("Animator of \"" + Name() + "\": its controller has no parameter \"" + std::string(name) + "\".");
    // Remembered as off and unknown, so that the next search finds it and doesn't log again.
    return m_Switches.emplace_back(std::string(name), false, false);
}

bool Animator::GetBool(std::string_view name) { return FindSwitch(name).IsOn; }

void Animator::SetBool(std::string_view name, bool on) {
    Switch& found = FindSwitch(name);
    found.IsOn = on && found.IsKnown;
}

AnimatorStateInfo Animator::CurrentState(int layer) const {
    const AnimatorController* controller = Controller();
    if (layer != 0 || !controller || m_State >= static_cast<int>(controller->States().size()))
        return {};
    const AnimationClip* clip = m_Part.Clip.Get();
    const float length = clip ? clip->Length() : 0;
    // The time isn't wrapped: 3 seconds into a looping clip of 2 seconds gives 1.5. A state
    // without a clip, or with one of length 0, counts as played to its end, so AfterEnd doesn't
    // hold it back.
    return {controller->States()[m_State].Name, length, length > 0 ? static_cast<float>(m_Time / length) : 1};
}

// Without conditions in If and IfNot, a transition is due at once, or as soon as the clip has
// ended if AfterEnd is set.
bool Animator::IsDue(const AnimatorTransition& transition) {
    const auto isOn = [this](const std::string& name) { return GetBool(name); };
    return (!transition.AfterEnd || CurrentState().NormalizedTime >= 1) && std::all_of(transition.If.begin(), transition.If.end(), isOn) &&
           std::none_of(transition.IfNot.begin(), transition.IfNot.end(), isOn);
}

void Animator::Advance(float deltaTime) {
    const AnimatorController* controller = Controller();
    if (!controller || m_State >= static_cast<int>(controller->States().size()))
        return;
    const double before = m_Time;
    // In the frame in which a state is entered, its time doesn't go on yet.
    if (m_EnteredIn != Clock::FrameCount())
        m_Time += static_cast<double>(deltaTime * Speed);
    // Right after entering, both times are equal and no call is made. One at time 0 follows in the
    // first step in which time goes on.
    if (const AnimationClip* clip = m_Part.Clip.Get())
        CallMethods(*clip, clip->Wrap(), before, m_Time);
    // The clip's calls only run once all players have advanced, so a switch that they set counts
    // from the next step. The first transition that is due wins; one whose state doesn't exist is
    // passed over.
    for (const AnimatorTransition& transition : controller->States()[m_State].Transitions) {
        const int next = controller->FindState(transition.To);
        if (next >= 0 && IsDue(transition)) {
            if (!controller->States()[next].Clip)
                ShowMoment();  // the next state has no clip: the model keeps this pose
            Enter(next);
            break;
        }
    }
    // After a transition this shows the new state at time 0, in the same frame.
    ShowMoment();
}

void Animator::ShowMoment() {
    const AnimationClip* clip = m_Part.Clip.Get();
    if (!clip)
        return;
    // m_Time grows past the clip's length, so MomentAt first brings it back into the clip. Bind
    // has to come before ShowPose, which uses the node places that Bind puts into the part.
    m_Part.Moment = AnimationClip::MomentAt(m_Time, clip->Length(), clip->Wrap());
    m_Pose.Bind(GetSceneObject(), m_Part);
    ModelPose::Part* const parts[] = {&m_Part};
    ShowPose(parts);
}

const Class<AnimatorStateInfo> AnimatorStateInfo::s_Class("AnimatorStateInfo", [](Builder<AnimatorStateInfo>& c) {
    c.Function("IsName", &AnimatorStateInfo::IsName);
    c.Variable("Name", &AnimatorStateInfo::Name);
    c.Variable("Length", &AnimatorStateInfo::Length);
    c.Variable("NormalizedTime", &AnimatorStateInfo::NormalizedTime);
});

const Class<Animator> Animator::s_Class("Animator", [](Builder<Animator>& c) {
    c.Base<Behaviour>();
    c.Field("Controller", &Animator::m_Controller, &Animator::SetController);
    c.Field("Speed", &Animator::Speed);
    c.AfterRead<&Animator::BeginAnew>();
    c.Function("GetBool", &Animator::GetBool);
    c.Function("SetBool", &Animator::SetBool);
    c.Function("CurrentState", &Animator::CurrentState, Defaults(0));
});
