#pragma once

#include "engine/frame/Routine.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// On the panel of the waiting overlay: lets its content appear after a while. Nothing of that is left once the panel is
// switched off.
class FloatDelayCtrl final : public Behaviour {
public:
    // Adds to those that are under way.
    void StartTimeCounter(float delayTime, bool isHideText) { StartRoutine(TimeDelay(delayTime, isHideText)); }

private:
    static const Class<FloatDelayCtrl> s_Class;

    Routine TimeDelay(float delayTime, bool isHideText);
};
