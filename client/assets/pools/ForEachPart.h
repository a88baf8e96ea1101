#pragma once

#include "engine/object/Transform.h"

// Calls change(original, part) for each transform below a reused copy, with the template's transform that it was copied from. They are
// matched by order and name, so children that were added or removed meanwhile don't matter.
template <class Change> void ForEachPart(const Transform& original, const Transform& copy, const Change& change) {
    int next = 0;
    for (int i = 0; i < copy.ChildCount(); ++i) {
        Transform& part = *copy.Child(i);
        for (int k = next; k < original.ChildCount(); ++k)
            if (const Transform& made = *original.Child(k); made.Name() == part.Name()) {
                change(made, part);
                ForEachPart(made, part, change);
                next = k + 1;
                break;
            }
    }
}
