#pragma once

#include "engine/math/Bounds.h"
#include "engine/math/Rect.h"
#include "engine/object/Behaviour.h"

#include <vector>

class RectTransform;
class SceneObject;
template <class T> class Class;

// Puts its element beside something else, such as a tip beside an item: to the right of the item if the screen has room
// there, else to the left of it, above or below. Without room on any side, the element stays where it was.
//
// The element's anchors have to be in the middle of a parent that is as large as the screen, and its pivot in its own middle.
class UIScreenAdapter final : public Behaviour {
public:
    // Moves the element beside the target once, and doesn't follow the target.
    void AdaptScreen(SceneObject* target);

private:
    static const Class<UIScreenAdapter> s_Class;

    // A point on the edge of a box.
    enum class UIAnchorType : int { Bottom, BottomLeft, BottomRight, Left, Right, Top, TopLeft, TopRight };
    // Whether a place is good enough if the element has to be shifted so far from there to be on the screen.
    using VecAdapter = bool (*)(Vector2 shift);
    struct AnchorData {
        UIAnchorType curType;                  // where on the target
        std::vector<UIAnchorType> referArray;  // which points of the element are tried there
        VecAdapter adapter;
    };
    static const std::vector<AnchorData>& GetAnchorDataList();

    void PlaceBeside(const Transform& target, const RectTransform& root);
    static Vector2 GetCenterOffset(const Bounds& box, UIAnchorType point);
    static Vector2 GetShiftIntoRect(const Rect& screen, const Bounds& box);
    static bool FitsHorizontally(Vector2 shift) { return shift.x == 0; }
    static bool FitsVertically(Vector2 shift) { return shift.y == 0; }
};
