#pragma once

#include "engine/frame/Routine.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// On the panel of the waiting overlay: shows its content after a delay, unless the panel becomes inactive before.
class FloatDelayCtrl final : public Behaviour {
public:
    // Starts a delay in seconds. Earlier ones go on.
    void StartTimeCounter(float delayTime, bool isHideText) { StartRoutine(TimeDelay(delayTime, isHideText)); }

private:
    static const Class<FloatDelayCtrl> s_Class;

    Routine TimeDelay(float delayTime, bool isHideText);
};
