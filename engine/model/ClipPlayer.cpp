#include "engine/model/ClipPlayer.h"

#include "engine/frame/Clock.h"
#include "engine/log/ScriptError.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptValue.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <utility>

namespace {

// A short loop may be played many times within one step. Only the calls of the last rounds are made.
constexpr double MostRounds = 10;

struct Call {
    Ref<SceneObject> Target;
    std::string Method, Text;

    void Make() const {
        SceneObject* target = Target.Get();
        if (!target)
            return;
        try {
            if (Text.empty())
                target->SendMessage(Method);
            else
                target->SendMessage(Method, Text);
        } catch (const std::exception& error) {
            LogException(error);
        }
    }
};

std::vector<ClipPlayer*> s_Players;  // in the order of making
std::vector<FieldChange> s_Changes;
std::vector<Call> s_Calls;
int s_StepCount = 0;

bool MadeEarlier(const ClipPlayer* a, const ClipPlayer* b) { return a->Id() < b->Id(); }

}  // namespace

void ClipPlayer::OnEnabled() { s_Players.insert(std::upper_bound(s_Players.begin(), s_Players.end(), this, MadeEarlier), this); }

void ClipPlayer::OnDisabled() { std::erase(s_Players, this); }

int ClipPlayer::StepCount() { return s_StepCount; }

void ClipPlayer::AdvanceAll() {
    ++s_StepCount;
    const float deltaTime = Clock::DeltaTime();
    for (ClipPlayer* player : s_Players)
        player->Advance(deltaTime);
    // Setters and methods may play, stop and destroy anything, so they only run after the loop over the players.
    for (const FieldChange& change : std::exchange(s_Changes, {}))
        change.Make();
    for (const Call& call : std::exchange(s_Calls, {}))
        call.Make();
}

void ClipPlayer::ShowPose(std::span<ModelPose::Part* const> parts) { m_Pose.Show(parts, s_Changes); }

void ClipPlayer::CallMethods(const AnimationClip& clip, WrapMode wrap, double from, double to) {
    const double length = clip.Length();
    if (clip.m_Calls.empty() || !(to > from))
        return;
    const bool repeats = length > 0 && (wrap == WrapMode::Loop || wrap == WrapMode::PingPong);
    const double lastRound = repeats ? std::floor(to / length) : 0;
    // Calls at the clip's very end are due when the next round starts. So this begins one round before that of `from`.
    const int rounds = repeats ? static_cast<int>(std::min(lastRound - std::floor(from / length) + 1, MostRounds)) : 0;
    for (int i = rounds; i >= 0; --i) {
        const double round = lastRound - i;
        const bool isBackwards = wrap == WrapMode::PingPong && std::fmod(round, 2) != 0;
        for (std::size_t place = 0; place < clip.m_Calls.size(); ++place) {
            const ClipCall& call = clip.m_Calls[isBackwards ? clip.m_Calls.size() - 1 - place : place];
            // A call at the point where a PingPong clip turns belongs to two rounds, and only the later one makes it.
            // Round -1 was never played.
            const bool isAtEnd = repeats && (isBackwards ? call.Time <= 0 : call.Time >= length);
            if (isAtEnd && (wrap == WrapMode::PingPong || round == -1))
                continue;
            const double time = round * length + (isBackwards ? length - call.Time : call.Time);
            // In a clip that doesn't repeat, the calls at its very end are made, too.
            if ((from <= time && time < to) || (!repeats && from < length && call.Time >= length && to >= length))
                s_Calls.push_back({&GetSceneObject(), call.Method, call.Text});
        }
    }
}
