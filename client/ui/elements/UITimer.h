#pragma once

#include "engine/object/Behaviour.h"

class Text;
template <class T> class Class;

// Counts down in game time, and shows minutes and seconds in the text on its object. At zero it just stops. A CountDownTimer has
// callbacks, and follows the server's clock.
class UITimer final : public Behaviour {
public:
    float LeftTime = 0;      // in seconds
    bool AutoStart = false;  // has to be true: nothing else starts the timer

    void OnCreated() override;
    void OnStarted() override { m_IsRunning = AutoStart; }
    void OnFrame() override;

private:
    static const Class<UITimer> s_Class;

    Ref<Text> m_TimeLabel;
    bool m_IsRunning = false;
};
