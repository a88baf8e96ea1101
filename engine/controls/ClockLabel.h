#pragma once

#include "engine/controls/ImmediateGui.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// On an object, shows developers the game's time in a corner of the screen. Scripts also read the program's clocks from this
// class: Clock.Time, Clock.DeltaTime.
//
// Content and scripts call this class "Clock". In C++, the clock itself has that name.
class ClockLabel final : public Behaviour, public ImmediateGuiHook {
public:
    void OnGui(ImmediateGui& gui) override;

private:
    static const Class<ClockLabel> s_Class;
};
