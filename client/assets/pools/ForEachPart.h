#pragma once

#include "engine/object/Transform.h"

// Calls change(original, part) for everything below a copy that was used before, with what it was made from. Parts that somebody has
// added or taken away meanwhile don't confuse the others.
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
