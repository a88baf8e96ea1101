#include "engine/model/AnimationState.h"

#include "engine/frame/Clock.h"
#include "engine/math/Math.h"
#include "engine/model/ClipPlayer.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <cmath>

AnimationState::AnimationState(std::string name, AnimationClip* clip) : m_Name(std::move(name)) {
    m_Part.Clip = clip;
    m_Part.Weight = 0;
    m_Length = clip ? clip->Length() : 0;
}

void AnimationState::SetTime(float time) {
    m_Time = std::isfinite(time) ? time : 0;
    m_TimeWrittenAfter = ClipPlayer::StepCount();
}

void AnimationState::SetWeight(float weight) { m_Part.Weight = Math::Clamp01(weight); }

WrapMode AnimationState::WrapInUse() const {
    const WrapMode wrap = Wrap == WrapMode::Default && Clip() ? Clip()->Wrap() : Wrap;
    return wrap == WrapMode::Default ? WrapMode::Once : wrap;
}

void AnimationState::Begin(float weight) {
    m_IsPlaying = true;
    m_BegunIn = Clock::FrameCount();
    m_Part.Weight = weight;
    m_FadeLeft = 0;
    m_FadeTarget = 1;
}

void AnimationState::End(bool keepsWrittenTime) {
    m_IsPlaying = m_IsOver = false;
    m_Part.Weight = 0;
    m_FadeLeft = 0;
    if (!keepsWrittenTime || m_TimeWrittenAfter != ClipPlayer::StepCount())
        m_Time = 0;
}

bool AnimationState::FadeTo(float weight, float seconds) {
    // This fade is under way already. Scripts may ask for it in every frame, which doesn't make it longer.
    if (m_FadeLeft > 0 && m_FadeTarget == weight) {
        m_FadeLeft = std::min(m_FadeLeft, seconds);
        return false;
    }
    m_FadeTarget = weight;
    m_FadeLeft = seconds;
    m_FadeBegunIn = Clock::FrameCount();
    return true;
}

bool AnimationState::MoveOn(float deltaTime) {
    const int frame = Clock::FrameCount();
    if (m_FadeLeft > 0 && m_FadeBegunIn != frame) {
        const bool isDone = deltaTime >= m_FadeLeft;
        m_Part.Weight = isDone ? m_FadeTarget : m_Part.Weight + (m_FadeTarget - m_Part.Weight) * (deltaTime / m_FadeLeft);
        m_FadeLeft = isDone ? 0 : m_FadeLeft - deltaTime;
        if (isDone && m_FadeTarget == 0)
            return false;
    }
    // In the frame in which the clip is started, its time doesn't go on yet.
    if (m_BegunIn != frame)
        m_Time += static_cast<double>(deltaTime * Speed);
    if (std::isnan(m_Time))  // scripts may set a speed that is no finite number
        m_Time = 0;
    const WrapMode wrap = WrapInUse();
    m_Part.Moment = AnimationClip::MomentAt(m_Time, m_Length, wrap);
    m_Part.Layer = Layer;
    m_IsOver = wrap == WrapMode::Once && m_BegunIn != frame && ((Speed > 0 && m_Time >= m_Length) || (Speed < 0 && m_Time <= 0));
    // A clip that has ended stays until its fade is done: else the model would jump.
    return !m_IsOver || m_FadeLeft > 0;
}

const Class<AnimationState> AnimationState::s_Class("AnimationState", [](Builder<AnimationState>& c) {
    c.Property("Name", &AnimationState::Name);
    c.Property("Clip", &AnimationState::Clip);
    c.Property("Length", &AnimationState::Length);
    c.Property("Time", &AnimationState::Time, &AnimationState::SetTime);
    c.Property("NormalizedTime", &AnimationState::NormalizedTime, &AnimationState::SetNormalizedTime);
    c.Property("Weight", &AnimationState::Weight, &AnimationState::SetWeight);
    c.Variable("Speed", &AnimationState::Speed);
    c.Variable("Wrap", &AnimationState::Wrap);
    c.Variable("Layer", &AnimationState::Layer);
});
