#pragma once

#include "engine/frame/Routine.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// Belongs on UI_NetConnecting_Panel, the panel of the waiting overlay, which needs the children "Image_BG", "Image_BG/Image/Text" and
// "Button_Recover". Shows the panel's content after a delay, unless the panel becomes inactive before.
class FloatDelayCtrl final : public Behaviour {
public:
    // Starts a delay in seconds. Earlier delays go on. With isHideText, the content is shown without its text.
    void StartTimeCounter(float delayTime, bool isHideText) { StartRoutine(TimeDelay(delayTime, isHideText)); }

private:
    static const Class<FloatDelayCtrl> s_Class;

    Routine TimeDelay(float delayTime, bool isHideText);
};
