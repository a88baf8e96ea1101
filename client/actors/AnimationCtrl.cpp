/*
 * Turns an AnimType into the name of one of the model's clips and plays that clip on its
 * Animation. SetAnimNames works out the model's name and stores one clip name for each kind;
 * CallAnim then merges the caller's wishes with the kind's row in Kinds, and PlayAnimClip puts the
 * result on the clip's state and fades it in. A kind whose clip is missing mostly gets the name of
 * the idle clip, so several kinds can share one state. That is why wrap mode, layer and speed are
 * mostly set only after asking IsBorrowed. Before SetAnimNames has run, looking up a kind's clip
 * throws.
 */
#include "client/actors/AnimationCtrl.h"

#include "client/actors/VantorActorCtrl.h"
#include "engine/base/Errors.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace {

// Can't be a real fade time, so 0 stays free to mean "without a fade".
constexpr float Given = -1;                          // as the caller says
constexpr WrapMode GivenOrOnce = WrapMode::Default;

// How one kind is played. FadeSeconds and Wrap replace the caller's values unless they are Given
// or GivenOrOnce. Without Restarts, the clip isn't set back to its start before it is faded in.
struct Kind {
    const char* Suffix;
    float FadeSeconds;
    WrapMode Wrap;
    int Layer;
    bool Restarts;
};

// By AnimType.
constexpr Kind Kinds[] = {
    {"_Idle_01", Given, WrapMode::Loop, 0, false},
    {"_Idle_Spe_01", 0, WrapMode::Loop, 1, true},
    {"_Born_01", Given, WrapMode::Once, 1, true},
    {"_Run_01", Given, WrapMode::Loop, 1, false},
    {"_Dash_01", Given, WrapMode::Once, 1, false},
    {"_DashBack_01", Given, WrapMode::Once, 1, false},
    {"_Atk_01", Given, GivenOrOnce, 1, false},
    {"_Prepare_01", Given, WrapMode::ClampForever, 1, false},
    {"_Skill_01", Given, GivenOrOnce, 1, false},
    {"_Skill_02", Given, GivenOrOnce, 1, false},
    {"_Skill_03", Given, GivenOrOnce, 1, false},
    {"_Skill_04", Given, GivenOrOnce, 1, false},
    {"_Skill_05", Given, GivenOrOnce, 1, false},
    {"_Skill_06", Given, GivenOrOnce, 1, false},
    {"_Skill_07", Given, GivenOrOnce, 1, false},
    {"_Skill_08", Given, GivenOrOnce, 1, false},
    {"_Skill_09", Given, GivenOrOnce, 1, false},
    {"_Skill_10", Given, GivenOrOnce, 1, false},
    {"_Idle_01", Given, WrapMode::Loop, 1, false},
    {"_Hurt_01", Given, WrapMode::Once, 0, false},
    {"_Won_01", Given, WrapMode::ClampForever, 1, false},
    {"_Death_01", 0, WrapMode::ClampForever, 2, false},
    {"_Atk_Spe_01", Given, GivenOrOnce, 1, false},
    {"_Wave_01", Given, WrapMode::Loop, 1, false},
    {"_Evo_01", 0, WrapMode::ClampForever, 1, false},
    {"_DrawCard_Jump_01", 0, WrapMode::ClampForever, 1, false},
    {"_Atk_02", Given, GivenOrOnce, 1, false},
    {"_Show_01", 0, WrapMode::ClampForever, 1, true},
    {"_Show_02", 0, WrapMode::ClampForever, 1, true},
    {"_Show_03", 0, WrapMode::Loop, 1, true},
    {"_Won_01", Given, WrapMode::Once, 1, false},
    {"_Idle_02", Given, WrapMode::Once, 1, true},
    {"_Collect_01", Given, WrapMode::Loop, 1, true},
    {"_Run_01", 0, WrapMode::Loop, 1, true},
    {"_Run_02", 0, WrapMode::Loop, 1, true},
    {"_Run_03", 0, WrapMode::Loop, 1, true},
    {"_Fall_01", 0.24f, WrapMode::Once, 1, true},
    {"_Slide_01", 0, WrapMode::Once, 1, true},
    {"", Given, WrapMode::Loop, 1, true},  // NONE, which plays the idle clip
};
// Checks only the number of rows, not their order. A value added in the middle of AnimType needs
// its row at the same place, else all kinds after it play their neighbour's clip.
static_assert(std::size(Kinds) == static_cast<std::size_t>(AnimType::NONE) + 1);

