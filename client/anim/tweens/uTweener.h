#pragma once

#include "client/anim/tweens/EaseManager.h"
#include "engine/math/Curve.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/script/Event.h"

#include <string>
#include <utility>

class SceneObject;

enum class Direction : int { Reverse = -1, Toggle = 0, Forward = 1 };

// The pointer events that can play tweens.
enum class Trigger : int { OnPointerEnter, OnPointerDown, OnPointerClick, OnPointerUp, OnPointerExit };

// Base of all tweens: components that change a value of their object over time, while they are enabled. Scripts start a
// tween with the Begin function of its class, which most tweens have. A tween that is part of a layout plays as soon as it is enabled.
//
// A tween that plays once disables itself at its end. Then it calls onFinished, onActionWhenFinished and, on the components
// of eventReceiver, the function that callWhenFinished names. If Begin gets a duration of 0, the end value is there at once, and none of
// these is called. If Begin uses a tween again, onFinished and onActionWhenFinished still have their old listeners.
//
// A tween that has played once stays disabled when its object is shown again. Effects, timelines and hints use their objects again
// and again, so there it would only play the first time: use a clip or particles instead, or call Play(true, true) each time.
class uTweener : public Behaviour {
public:
    enum class Style : int { Once, Loop, PingPong };

    EaseType method = EaseType::linear;
    Style style = Style::Once;
    // Used when the method is none, and applied twice: halfway, the tween shows curve(curve(0.5)). Begin removes the curve's keys.
    Curve animationCurve;
    bool ignoreTimeScale = true;  // true: runs in real time, also while game time stands still
    float delay = 0;              // seconds; counts again whenever the tween is enabled
    float duration = 1;
    bool steeperCurves = false;  // layouts and scripts set it; it changes nothing
    int tweenGroup = 0;          // a uPlayTween only plays tweens of its own group; Begin only reuses tweens of group 0

    Event<> onFinished;              // called when a tween that plays once has ended
    Callback<void()> onUpdate;       // after every step
    Ref<SceneObject> eventReceiver;  // the object on which callWhenFinished is called
    std::string callWhenFinished;
    Callbacks<> onActionWhenFinished;  // called when a tween that plays once has ended, after onFinished

    // The tween that is calling its listeners at its end. Nothing at other times.
    static inline Ref<uTweener> current;

    // Returns the object's tween of this class and group 0, or a new one, ready to play once from the start. Null, and an error in the
    // log, if the object can't have one.
    template <class T> static T* Begin(SceneObject& object, float duration) {
        return static_cast<T*>(Begin(Class<T>::Info(), object, duration));
    }
    // Disables the tweens that a copy from a pool has, but its template lacks: scripts have added them while the copy
    // was in use. Else they would go on when the copy is used again.
    static void EndAddedOnes(const SceneObject& original, const SceneObject& copy);

    void Play(bool forward);              // goes on from the present tweenFactor
    void Play(bool forward, bool reset);  // with reset, first goes back to the start of the direction in which it played last
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle();                        // plays in the other direction; at its start, always forward
    void ResetToBeginning();              // shows the value at the start of its direction, but doesn't enable the tween

    // Replaces the functions of onFinished with those of another event.
    void SetOnFinished(const Event<>& listeners) { onFinished = listeners; }
    void AddOnFinished(Callback<void()> listener) { onFinished.Add(std::move(listener)); }
    void RemoveOnFinished(const Callback<void()>& listener) { onFinished.Remove(listener); }
    // Replaces all functions of onActionWhenFinished with this one.
    void SetActionOnFinished(Callback<void()> action) { onActionWhenFinished = std::move(action); }

    // How far the tween is between its start and its end, from 0 to 1, before easing. In a loop that plays in reverse,
    // this falls below 0.
    float TweenFactor() const { return m_PlayFactor; }
    void SetTweenFactor(float factor);
    // How much tweenFactor changes in a second; negative in reverse.
    float AmountPerDelta();
    Direction GetDirection() { return AmountPerDelta() < 0 ? Direction::Reverse : Direction::Forward; }

    // Shows the value at this tweenFactor, with easing, whatever isFinished is.
    void Sample(float factor, bool isFinished);
    // Plays on by the time of the present frame.
    void Advance();

    // Makes the tween's present value its start value, if the tween supports this.
    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}    // makes the tween's present value its end value, if the tween supports this
    virtual void SetCurrentValueToStart() {}  // shows the start value, if the tween supports this
    virtual void SetCurrentValueToEnd() {}    // shows the end value, if the tween supports this

    void OnStarted() override { Advance(); }
    void OnFrame() override { Advance(); }
    void OnDisabled() override { m_Started = false; }

protected:
    // Call at the end of every Begin: with no duration, shows the end value and disables the tween, without calling onFinished.
    void EndIfInstant();

    // Shows the value for this factor, after easing: 0 is the start value, 1 the end value. Some easings go below 0 and above 1.
    virtual void OnTweenUpdate(float factor, bool isFinished) = 0;

private:
    static const Class<uTweener> s_Class;

    static uTweener* Begin(const ClassInfo& type, SceneObject& object, float duration);
    void Finish();
    void TellFinished();

    bool m_Started = false;     // m_StartTime is set
    float m_StartTime = 0;      // when the delay is over
    float m_RateDuration = 0;   // the duration that m_Rate was made for
    float m_Rate = 1000;
    float m_PlayFactor = 0;     // from 0 to 1; below 0 in a loop that plays in reverse
};
