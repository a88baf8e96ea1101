/*
 * Runs a sequence of hold, flight and highlight on one object. PlayEffect ends any earlier run and
 * starts PlayRoutine, which waits out the hold and starts the first leg of the flight. From there
 * each leg's end starts the next one, and the last leads to Highlight, whose timer calls
 * FinishHighlight. The flags m_IsStopped, m_IsAway and m_HasFinished tell these callbacks and
 * OnDisabled how far the run has come.
 */
#include "client/ui/effects/EffectPlayer.h"

#include "client/anim/DelayTimeRemove.h"
#include "client/ui/effects/uTweenBezier.h"
#include "engine/base/Errors.h"
#include "engine/model/Animator.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

namespace {

void Hide(const Ref<SceneObject>& effect) {
    if (effect)  // it may be destroyed already when the whole panel is being destroyed
        effect->SetActive(false);
}

}  // namespace

void EffectPlayer::OnCreated() { ResetEffects(); }

void EffectPlayer::OnStarted() { BuildPath(); }

// Not called by OnCreated: the panel isn't in its place yet.
void EffectPlayer::BuildPath() {
    // Both OnStarted and PlayEffect call this, and whichever comes first fixes the home position
    // and the curve.
    if (std::exchange(m_HasPath, true))
        return;
    m_Home = GetTransform().Position();
    const Vector3 control = intervalTrans->Position(), end = toTrans->Position();
    for (int i = 0; i < PointCount; ++i) {
        // The parts go from 0.05 to 1, so the start is left out and the last point is exactly the
        // end.
        const float part = static_cast<float>(i + 1) / PointCount;
        m_Path[static_cast<std::size_t>(i)] = uTweenBezier::GetBezierPoint(part, m_Home, control, end);
    }
}

void EffectPlayer::PlayEffect(float, float, float, float playTime, float delayTime, float highlightTime) {
    EndEarlierRun();
    m_HighlightTime = highlightTime;
    m_IsStopped = false;
    ResetEffects();
    GetSceneObject().SetActive(true);
    BuildPath();
    m_Hold = StartRoutine(PlayRoutine(playTime, delayTime));
}

// Without this, an earlier run would go on moving the object and hiding the new run's effects, even after it was stopped.
void EffectPlayer::EndEarlierRun() {
    // A highlight timer of the earlier run can't be stopped here. It compares its own number with
    // m_Run and then does nothing.
    ++m_Run;
    StopRoutine(m_Hold);
    const bool isFlying = m_Leg && m_Leg->IsRunning();
    if (isFlying)
        m_Leg->Stop();
    // Both conditions are needed. During the highlight no leg is running, but the object is away;
    // after OnDisabled m_IsAway is false, but a leg may still be moving the object.
    if (isFlying || m_IsAway)
        GoHome();
}

Routine EffectPlayer::PlayRoutine(float playTime, float delayTime) {
    // From here until FinishHighlight, OnDisabled treats a disabling as a break in the run.
    m_HasFinished = false;
    const Ref icon = GetSceneObject().FindChild("Image_Icon");
    if (!icon)
        throw KeyError("\"" + Name() + "\" has no child \"Image_Icon\".");
    SetAnimated(true);
    holdEffect->SetActive(true);
    icon->SetActive(true);
    co_await Seconds(delayTime);
    StopHold();
    icon->SetActive(false);
    moveEffect->SetActive(true);
    m_IsAway = true;
    // All legs take the same time: with a playTime of 2, each takes 0.1 seconds. Where the points
    // lie further apart, the object flies faster.
    MoveToPoint(0, playTime / PointCount);
}

void EffectPlayer::MoveToPoint(int point, float seconds) {
    m_Leg = Tween::WorldPosition(GetTransform(), m_Path[static_cast<std::size_t>(point)], seconds)
                ->SetEasing(Easing::Linear)
                ->OnDone({this, [this, point, seconds](const Tween::Handle&) { OnPointReached(point, seconds); }})
                ->Start();
}

void EffectPlayer::OnPointReached(int point, float seconds) {
    // After OnDisabled, the leg under way ends here. It starts no further leg, but has moved the
    // object, which therefore goes home once more.
    if (m_IsStopped)
        GoHomeAfterStop();
    else if (point + 1 < PointCount)
        MoveToPoint(point + 1, seconds);
    else
        Highlight();
}

void EffectPlayer::Highlight() {
    moveEffect->SetActive(false);
    highlightEffect->SetActive(true);
    highlightEffect->Need<DelayTimeRemove>().SetDelayCallBack(m_HighlightTime, {this, [this, run = m_Run] {
                                                                                    if (run == m_Run)
                                                                                        FinishHighlight();
                                                                                }});
}

void EffectPlayer::FinishHighlight() {
    highlightEffect->SetActive(false);
    // Has to be set before the object becomes inactive, or OnDisabled would take this normal end
    // for a break.
    m_HasFinished = true;
    GetSceneObject().SetActive(false);
    GoHome();
}

void EffectPlayer::OnDisabled() {
    if (m_HasFinished)
        return;
    // A part of the flight that is under way still comes to its end, unseen.
    m_IsStopped = true;
    ResetEffects();
    // Makes the object itself inactive, even if only a parent was, so that it doesn't reappear
    // when its panel opens again.
    GetSceneObject().SetActive(false);
    GoHomeAfterStop();
}

void EffectPlayer::GoHome() {
    m_IsAway = false;
    GetTransform().SetPosition(m_Home);
}

void EffectPlayer::GoHomeAfterStop() {
    m_IsAway = false;
    // With a home of zero, the object is left where it is.
    if (m_Home != Vector3::Zero)
        GoHome();
}

void EffectPlayer::ResetEffects() {
    // The Animator is switched off only if the hold effect is showing; otherwise it's left as it
    // is.
    if (holdEffect && holdEffect->IsActive())
        StopHold();
    Hide(moveEffect);
    Hide(highlightEffect);
}

void EffectPlayer::StopHold() {
    SetAnimated(false);
    Hide(holdEffect);
}

void EffectPlayer::SetAnimated(bool on) {
    if (auto* const animator = GetSceneObject().GetComponent<Animator>())
        animator->SetEnabled(on);
}

const Class<EffectPlayer> EffectPlayer::s_Class("EffectPlayer", [](Builder<EffectPlayer>& c) {
    c.Base<Behaviour>();
    c.Needed("holdEffect", &EffectPlayer::holdEffect);
    c.Needed("moveEffect", &EffectPlayer::moveEffect);
    c.Needed("highlightEffect", &EffectPlayer::highlightEffect);
    c.Needed("intervalTrans", &EffectPlayer::intervalTrans);
    c.Needed("toTrans", &EffectPlayer::toTrans);
    c.Function("PlayEffect", &EffectPlayer::PlayEffect, Defaults(0.5f));
    c.OneErrorText("PlayEffect");
});