// Relies on PREPARE and all the skills following each other in AnimType.
bool TakesSpeed(AnimType kind) {
    return kind == AnimType::ATTACK || kind == AnimType::ATTACK2 || (kind >= AnimType::PREPARE && kind <= AnimType::SKILL10);
}

// Returns how many seconds of its present cycle a clip has played after this time. A cycle that has just ended still
// counts as the present one.
float WithinCycle(float time, float length) {
    // Also keeps fmod from dividing by 0, which would give NaN.
    if (length <= 0)
        return 0;
    if (time <= length)
        return time;
    // With a length of 2, the time 5 gives 1. The time 4 leaves a rest of 0, which means the end
    // of a cycle, so it gives 2.
    const float rest = std::fmod(time, length);
    return rest > 0 ? rest : length;
}

}  // namespace

// The Animation may be null here; a model without one is allowed.
AnimationCtrl::AnimationCtrl(VantorActorCtrl& owner) : m_kAnimation(owner.GetSceneObject().GetComponent<Animation>()) {}

void AnimationCtrl::SetAnimNames() {
    if (!m_kAnimation)
        return;
    const auto& states = m_kAnimation->States();
    // "Ani_Sproutling_Hurt_01" becomes "Sproutling_Hurt_01", and without the suffix of its kind,
    // "Sproutling". Any of the model's clips can be the first, so all suffixes are tried.
    std::string name = states.empty() ? "" : Replace(states.front()->Name(), "Ani_", "");
    for (const Kind& kind : Kinds)
        if (*kind.Suffix)
            name = Replace(name, kind.Suffix, "");
    // Drops a variant: "Sproutling_Red" becomes "Sproutling". Without an underscore, rfind returns
    // npos, and substr keeps the whole name.
    name = name.substr(0, name.rfind('_'));
    // Without a slash, npos + 1 wraps around to 0, so the whole name stays.
    m_sModelName = name.substr(name.rfind('/') + 1);
    // NONE has no clip of its own; CallAnim gives it that of IDLE. The empty variant also undoes
    // variants chosen earlier.
    for (int kind = 0; kind < static_cast<int>(AnimType::NONE); ++kind)
        SetAnimName(static_cast<AnimType>(kind), {});
}

void AnimationCtrl::SetAnimName(AnimType kind, std::string_view variant) {
    if (kind < AnimType::IDLE || kind >= AnimType::NONE)
        throw RangeError("No clip belongs to the animation " + ToText(kind) + ".");
    const std::string model = "Ani_" + m_sModelName;
    std::string name = model;
    if (!variant.empty())
        name.append("_").append(variant);
    name += Kinds[static_cast<int>(kind)].Suffix;
    // The replacement is built from the model's name without the variant: if
    // "Ani_Sproutling_Red_Hurt_01" is missing, HURT gets "Ani_Sproutling_Idle_01". Whether the
    // replacement exists isn't checked here; PlayAnimClip logs an error if it doesn't.
    if (!m_kAnimation->GetClip(name))
        name = model + (kind == AnimType::BORN ? "_Skill_01" : "_Idle_01");
    m_kAnimNames[kind] = {std::move(name)};
}

// A stored list has exactly one name, so callers can use front() without checking for an empty
// one.
const AnimationCtrl::Names& AnimationCtrl::NamesOf(AnimType kind) const {
    const auto found = m_kAnimNames.find(kind);
    if (found == m_kAnimNames.end())
        throw KeyError("The animation " + ToText(kind) + " has no clips.");
    return found->second;
}

