#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class Button;
template <class T> class Class;

// What the phone's back key, Escape on keyboards, does on a screen: it presses the first of some buttons that a finger could
// press now. While a text is edited or a drop-down is open it only ends that, and on a screen that rests, such as one that is
// about to go, it does nothing.
class BackKey final : public Behaviour {
public:
    // One of them has in this frame, or the control with the keys, or a screen rests: nobody else should.
    static bool HasAnswered();

    void OnFrame() override;

private:
    static const Class<BackKey> s_Class;

    static inline int s_LastAnswer = -1, s_LastRest = -1;  // the frames of them

    std::vector<Ref<Button>> m_Buttons;
};
