#pragma once

#include "engine/object/Ref.h"

#include <optional>
#include <vector>

class Graphic;
class SceneObject;

// What a tween paints: the graphics of an object, and of all that is active below it if asked for. Found at the first use
// and kept from then on; those destroyed since are left out.
class TweenedGraphics {
public:
    template <class F> void ForEach(const SceneObject& object, bool includeChildren, F paint) {
        if (!m_Graphics)
            m_Graphics = Find(object, includeChildren);
        for (const Ref<Graphic>& graphic : *m_Graphics)
            if (graphic)
                paint(*graphic);
    }

private:
    static std::vector<Ref<Graphic>> Find(const SceneObject& object, bool includeChildren);

    std::optional<std::vector<Ref<Graphic>>> m_Graphics;
};
