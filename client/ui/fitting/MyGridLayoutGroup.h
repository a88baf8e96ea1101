#pragma once

#include "engine/ui/GridLayoutGroup.h"

// Base of MyGridLayoutGroup.
class MyLayoutGroup : public GridLayoutGroup {
protected:
    MyLayoutGroup() = default;  // content and scripts can only make derived classes

private:
    static const Class<MyLayoutGroup> s_Class;
};

// A GridLayoutGroup under a second name: layouts can use either.
class MyGridLayoutGroup final : public MyLayoutGroup {
    static const Class<MyGridLayoutGroup> s_Class;
};
