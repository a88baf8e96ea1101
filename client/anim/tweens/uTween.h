#pragma once

#include "client/anim/tweens/uTweener.h"

// Base of the tweens that go from one value to another. Only its derived classes can be used.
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
    uTween() = default;  // content and scripts can only make derived classes

    void OnTweenUpdate(float factor, bool) override {
        if constexpr (requires(T value) { value + value* factor; })  // tweens of other types, such as references, override this
            SetValue(Between(factor));
    }

    // Implements Begin for derived classes. Calls SetValue with the start value at once. With no duration, also shows the end value and
    // disables the tween, without calling onFinished.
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

    // Returns the value at this part of the way; also below 0 and above 1.
    T Between(float factor) const { return from + (to - from) * factor; }

private:
    static const Class<uTween> s_Class;

    T m_Value{};
};
