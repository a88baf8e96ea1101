#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Which side of a very wide screen an element keeps to. Panels cover only the middle of such a screen.
enum class AllScreenAlignment : int { NONE = 0, LEFT = 1, RIGHT = 2, LEFT_AND_RIGHT = 3 };

// For elements of a panel. The panel manager moves them when it makes the panel, and when the screen gets another shape.
class AutoAdjustAllScreen final : public Behaviour {
public:
    AllScreenAlignment Align = AllScreenAlignment::NONE;

private:
    static const Class<AutoAdjustAllScreen> s_Class;
};
