#include "client/anim/tweens/uTweener.h"

#include "engine/base/Restore.h"
#include "engine/frame/Clock.h"
#include "engine/log/Log.h"
#include "engine/log/ScriptError.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <cmath>
#include <exception>
#include <optional>
#include <utility>

uTweener* uTweener::Begin(const ClassInfo& type, SceneObject& object, float duration) {
    uTweener* tween = nullptr;
    for (Component* component : object.GetComponents(type))
        if (auto* const candidate = static_cast<uTweener*>(component); candidate->tweenGroup == 0) {
            tween = candidate;
            break;
        }
    if (!tween)
        tween = static_cast<uTweener*>(object.AddComponent(type));
    if (!tween) {
        Log::Error("Unable to add " + type.Name + " to " + ToText(&object));
        return nullptr;
    }
    tween->m_Started = false;
    tween->duration = duration;
    tween->m_PlayFactor = 0;
    tween->m_Rate = std::abs(tween->AmountPerDelta());
    tween->style = Style::Once;
    tween->animationCurve = Curve();
    tween->eventReceiver = nullptr;
    tween->callWhenFinished.clear();
    tween->SetEnabled(true);
    return tween;
}

void uTweener::EndAddedOnes(const SceneObject& original, const SceneObject& copy) {
    for (Component* const tween : copy.GetComponents(Class<uTweener>::Info()))
        if (!original.GetComponent(tween->GetClass()))
            static_cast<uTweener*>(tween)->SetEnabled(false);
}

void uTweener::EndIfInstant() {
    if (duration > 0)
        return;
    Sample(1, true);
    SetEnabled(false);
}

void uTweener::Advance() {
    const float deltaTime = ignoreTimeScale ? Clock::UnscaledDeltaTime() : Clock::DeltaTime();
    const float time = ignoreTimeScale ? Clock::UnscaledTime() : Clock::Time();
    if (!m_Started) {
        m_Started = true;
        m_StartTime = time + delay;
    }
    if (time < m_StartTime)
        return;
    m_PlayFactor += AmountPerDelta() * deltaTime;

    const auto behindPoint = [](float number) { return number - std::floor(number); };
    if (style == Style::Loop) {
        if (m_PlayFactor > 1)  // in reverse, a loop stays at its start
            m_PlayFactor = behindPoint(m_PlayFactor);
    } else if (style == Style::PingPong) {
        if (m_PlayFactor > 1 || m_PlayFactor < 0) {
            m_PlayFactor = m_PlayFactor > 1 ? 1 - behindPoint(m_PlayFactor) : behindPoint(-m_PlayFactor);
            m_Rate = -m_Rate;
        }
    } else if (duration == 0 || m_PlayFactor > 1 || m_PlayFactor < 0) {
        return Finish();
    }
    Sample(m_PlayFactor, false);
}

void uTweener::Sample(float factor, bool isFinished) {
    const float part = Math::Clamp01(factor);
    // The curve is applied to its own result: layouts have curves that were drawn to look right this way.
    OnTweenUpdate(
        method == EaseType::none ? animationCurve.Evaluate(animationCurve.Evaluate(part)) : EaseManager::EasingFromType(0, 1, part, method),
        isFinished);
    if (onUpdate)
        onUpdate();
}

namespace {

// Runs one step of a tween's end and logs its exception, so that the next steps still run.
void TryAtTheEnd(const auto& step) try { step(); } catch (const std::exception& error) {
    LogException(error, "at the end of a tween");
}

}  // namespace

void uTweener::Finish() {
    m_PlayFactor = Math::Clamp01(m_PlayFactor);
    TryAtTheEnd([this] { Sample(m_PlayFactor, true); });
    SetEnabled(false);
    m_Started = false;  // OnDisabled does this, too, but isn't called on an inactive object
    if (current.Id() != Id())  // unless its listeners are being called already. Compares Ids, as a listener may have destroyed the tween
        TellFinished();
}

void uTweener::TellFinished() {
    const Restore telling(current, Ref(this));
    onFinished();
    for (const Callback<void()>& action : onActionWhenFinished.Listeners())
        TryAtTheEnd(action);
    if (eventReceiver && !callWhenFinished.empty())
        eventReceiver->SendMessage(callWhenFinished, this);
}

