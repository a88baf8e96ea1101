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

// Base of all tweens: components that change a value of their object over time, while they are enabled. Scripts start them by the Begin
// of their class, or a layout contains them and they are played from there.
//
// A tween that plays once disables itself at its end. Then it calls onFinished and onActionWhenFinished, and sends the message
// callWhenFinished to eventReceiver. Begin keeps the listeners of earlier uses.
//
// It stays disabled when its object is shown again. So it only plays once in effects, timelines and hints, whose objects are used again
// and again: use a clip or particles there, or call Play(true, true) each time, which begins anew.
class uTweener : public Behaviour {
public:
    enum class Style : int { Once, Loop, PingPong };

    EaseType method = EaseType::linear;
    Style style = Style::Once;
    Curve animationCurve;        // used when the method is none
    bool ignoreTimeScale = true;
    float delay = 0;             // seconds; counts again whenever the tween is enabled
    float duration = 1;
    bool steeperCurves = false;  // layouts and scripts set it; it changes nothing
    int tweenGroup = 0;          // Begin only uses tweens of group 0 again

    Event<> onFinished;
    Callback<void()> onUpdate;   // after every step
    Ref<SceneObject> eventReceiver;
    std::string callWhenFinished;
    Callbacks<> onActionWhenFinished;

    // The tween that is calling its listeners at its end. Nothing at other times.
    static inline Ref<uTweener> current;

    // Returns the object's tween of this class and group 0, or a new one, ready to play once from the start. Null, and an error in the
    // log, if the object can't have one.
    template <class T> static T* Begin(SceneObject& object, float duration) {
        return static_cast<T*>(Begin(Class<T>::Info(), object, duration));
    }
    // Disables the tweens of a used copy that its template lacks: else they would go on in the copy's next use, and carry it off.
    static void EndAddedOnes(const SceneObject& original, const SceneObject& copy);

    void Play(bool forward);              // from where it is
    void Play(bool forward, bool reset);  // with reset, from the start of its last direction
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle();                        // turns round; at the start, it always plays forward
    void ResetToBeginning();              // shows the start of its direction, but doesn't enable it

    void SetOnFinished(const Event<>& listeners) { onFinished = listeners; }
    void AddOnFinished(Callback<void()> listener) { onFinished.Add(std::move(listener)); }
    void RemoveOnFinished(const Callback<void()>& listener) { onFinished.Remove(listener); }
    void SetActionOnFinished(Callback<void()> action) { onActionWhenFinished = std::move(action); }

    // How much of the way is behind it, from 0 to 1, before easing.
    float TweenFactor() const { return m_PlayFactor; }
    void SetTweenFactor(float factor);
    // How much tweenFactor changes in a second; negative in reverse.
    float AmountPerDelta();
    Direction GetDirection() { return AmountPerDelta() < 0 ? Direction::Reverse : Direction::Forward; }

    // Shows the value at this part of the way.
    void Sample(float factor, bool isFinished);
    // Goes on by the time of one frame.
    void Advance();

    // Takes the value that is shown now as the start of the way.
    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}
    virtual void SetCurrentValueToStart() {}
    virtual void SetCurrentValueToEnd() {}

    void OnStarted() override { Advance(); }
    void OnFrame() override { Advance(); }
    void OnDisabled() override { m_Started = false; }

protected:
    // Call at the end of every Begin: with no duration, shows the end value and disables the tween, without calling onFinished.
    void EndIfInstant();

    // Shows the value at this eased part of the way, which easings may carry below 0 and above 1.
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
    float m_PlayFactor = 0;     // between two frames, it may be beyond the ends
};
