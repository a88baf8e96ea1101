#pragma once

#include "engine/controls/ImmediateGui.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// On an object, it shows developers the game's time in a corner of the screen. Scripts also ask it for all times.
//
// Content and scripts call it "Clock", a name that the clock itself has in C++.
class ClockLabel final : public Behaviour, public ImmediateGuiHook {
public:
    void OnGui(ImmediateGui& gui) override;

private:
    static const Class<ClockLabel> s_Class;
};
