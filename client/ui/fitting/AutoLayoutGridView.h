#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Belongs beside a GridLayoutGroup. At the start, gives the cells the size at which the set numbers of columns and rows fill the element,
// whatever size the screen has. Spacing and padding aren't taken into account: they make the grid larger than the element.
class AutoLayoutGridView final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<AutoLayoutGridView> s_Class;

    int col = 0, row = 0;
};
