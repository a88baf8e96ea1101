#pragma once

#include "engine/ui/RectTransform.h"

// For components, as a second base: answers how large its object wants to be. Below 0: no answer.
class LayoutSource {
public:
    virtual float MinSize(RectAxis axis) { return -1; }
    virtual float PreferredSize(RectAxis axis) { return -1; }
    virtual float FlexibleSize(RectAxis axis) { return -1; }
    // If several components of an object answer, the highest priority counts; among equal priorities, the largest answer.
    virtual int LayoutPriority() const { return 0; }

protected:
    virtual ~LayoutSource() = default;
};

// The size that an object wants to have, from the answers of all its enabled components; 0 when there is no answer, as for
// an inactive object. The preferred size is never below the minimum.
namespace LayoutSizes {

float Min(const RectTransform& rect, RectAxis axis);
float Preferred(const RectTransform& rect, RectAxis axis);
float Flexible(const RectTransform& rect, RectAxis axis);

}  // namespace LayoutSizes
