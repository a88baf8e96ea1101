/*
 * Keeps one state for each named clip, and plays them by moving states in and out of a list of
 * playing ones. Play and the cross-fades look a state up by name and start it through Begin;
 * queued fades wait until no other clip plays. Each Advance moves the playing states on, calls the
 * clips' methods, shows the blended pose, ends what is over and only then looks at the queue. For
 * saving and loading, the states are turned into plain lists of clips and names and back.
 */
#include "engine/model/Animation.h"

#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

// Returns a shared pointer of its own, so the state outlives a change of m_States while the caller
// works with it. Names are unique, since AddClip replaces a state instead of adding a second one
// with its name.
Animation::StatePointer Animation::FindState(std::string_view name) const {
    const auto found = std::find_if(m_States.begin(), m_States.end(), [name](const auto& state) { return state->Name() == name; });
    return found == m_States.end() ? nullptr : *found;
}

Animation::StatePointer Animation::FindToPlay(std::string_view name) const {
    StatePointer state = FindState(name);
    if (!state)
        Log::Warning("Animation of \"" + Name() + "\": there is no clip \"" + std::string(name) + "\".");
    return state;
}

AnimationState* Animation::GetState(std::string_view name) const { return FindState(name).get(); }

AnimationClip* Animation::GetClip(std::string_view name) const {
    const StatePointer state = FindState(name);
    return state ? state->Clip() : nullptr;
}

// A null clip is ignored. A replacement takes the old state's place in the order, and becomes the
// default clip if the old one was.
void Animation::AddClip(AnimationClip* clip, std::string_view name) {
    if (!clip)
        return;
    auto state = std::make_shared<AnimationState>(std::string(name), clip);
    const StatePointer old = FindState(name);
    if (!old)
        return m_States.push_back(std::move(state));
    const auto place = std::find(m_States.begin(), m_States.end(), old);
    // Has to come before the new state is put in place: Stop looks the state up by name and would
    // otherwise find the new one, while the old one went on playing.
    Stop(name);
    if (m_DefaultClip.Get() == old->Clip())
        m_DefaultClip = clip;
    *place = std::move(state);
}

void Animation::RemoveClip(std::string_view name) {
    // Everything here finds the state by name, so it is erased last. An unknown name changes
    // nothing.
    Stop(name);
    if (m_DefaultClip && m_DefaultClip.Get() == GetClip(name))
        m_DefaultClip = nullptr;
    std::erase(m_States, FindState(name));
}

AnimationClip* Animation::DefaultClip() const {
    if (m_DefaultClip)
        return m_DefaultClip.Get();
    return m_States.empty() ? nullptr : m_States.front()->Clip();
}

// A clip without a state gets one under its own name, which replaces a state that already has that
// name. With null, DefaultClip falls back to the first state.
void Animation::SetDefaultClip(AnimationClip* clip) {
    m_DefaultClip = clip;
    const auto isIt = [clip](const StatePointer& state) { return state->Clip() == clip; };
    if (clip && std::none_of(m_States.begin(), m_States.end(), isIt))
        AddClip(clip, clip->Name());
}

// Looks for the default clip itself, not for a name. If several states share the clip, the first
// one plays.
bool Animation::Play() {
    const AnimationClip* clip = DefaultClip();
    for (const StatePointer& state : m_States)
        if (clip && state->Clip() == clip) {
            PlayAtOnce(StatePointer(state));
            return true;
        }
    Log::Warning("Animation of \"" + Name() + "\": there is no clip to play.");
    return false;
}

bool Animation::Play(std::string_view name) {
    const StatePointer state = FindToPlay(name);
    if (state)
        PlayAtOnce(state);
    return state != nullptr;
}

bool Animation::CrossFade(std::string_view name, float seconds) {
    const StatePointer state = FindToPlay(name);
    if (state)
        FadeIn(state, seconds);
    return state != nullptr;
}

bool Animation::CrossFadeQueued(std::string_view name, float seconds) {
    const StatePointer state = FindToPlay(name);
    if (!state)
        return false;
    m_Queue.push_back({state, seconds});
    // Starts the clip right away if nothing else is playing, without waiting for the next Advance.
    BeginQueued();
    return true;
}

