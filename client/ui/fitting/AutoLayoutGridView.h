#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// Beside a GridLayoutGroup: when it starts, the cells get the size at which so many of them fill the element, whatever the screen.
// Spacing and padding come on top.
class AutoLayoutGridView final : public Behaviour {
public:
    void OnStarted() override;

private:
    static const Class<AutoLayoutGridView> s_Class;

    int col = 0, row = 0;
};