int AnimationCtrl::CallAnim(AnimType kind, float fadeSeconds, WrapMode wrap, float speed, bool) {
    if (!m_kAnimation)
        return 0;
    // Unlike in SetAnimName, NONE is allowed.
    if (kind < AnimType::IDLE || kind > AnimType::NONE) {
        Log::Error("Out of range!" + ToText(kind));
        return 0;
    }
    // Ends the clips of all layers, so that nothing goes on playing beside the death, which has no
    // fade.
    if (kind == AnimType::DIE)
        Stop();
    const Kind& how = Kinds[static_cast<int>(kind)];
    if (how.FadeSeconds != Given)
        fadeSeconds = how.FadeSeconds;
    // A kind with a fixed mode ignores the caller's: "_Run_01" loops even if Once is given. ATTACK
    // keeps a given Loop, but turns Default into Once.
    if (how.Wrap != GivenOrOnce)
        wrap = how.Wrap;
    else if (wrap == WrapMode::Default)
        wrap = WrapMode::Once;
    // NONE borrows only the names of IDLE. Layer 1 and the restart come from its own row.
    return PlayAnimClip(kind, NamesOf(kind == AnimType::NONE ? AnimType::IDLE : kind), fadeSeconds, wrap, how.Layer, how.Restarts, speed);
}

// Whether the idle clip stands in for one that the model lacks. The idle clip then keeps its own wrap mode, layer and speed: else
// standing idle would end afterwards, or be too fast.
bool AnimationCtrl::IsBorrowed(AnimType kind, const std::string& name) const {
    // NONE, with its empty suffix, and STUN, whose suffix is that of IDLE, don't count as
    // borrowers: they do change the settings of the idle clip. Nor does BORN when it plays the
    // first skill, since that name has another ending.
    const std::string_view suffix = Kinds[static_cast<int>(kind)].Suffix, idle = Kinds[static_cast<int>(AnimType::IDLE)].Suffix;
    return !suffix.empty() && suffix != idle && name.ends_with(idle);
}

// The returned reference is to m_sCurAnimName, not to the entry in the list, so the next choice
// changes what it refers to.
const std::string& AnimationCtrl::Choose(const Names& names, int& index) {
    index = Random::Integer(0, static_cast<int>(names.size()));
    return m_sCurAnimName = names[static_cast<std::size_t>(index)];
}

int AnimationCtrl::PlayAnimClip(AnimType kind, const Names& names, float fadeSeconds, WrapMode wrap, int layer, bool restart, float speed) {
    int index = 0;
    const std::string& name = Choose(names, index);
    AnimationState* const state = m_kAnimation->GetState(name);
    // The result is then the same as after success, so callers can't tell the difference by it.
    if (!state) {
        Log::Error("no this anim:" + name);
        return index;
    }
    const bool isBorrowed = IsBorrowed(kind, name);
    if (!isBorrowed) {
        state->Wrap = wrap;
        state->Layer = layer;
    }
    // Has to come after the layer is set, since it compares the idle clip's layer with the new
    // one.
    LetIdleGoOnBelow(*state);
    if (restart)
        state->SetTime(0);
    // Other kinds but BORN leave the speed alone, so one from SetAnimSpeed stays in force for
    // them.
    if (TakesSpeed(kind) && !isBorrowed)
        state->Speed = speed;
    else if (kind == AnimType::BORN) {
        // PlayGetHeroAnim leaves this clip at speed 0.75, which would otherwise last. The caller's
        // fade time is dropped too.
        state->Speed = 1;
        fadeSeconds = 0;
    }
    m_kAnimation->CrossFade(name, fadeSeconds);
    return index;
}

// Moves the idle clip back to layer 0 if NONE or STUN has put it in the layer of the next clip. There, the next clip would fade it out
// for good, and the character would stand still afterwards.
void AnimationCtrl::LetIdleGoOnBelow(const AnimationState& next) const {
    AnimationState* const idle = m_kAnimation->GetState(NamesOf(AnimType::IDLE).front());
    // After STUN, the idle clip is in layer 1; an attack, also in layer 1, sends it back to 0.
    // When the next clip is the idle clip itself, it stays, or STUN would lose its layer at once.
    if (idle && idle != &next && idle->Layer == next.Layer)
        idle->Layer = 0;
}

