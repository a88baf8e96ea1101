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

// Base of all tweens: components that move a value of their object over time, by their own clock and as long as they are
// switched on. Screens start them by the Begin of their class, or they stand in a layout and are played from there.
//
// A tween that plays once switches itself off at its end and says so: to the listeners of onFinished, then to each of
// onActionWhenFinished, then with a message to eventReceiver. Begin leaves listeners of earlier uses where they are.
//
// It stays off when its object is shown again. Effects, timelines and hints are copies that are used many times: what moves
// each time is a clip or particles, or a script says Play(true, true) to the tween, which then begins anew.
class uTweener : public Behaviour {
public:
    enum class Style : int { Once, Loop, PingPong };

    EaseType method = EaseType::linear;
    Style style = Style::Once;
    Curve animationCurve;        // in place of a method
    bool ignoreTimeScale = true;
    float delay = 0;             // seconds; anew after every switching on
    float duration = 1;
    bool steeperCurves = false;  // layouts and scripts set it; it changes nothing
    int tweenGroup = 0;          // Begin takes those of group 0 only

    Event<> onFinished;
    Callback<void()> onUpdate;   // after every step
    Ref<SceneObject> eventReceiver;
    std::string callWhenFinished;
    Callbacks<> onActionWhenFinished;

    // The one whose end is being told; none at other times.
    static inline Ref<uTweener> current;

    // The tween of this class and group 0 on the object, a new one if there is none, ready to play once from the start.
    // None, with an error line, if the object can't have one.
    template <class T> static T* Begin(SceneObject& object, float duration) {
        return static_cast<T*>(Begin(Class<T>::Info(), object, duration));
    }
    // Ends those on a copy that its original lacks. Else they would go on when the copy is somebody else, and carry him off.
    static void EndAddedOnes(const SceneObject& original, const SceneObject& copy);

    void Play(bool forward);              // from where it is
    void Play(bool forward, bool reset);  // from the start of the direction that it had
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Toggle();                        // the other way; from the start forward
    void ResetToBeginning();              // of its direction; doesn't switch it on

    void SetOnFinished(const Event<>& listeners) { onFinished = listeners; }
    void AddOnFinished(Callback<void()> listener) { onFinished.Add(std::move(listener)); }
    void RemoveOnFinished(const Callback<void()>& listener) { onFinished.Remove(listener); }
    void SetActionOnFinished(Callback<void()> action) { onActionWhenFinished = std::move(action); }

    // How much of the way is behind it, from 0 to 1, before easing.
    float TweenFactor() const { return m_PlayFactor; }
    void SetTweenFactor(float factor);
    // How much of it a second brings; negative in reverse.
    float AmountPerDelta();
    Direction GetDirection() { return AmountPerDelta() < 0 ? Direction::Reverse : Direction::Forward; }

    // Shows the value at this part of the way.
    void Sample(float factor, bool isFinished);
    // The step of a frame.
    void Advance();

    // Between the value that is shown and those at the ends of the way.
    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}
    virtual void SetCurrentValueToStart() {}
    virtual void SetCurrentValueToEnd() {}

    void OnStarted() override { Advance(); }
    void OnFrame() override { Advance(); }
    void OnDisabled() override { m_Started = false; }

protected:
    // The last step of every Begin: with no duration, the end shows at once, without any word to listeners.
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