void uTweener::Play(bool forward) {
    const float rate = std::abs(AmountPerDelta());
    m_Rate = forward ? rate : -rate;
    SetEnabled(true);
    Advance();
}

void uTweener::Play(bool forward, bool reset) {
    if (reset)
        ResetToBeginning();
    Play(forward);
}

void uTweener::Toggle() {
    const float rate = AmountPerDelta();
    m_Rate = m_PlayFactor > 0 ? -rate : std::abs(rate);
    SetEnabled(true);
}

void uTweener::ResetToBeginning() {
    m_Started = false;
    m_PlayFactor = AmountPerDelta() < 0 ? 1 : 0;
    Sample(m_PlayFactor, false);
}

void uTweener::SetTweenFactor(float factor) { m_PlayFactor = Math::Clamp01(factor); }

float uTweener::AmountPerDelta() {
    if (duration != m_RateDuration) {
        m_RateDuration = duration;
        m_Rate = std::copysign(duration > 0 ? 1 / duration : 1000, m_Rate);
    }
    return m_Rate;
}

const Class<uTweener> uTweener::s_Class("Motiva.uTweener", [](Builder<uTweener>& c) {
    c.Base<Behaviour>();
    c.Field("method", &uTweener::method);
    c.Field("style", &uTweener::style);
    c.Field("animationCurve", &uTweener::animationCurve);
    c.Field("ignoreTimeScale", &uTweener::ignoreTimeScale);
    c.Field("delay", &uTweener::delay);
    c.Field("duration", &uTweener::duration);
    c.Field("steeperCurves", &uTweener::steeperCurves);
    c.Field("tweenGroup", &uTweener::tweenGroup);
    c.Field("onFinished", &uTweener::onFinished);
    c.Field("eventReceiver", &uTweener::eventReceiver);
    // The name of a function that is called on the components of eventReceiver, with the tween, when a tween that plays once has ended.
    // Scripts see an empty name as nil.
    c.Field(
        "callWhenFinished", &uTweener::callWhenFinished,
        [](uTweener& tween) { return tween.callWhenFinished.empty() ? std::nullopt : std::optional(tween.callWhenFinished); },
        [](uTweener& tween, std::optional<std::string> name) { tween.callWhenFinished = name.value_or(""); });

    c.Variable("current", &uTweener::current);
    c.Variable("onUpdate", &uTweener::onUpdate);
    c.Variable("onActionWhenFinished", &uTweener::onActionWhenFinished);
    c.Property("tweenFactor", &uTweener::TweenFactor, &uTweener::SetTweenFactor);
    c.Property("amountPerDelta", &uTweener::AmountPerDelta);
    c.Property("direction", &uTweener::GetDirection);

    c.Function("SetOnFinished", &uTweener::SetOnFinished);
    c.Function("AddOnFinished", &uTweener::AddOnFinished);
    c.Function("RemoveOnFinished", &uTweener::RemoveOnFinished);
    c.Function("SetActionOnFinished", &uTweener::SetActionOnFinished);
    c.Function("Sample", &uTweener::Sample);
    c.Function("PlayForward", &uTweener::PlayForward);
    c.Function("PlayReverse", &uTweener::PlayReverse);
    c.Function("Play", Overload<bool>(&uTweener::Play));
    c.Function("Play", Overload<bool, bool>(&uTweener::Play));
    c.Function("ResetToBeginning", &uTweener::ResetToBeginning);
    c.Function("Toggle", &uTweener::Toggle);
    c.Function("SetStartToCurrentValue", &uTweener::SetStartToCurrentValue);
    c.Function("SetEndToCurrentValue", &uTweener::SetEndToCurrentValue);
    c.Function("SetCurrentValueToStart", &uTweener::SetCurrentValueToStart);
    c.Function("SetCurrentValueToEnd", &uTweener::SetCurrentValueToEnd);
});

namespace {

const Class<uTweener::Style> s_StyleClass("Motiva.uTweener.Style");

const Class<Direction> s_DirectionClass("Motiva.Direction");

const Class<Trigger> s_TriggerClass("Motiva.Trigger");

}  // namespace