// Doesn't look at the kind's row in Kinds: DIE doesn't stop the other clips here, and a wrap mode
// of Default is passed on as it is.
void AnimationCtrl::CallAnimWithTime(AnimType kind, float fadeSeconds, WrapMode wrap, int layer, float speed, float normalizedTime) {
    int index = 0;
    const std::string& name = Choose(NamesOf(kind), index);
    AnimationState* const state = m_kAnimation->GetState(name);
    if (!state)
        return Log::Error("[CallAnimWithTime]error:" + name);
    state->SetNormalizedTime(normalizedTime);
    if (!IsBorrowed(kind, name)) {
        state->Wrap = wrap;
        state->Layer = layer;
        state->Speed = speed;
    }
    LetIdleGoOnBelow(*state);
    m_kAnimation->CrossFade(name, fadeSeconds);
}

void AnimationCtrl::PlaySpeIdle() {
    // SetAnimName has already replaced a missing clip by the idle clip, so this branch plays that
    // too, from its start and without a fade.
    if (m_kAnimation->GetState(NamesOf(AnimType::SPE_IDLE).front()))
        CallAnim(AnimType::SPE_IDLE, 0, WrapMode::Default, 1, false);
    else
        CallAnim(AnimType::IDLE);
}

void AnimationCtrl::PlayGetHeroAnim() {
    const std::string& born = NamesOf(AnimType::BORN).front();
    AnimationState* const birth = m_kAnimation->GetState(born);
    if (birth) {
        // Leaves the last 0.8 seconds: a clip of 2 seconds starts at 1.2, and at speed 0.75 the
        // rest takes about 1.07 seconds. A clip shorter than 0.8 seconds is played from its start.
        birth->SetTime(std::max(birth->Length() - 0.8f, 0.0f));
        birth->Speed = 0.75f;
    }
    m_kAnimation->Stop();
    if (birth)
        m_kAnimation->CrossFade(born, 0.3f);

    const std::string& idle = NamesOf(AnimType::SPE_IDLE).front();
    AnimationState* const rest = m_kAnimation->GetState(idle);
    if (!rest)
        return;
    m_kAnimation->Stop(idle);
    // Loop and layer 0 are also what the row of IDLE says, so no IsBorrowed is needed if the idle
    // clip stands in.
    rest->Wrap = WrapMode::Loop;
    rest->Layer = 0;
    rest->SetTime(0);
    m_kAnimation->Rewind(idle);
    m_kAnimation->CrossFadeQueued(idle, 0.3f);
}

void AnimationCtrl::Stop() {
    if (m_kAnimation)
        m_kAnimation->Stop();
}

void AnimationCtrl::Stop(AnimType kind) {
    if (!m_kAnimation)
        return;
    const std::string& name = NamesOf(kind).front();
    // Else, stopping a HURT that the model lacks would halt the idle clip. Comparing names instead
    // of asking IsBorrowed also covers STUN, whose proper clip is the idle one.
    if (kind == AnimType::IDLE || name != NamesOf(AnimType::IDLE).front())
        m_kAnimation->Stop(name);
}

bool AnimationCtrl::SetAnimSpeed(AnimType kind, float speed) {
    const Names& names = NamesOf(kind);
    for (const std::string& name : names)
        if (AnimationState* const state = m_kAnimation->GetState(name); !state)
            Log::Error("m_kAnimation[sAnimNames[i]] != null" + name);
        else if (!IsBorrowed(kind, name))
            state->Speed = speed;
    // A missing state is only logged and doesn't change the result.
    return !names.empty();
}

void AnimationCtrl::Pause(bool pause) {
    if (!m_kAnimation || pause == m_bPaused)
        return;
    m_bPaused = pause;
    if (pause) {
        // A speed is set to 0 only once it has been stored, so the 0 can't take the place of the
        // speed to return to.
        for (const auto& state : m_kAnimation->States())
            if (m_kPausedSpeeds.emplace(state->Name(), state->Speed).second)
                state->Speed = 0;
        return;
    }
    // States are found again by name, so clips removed during the pause are skipped. A speed that
    // a stored clip was given during the pause is lost here.
    for (const auto& [name, speed] : m_kPausedSpeeds)
        if (AnimationState* const state = m_kAnimation->GetState(name))
            state->Speed = speed;
    // With old entries left, emplace would fail at the next pause, and those clips would go on
    // moving.
    m_kPausedSpeeds.clear();
}

