#pragma once

#include "client/anim/tweens/uTweener.h"

// A tween between two values. Classes below it that move something real override Value and SetValue; with the ones here,
// whoever uses the tween reads the value.
template <class T>
class uTween : public uTweener {
public:
    T from{};
    T to{};

    virtual T Value() const { return m_Value; }
    virtual void SetValue(const T& value) { m_Value = value; }

    void SetStartToCurrentValue() override { from = Value(); }
    void SetEndToCurrentValue() override { to = Value(); }
    void SetCurrentValueToStart() override { SetValue(from); }
    void SetCurrentValueToEnd() override { SetValue(to); }

protected:
    uTween() = default;  // content and scripts make only those below it

    void OnTweenUpdate(float factor, bool) override {
        if constexpr (requires(T value) { value + value* factor; })  // other kinds of values have a way of their own
            SetValue(Between(factor));
    }

    // Begin, as all these classes have it: the start value shows at once, and with no duration the end value, without
    // any word to listeners.
    template <class Member>
    static Member* BeginBetween(SceneObject& object, const T& from, const T& to, float duration, float delay) {
        Member* const tween = uTweener::Begin<Member>(object, duration);
        if (!tween)
            return nullptr;
        tween->SetValue(from);
        tween->from = from;
        tween->to = to;
        tween->delay = delay;
        tween->EndIfInstant();
        return tween;
    }

    // At this part of the way, and beyond its ends.
    T Between(float factor) const { return from + (to - from) * factor; }

private:
    static const Class<uTween> s_Class;

    T m_Value{};
};