// The weight only counts for a state that isn't playing yet. One that is already playing keeps its
// weight and time, so a fade goes on from where it is.
void Animation::Begin(const StatePointer& state, float weight) {
    // End also takes the state out of m_Playing, so the push below can't list it twice.
    if (state->m_IsOver)
        End(state);
    if (!state->m_IsPlaying) {
        // Asked before the push, so the pose is let go only when a clip starts while no other is
        // playing.
        if (m_Playing.empty())
            m_Pose.LetGo();
        state->Begin(weight);
        m_Playing.push_back(state);
    }
    if (HasSceneObject())
        m_Pose.BindAgain(GetSceneObject(), state->m_Part);
}

// The reference must not be to an element of m_Playing itself, because erasing moves the elements
// while still comparing with it.
void Animation::End(const StatePointer& state, bool keepsWrittenTime) {
    state->End(keepsWrittenTime);
    std::erase(m_Playing, state);
}

void Animation::PlayAtOnce(const StatePointer& state) {
    // Walks a copy, since End erases from m_Playing.
    for (const StatePointer& other : std::vector(m_Playing))
        if (other != state && other->Layer == state->Layer)
            End(other);
    Begin(state, 1);
    // Begin leaves a playing state's weight alone. A clip that was fading out at 0.4, say, is set
    // to full weight here and its fade is cancelled.
    state->m_Part.Weight = 1;
    state->m_FadeLeft = 0;
    state->m_FadeTarget = 1;
}

void Animation::FadeIn(const StatePointer& state, float seconds) {
    // Written this way round so that NaN, too, plays at once.
    if (!(seconds > 0))
        return PlayAtOnce(state);
    Begin(state, 0);
    if (state->FadeTo(1, seconds))
        m_Pose.Hold();
    // The others stay in m_Playing while they fade, so they keep moving and IsPlaying still
    // reports them.
    for (const StatePointer& other : m_Playing)
        if (other != state && other->Layer == state->Layer)
            other->FadeTo(0, seconds);
}

// With A and B waiting and nothing playing, A starts and B then stays in the queue because A
// plays. An entry for the clip that is playing alone doesn't wait.
void Animation::BeginQueued() {
    while (!m_Queue.empty()) {
        // A copy, as the entry is erased before its state is used.
        const Waiting next = m_Queue.front();
        if (std::any_of(m_Playing.begin(), m_Playing.end(), [&](const StatePointer& state) { return state != next.State; }))
            return;
        m_Queue.erase(m_Queue.begin());
        FadeIn(next.State, next.Seconds);
    }
}

void Animation::Stop() {
    m_Queue.clear();
    // Goes through all states, not just the playing ones, so that those standing still are reset
    // as well.
    for (const StatePointer& state : m_States)
        state->End(true);
    m_Playing.clear();
}

void Animation::Stop(std::string_view name) {
    const StatePointer state = FindState(name);
    if (!state)
        return;
    // Removes every waiting entry of this clip. Other entries stay, and the next Advance can start
    // them.
    std::erase_if(m_Queue, [&](const Waiting& waiting) { return waiting.State == state; });
    End(state);
}

void Animation::Rewind() {
    for (const StatePointer& state : m_States)
        state->m_Time = 0;
}

void Animation::Rewind(std::string_view name) {
    if (const StatePointer state = FindState(name))
        state->m_Time = 0;
}

// Rewind follows Stop because Stop may keep a time that was set by hand. Sampling at 0 shows the
// first pose now instead of at the next Advance. DefaultClip isn't null there: after Stop, only
// OnCreated's Play can have made IsPlaying true.
void Animation::BeginAnew(const SceneObject& object) {
    for (Component* const component : object.GetComponentsInChildren(Class<Animation>::Info())) {
        auto& animation = static_cast<Animation&>(*component);
        animation.Stop();
        animation.Rewind();
        animation.OnCreated();
        if (animation.IsPlaying())
            animation.DefaultClip()->Sample(animation.GetSceneObject(), 0);
    }
}

bool Animation::IsPlaying(std::string_view name) const {
    const StatePointer state = FindState(name);
    return state && state->m_IsPlaying;
}