bool AnimationCtrl::IsPlaying() const { return m_kAnimation->IsPlaying(); }

// Shared by the three queries below. Returns null without an Animation or a state; with several
// clips, it logs an error and uses the first.
AnimationState* AnimationCtrl::OnlyState(AnimType kind) const {
    if (!m_kAnimation)
        return nullptr;
    const Names& names = NamesOf(kind);
    if (names.size() > 1)
        Log::Error("Can't use GetAnimLength on random anime");
    return m_kAnimation->GetState(names.front());
}

// Goes by the clip's name: if the idle clip stands in for HURT, this is true for HURT while the
// character just stands idle.
bool AnimationCtrl::IsPlayingAnim(AnimType kind) const {
    const AnimationState* const state = OnlyState(kind);
    return state && m_kAnimation->IsPlaying(state->Name());
}

float AnimationCtrl::GetAnimLength(AnimType kind) const {
    const AnimationState* const state = OnlyState(kind);
    return state ? state->Length() : 0;
}

float AnimationCtrl::GetRemainLength(AnimType kind) const {
    const AnimationState* const state = OnlyState(kind);
    // For a clip of 2 seconds, the time 4.5 leaves 1.5, and the time 4 leaves 0.
    return state ? state->Length() - WithinCycle(state->Time(), state->Length()) : 0;
}

void AnimationCtrl::Sample(SceneObject& target, AnimType kind, float time) const {
    const std::string& name = NamesOf(kind).front();
    AnimationClip* const clip = m_kAnimation->GetClip(name);
    if (!clip)
        return Log::Error("[AnimationCtrl.Sample]no this anim:" + name);
    // A time equal to the length gives the last pose, not the first one of the next cycle.
    clip->Sample(target, WithinCycle(time, clip->Length()));
}

static const Class<AnimType> s_AnimType("AnimType");

const Class<AnimationCtrl> AnimationCtrl::s_Class("AnimationCtrl", [](Builder<AnimationCtrl>& c) {
    c.New<VantorActorCtrl&>();
    c.Function("SetAnimNames", &AnimationCtrl::SetAnimNames);
    c.Function("SetAnimName", &AnimationCtrl::SetAnimName);
    // CallAnim and Stop are overloaded, so each pointer needs its parameter types to be spelled
    // out.
    c.Function("CallAnim", Overload<AnimType>(&AnimationCtrl::CallAnim));
    c.Function("CallAnim", Overload<AnimType, bool>(&AnimationCtrl::CallAnim));
    c.Function("CallAnim", Overload<AnimType, float, WrapMode, bool>(&AnimationCtrl::CallAnim));
    c.Function("CallAnim", Overload<AnimType, float, WrapMode, float, bool>(&AnimationCtrl::CallAnim));
    c.OneErrorText("CallAnim");
    c.Function("CallAnimWithTime", &AnimationCtrl::CallAnimWithTime);
    c.Function("PlaySpeIdle", &AnimationCtrl::PlaySpeIdle);
    c.Function("PlayGetHeroAnim", &AnimationCtrl::PlayGetHeroAnim);
    c.Function("Stop", Overload<>(&AnimationCtrl::Stop));
    c.Function("Stop", Overload<AnimType>(&AnimationCtrl::Stop));
    c.OneErrorText("Stop");
    c.Function("SetAnimSpeed", &AnimationCtrl::SetAnimSpeed);
    c.Function("Pause", &AnimationCtrl::Pause);
    c.Function("IsPlaying", &AnimationCtrl::IsPlaying);
    c.Function("IsPlayingAnim", &AnimationCtrl::IsPlayingAnim);
    c.Function("GetAnimLength", &AnimationCtrl::GetAnimLength);
    c.Function("GetRemainLength", &AnimationCtrl::GetRemainLength);
    c.Function("Sample", &AnimationCtrl::Sample);
});
