/*
 * Finds a place for an element next to a target by trying pairs of points, one on the target's box
 * and one on the element's. AdaptScreen finds the canvas root, and PlaceBeside measures both boxes
 * in the root's coordinates. For each pair it lays the two points on each other and works out how
 * far the element would have to move to be on the screen. The first pair whose rule accepts that
 * shift decides the position, and the search ends there.
 */
#include "client/ui/fitting/UIScreenAdapter.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/RectTransform.h"

#include <stdexcept>

// Both failures throw before anything has been moved.
void UIScreenAdapter::AdaptScreen(SceneObject* target) {
    if (!target)
        ThrowMissingReference();
    const auto* const scaler = GetSceneObject().GetComponentInParent<CanvasScaler>(true);
    if (!scaler)
        throw std::out_of_range("There is no CanvasScaler on " + Name() + " or above it.");
    PlaceBeside(target->GetTransform(), RectTransform::OfOrMake(scaler->GetSceneObject()));
}

void UIScreenAdapter::PlaceBeside(const Transform& target, const RectTransform& root) {
    const Bounds there = RectTransform::BoundsIn(root, target);
    Bounds own = RectTransform::BoundsIn(root, GetTransform());
    for (const AnchorData& anchor : GetAnchorDataList())
        for (const UIAnchorType point : anchor.referArray) {
            // Only the middle changes from try to try, so no try depends on the one before. Take a
            // target with its middle at (100, 0) and extents of (20, 20): its TopRight is (120,
            // 20). An element with extents of (50, 30) that puts its TopLeft there gets its middle
            // at (170, -10).
            own.Center = static_cast<Vector2>(there.Center) - GetCenterOffset(there, anchor.curType) + GetCenterOffset(own, point);
            const Vector2 shift = GetShiftIntoRect(root.GetRect(), own);
            // The adapter checks one axis only; a shift along the other axis is accepted and
            // applied here.
            if (anchor.adapter(shift))
                return RectTransform::OfOrMake(GetSceneObject()).SetAnchoredPosition(static_cast<Vector2>(own.Center) + shift);
        }
}

// The order is the order of preference. Beside the target, the element may be shifted up or down
// but not sideways, as that would push it back over the target; above and below, it is the other
// way round.
const std::vector<UIScreenAdapter::AnchorData>& UIScreenAdapter::GetAnchorDataList() {
    using enum UIAnchorType;
    static const std::vector<AnchorData> list{
        {TopRight, {TopLeft, Left, BottomLeft}, FitsHorizontally},    {Right, {TopLeft, Left, BottomLeft}, FitsHorizontally},
        {BottomRight, {TopLeft, Left, BottomLeft}, FitsHorizontally}, {TopLeft, {TopRight, Right, BottomRight}, FitsHorizontally},
        {Left, {TopRight, Right, BottomRight}, FitsHorizontally},     {BottomLeft, {TopRight, Right, BottomRight}, FitsHorizontally},
        {Top, {Bottom, BottomLeft, BottomRight}, FitsVertically},     {Bottom, {Top, TopLeft, TopRight}, FitsVertically},
    };
    return list;
}

// Returns the vector from this point of the box to the box's middle.
Vector2 UIScreenAdapter::GetCenterOffset(const Bounds& box, UIAnchorType point) {
    const float x = box.Extents.x, y = box.Extents.y;
    switch (point) {
    case UIAnchorType::Bottom: return {0, y};
    case UIAnchorType::BottomLeft: return {x, y};
    case UIAnchorType::BottomRight: return {-x, y};
    case UIAnchorType::Left: return {x, 0};
    case UIAnchorType::Right: return {-x, 0};
    case UIAnchorType::Top: return {0, -y};
    case UIAnchorType::TopLeft: return {x, -y};
    case UIAnchorType::TopRight: return {-x, -y};
    }
    return {};
}

// Returns the shift that brings the box into the screen's rectangle, whose middle has to be the origin. A box that is
// larger than the screen still sticks out afterwards.
Vector2 UIScreenAdapter::GetShiftIntoRect(const Rect& screen, const Bounds& box) {
    // An empty rectangle gives no shift, so the first pair in the list is taken.
    if (screen == Rect())
        return {};
    const auto shift = [](float low, float high, float lowest, float highest) {
        // With limits of -500 and 500, a box from 450 to 550 is shifted by -50. The lower limit is
        // checked first, so a box that sticks out on both sides is lined up with that one.
        return low < lowest ? lowest - low : high > highest ? highest - high : 0;
    };
    const Vector3 low = box.Min(), high = box.Max();
    return {shift(low.x, high.x, screen.x, screen.width * 0.5f), shift(low.y, high.y, screen.y, screen.height * 0.5f)};
}

const Class<UIScreenAdapter> UIScreenAdapter::s_Class("UIScreenAdapter", [](Builder<UIScreenAdapter>& c) {
    c.Base<Behaviour>();
    c.Function("AdaptScreen", &UIScreenAdapter::AdaptScreen);
});
