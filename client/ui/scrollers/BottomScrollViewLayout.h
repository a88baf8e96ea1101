#pragma once

#include "engine/object/Behaviour.h"

#include "engine/math/Vector.h"

#include <vector>

class ScrollRect;
class Transform;
template <class T> class Class;

// Gives a horizontal strip the look of a fish eye: the farther an item of the scroll view is from the anchor, the
// smaller it gets and the lower it lies. The scroll view moves the items along the strip.
class BottomScrollViewLayout final : public Behaviour {
public:
    void OnStarted() override;
    void OnFrame() override;

private:
    static const Class<BottomScrollViewLayout> s_Class;

    void Place(Transform& item, std::size_t index) const;

    Ref<ScrollRect> scrollRect;
    Ref<SceneObject> anchorObject, content;
    std::vector<Vector3> startPositions;  // of the items in OnStarted, by index; only their z is used
};
