#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// A toggle beside the login screen's list of servers: it chooses the group whose number is the name of its object, or with 0 the
// servers where the player has been.
class UILoginServerOption final : public Behaviour {
public:
    static inline int serverOptionId = 0;  // the number of the toggle that was switched on last; outlives the screen

    // For OnValueChanged of the toggle on the same object. Bind it before DisplayServerList, which shows the chosen group.
    void OnServerOptionToggleClick();

private:
    static const Class<UILoginServerOption> s_Class;
};
