/*
 * Registers the two classes as a chain on top of GridLayoutGroup; neither adds fields of its own.
 */
#include "client/ui/fitting/MyGridLayoutGroup.h"

#include "engine/object/Class.h"

const Class<MyLayoutGroup> MyLayoutGroup::s_Class("MyLayoutGroup", [](Builder<MyLayoutGroup>& c) { c.Base<GridLayoutGroup>(); });
const Class<MyGridLayoutGroup> MyGridLayoutGroup::s_Class("MyGridLayoutGroup", [](Builder<MyGridLayoutGroup>& c) {
    c.Base<MyLayoutGroup>();
});
