/*
 * Finds one size for an object by putting the same question to its components that are layout
 * sources. The three public functions differ in the member function they hand to Ask, which
 * combines the answers by priority.
 */
#include "engine/ui/LayoutSource.h"

#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

namespace {

float Ask(const RectTransform& rect, RectAxis axis, float (LayoutSource::*question)(RectAxis)) {
    float answer = 0;
    // Below the default priority of 0, so a first valid answer replaces the initial 0.
    int priority = -1;
    for (std::size_t i = 0; i < rect.GetSceneObject().Components().size(); ++i) {  // a source may add components
        Component* const component = rect.GetSceneObject().Components()[i];
        auto* source = dynamic_cast<LayoutSource*>(component);
        const auto* behaviour = source ? dynamic_cast<Behaviour*>(component) : nullptr;
        if (!source || source->LayoutPriority() < priority || (behaviour && !behaviour->IsActiveAndEnabled()))
            continue;
        const float size = (source->*question)(axis);
        // Also turns away NaN. The priority isn't raised here, so an element with priority 1 that
        // answers -1 leaves an earlier 100 from priority 0 standing.
        if (!(size >= 0))
            continue;
        answer = source->LayoutPriority() > priority ? size : std::max(answer, size);
        priority = source->LayoutPriority();
    }
    return answer;
}

}  // namespace

float LayoutSizes::Min(const RectTransform& rect, RectAxis axis) { return Ask(rect, axis, &LayoutSource::MinSize); }

float LayoutSizes::Preferred(const RectTransform& rect, RectAxis axis) {
    // A minimum of 80 and a preferred size of 50 give 80.
    return std::max(Min(rect, axis), Ask(rect, axis, &LayoutSource::PreferredSize));
}

float LayoutSizes::Flexible(const RectTransform& rect, RectAxis axis) { return Ask(rect, axis, &LayoutSource::FlexibleSize); }
