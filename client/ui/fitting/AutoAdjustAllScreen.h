#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Which side of a very wide screen an element keeps to. Panels cover only the middle of such a screen.
enum class AllScreenAlignment : int { NONE = 0, LEFT = 1, RIGHT = 2, LEFT_AND_RIGHT = 3 };

// Keeps an element of a panel at the edge of a very wide screen, although the panel only covers the screen's middle:
// the element is moved outwards or, with LEFT_AND_RIGHT, widened to both sides. The panel manager does this when it
// creates the panel, and when the screen gets another shape.
class AutoAdjustAllScreen final : public Behaviour {
public:
    AllScreenAlignment Align = AllScreenAlignment::NONE;

private:
    static const Class<AutoAdjustAllScreen> s_Class;
};
