#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class Button;
template <class T> class Class;

// Lets the phone's back key, or Escape on a keyboard, press a button: the first in a list that a finger could press now. While a text is
// edited or a drop-down is open, the key only ends that. While the buttons can't be used, as on a panel that is closing, it does nothing.
class BackKey final : public Behaviour {
public:
    // Whether nobody else should react to the back key in this frame: a BackKey or the selected control has used it, or a BackKey
    // ignores it since its buttons can't be used now. Call this in OnLateFrame, when all BackKeys have run.
    static bool HasAnswered();

    void OnFrame() override;

private:
    static const Class<BackKey> s_Class;

    static inline int s_LastAnswer = -1, s_LastRest = -1;  // the frames in which a BackKey last used the key, and last ignored it

    std::vector<Ref<Button>> m_Buttons;
};
