#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// One choice beside the list of servers: a group of them, whose number its object is named with, or with 0 the player's own.
class UILoginServerOption final : public Behaviour {
public:
    static inline int serverOptionId = 0;  // the one that was switched on last; outlives the screen

    // Bound to the toggle on the same object, in front of whoever reads the number.
    void OnServerOptionToggleClick();

private:
    static const Class<UILoginServerOption> s_Class;
};