void Animation::Advance(float deltaTime) {
    // A queue alone is reason enough to go on: after Stop with a name, nothing may be playing
    // while entries still wait.
    if (m_Playing.empty() && m_Queue.empty())
        return;
    static std::vector<StatePointer> ended;
    for (const StatePointer& state : m_Playing) {
        // Read before MoveOn changes it, so that CallMethods gets both ends of the step.
        const double before = state->m_Time;
        // Only noted for now. Ending the state here would erase from the list being walked and
        // take it out of the pose shown below.
        if (!state->MoveOn(deltaTime))
            ended.push_back(state);
        if (const AnimationClip* clip = state->Clip())
            CallMethods(*clip, state->WrapInUse(), before, state->m_Time);
    }
    // Clips that have just ended are still shown, at their last moment.
    ShowPlaying();
    for (const StatePointer& state : ended)
        End(state, false);
    ended.clear();
    // After the ended states have left m_Playing, so the next clip can start in this same step.
    // Its pose is first shown by the next Advance.
    BeginQueued();
}

void Animation::ShowPlaying() {
    static std::vector<ModelPose::Part*> parts;
    parts.clear();
    for (const StatePointer& state : m_Playing) {
        m_Pose.Bind(GetSceneObject(), state->m_Part);
        if (state->m_Part.Weight > 0)
            parts.push_back(&state->m_Part);
    }
    // Lower layers come first. The sort is stable, so within a layer the clip that started earlier
    // stays earlier: layers 1, 0, 1 become 0, 1, 1 with the two 1s in their old order.
    if (parts.size() > 1)
        std::stable_sort(parts.begin(), parts.end(), [](const auto* a, const auto* b) { return a->Layer < b->Layer; });
    if (!parts.empty())
        ShowPose(parts);
}

void Animation::OnCreated() {
    if (m_PlaysAutomatically)
        Play();
}

// Clips that can't be found are skipped, but the index still counts them, so names stay with their
// clips. With clips A, missing, C and names "x", "y", A is called "x" and C goes by its own name.
void Animation::TakeStored() {
    m_States.clear();
    for (std::size_t i = 0; i < m_StoredClips.size(); ++i)
        if (AnimationClip* clip = m_StoredClips[i].Get())
            AddClip(clip, i < m_StoredNames.size() ? m_StoredNames[i] : clip->Name());
    // Set again now that the states exist, so that a default clip outside the list gets a state,
    // too.
    if (m_DefaultClip)
        SetDefaultClip(m_DefaultClip.Get());
    m_StoredClips = {};
    m_StoredNames = {};
}

void Animation::MakeStored() {
    m_StoredClips.clear();
    m_StoredNames.clear();
    for (const StatePointer& state : m_States) {
        m_StoredClips.emplace_back(state->Clip());
        m_StoredNames.push_back(state->Name());
    }
}

// Clips and Names only carry data through reading and writing; in between, m_States is what
// counts. TakeStored and MakeStored convert between the two.
const Class<Animation> Animation::s_Class("Animation", [](Builder<Animation>& c) {
    c.Base<Behaviour>();
    c.Saved("Clips", &Animation::m_StoredClips);
    c.Saved("Names", &Animation::m_StoredNames);
    // The clip that Play plays when no name is given. If it isn't set, that is the first clip.
    c.Field("DefaultClip", &Animation::m_DefaultClip, &Animation::DefaultClip, &Animation::SetDefaultClip);
    c.Saved("PlaysAutomatically", &Animation::m_PlaysAutomatically);
    c.AfterRead<&Animation::TakeStored>();
    c.BeforeWrite<&Animation::MakeStored>();
    c.Property("States", &Animation::States);
    // Scripts get the shared pointer, which stays valid after RemoveClip, unlike the plain one
    // from GetState.
    c.Function("FindState", &Animation::FindState);
    c.Function("GetClip", &Animation::GetClip);
    c.Function("AddClip", &Animation::AddClip);
    c.Function("RemoveClip", &Animation::RemoveClip);
    c.Function("Play", Overload<>(&Animation::Play));
    c.Function("Play", Overload<std::string_view>(&Animation::Play));
    c.Function("CrossFade", &Animation::CrossFade, Defaults(0.3f));
    c.Function("CrossFadeQueued", &Animation::CrossFadeQueued, Defaults(0.3f));
    c.Function("Stop", Overload<>(&Animation::Stop));
    c.Function("Stop", Overload<std::string_view>(&Animation::Stop));
    c.Function("Rewind", Overload<>(&Animation::Rewind));
    c.Function("Rewind", Overload<std::string_view>(&Animation::Rewind));
    c.Function("IsPlaying", Overload<>(&Animation::IsPlaying));
    c.Function("IsPlaying", Overload<std::string_view>(&Animation::IsPlaying));
});
