#pragma once

#include "client/anim/tweens/uTween.h"

class Scrollbar;

// Fills its scroll bar, which serves as a meter: the handle grows. A full bar begins again from empty: an amount of 2.5
// shows as half full. The tween's value doesn't change meanwhile.
class uTweenScrollbar : public uTween<float> {
public:
    bool NeedCarry = false;  // an amount of exactly 1 shows as an empty bar, not as a full one

    static uTweenScrollbar* Begin(Scrollbar& bar, float from, float to, float duration, float delay);

    Scrollbar* CacheScrollbar() const;     // the Scrollbar on the tween's object
    void SetScrollbarValue(float amount);  // fills the bar up to this part of it

protected:
    void OnTweenUpdate(float factor, bool isFinished) override { SetScrollbarValue(Between(factor)); }

private:
    static const Class<uTweenScrollbar> s_Class;
};
