/*
 * Places a column of children once, then corrects their sideways position in every frame.
 * SetAnimationCurveData records the anchor's height and the x from which each child starts, has
 * StackItems spread them vertically, and only then lets OnFrame run. OnFrame keeps the y it finds
 * and derives x from it.
 */
#include "client/ui/carousels/AnimationCurveHelper.h"

#include "engine/base/Errors.h"
#include "engine/device/Screen.h"
#include "engine/math/Math.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"

#include <cmath>

void AnimationCurveHelper::SetAnimationCurveData(const SceneObject& anchor) {
    constexpr float Narrow = 1.3333334f;
    isNarrowScreen = static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height()) <= Narrow;
    anchorY = anchor.GetTransform().Position().y;
    layoutItems.clear();
    const SceneObject& container = GetSceneObject();
    for (int i = 0; i < container.ChildCount(); ++i)
        if (SceneObject* const child = container.Child(i); child->IsActive())
            layoutItems.push_back({child, child->GetTransform().Position().x});
    const auto* const first = layoutItems.empty() ? nullptr : RectTransform::Of(&layoutItems.front().Object->GetTransform());
    if (!first) {
        // OnFrame may still be running from an earlier call; with an empty list it moves nothing.
        layoutItems.clear();
        throw TypeError("The first active child of \"" + Name() + "\" has to be an element of a screen.");
    }
    StackItems(first->GetRect().height);
    isRunning = true;
}

void AnimationCurveHelper::StackItems(float height) {
    const int count = static_cast<int>(layoutItems.size());
    // For five children of height 100 on a wide screen this is 2 + 1 = 3, so the first stands 3 -
    // 0.05 = 2.95 above the anchor, and the second 1.2 lower, at 1.75.
    const int above = count >= 6 ? (isNarrowScreen ? 3 : 4) : count / 2 + (count > 2 ? 1 : 0);
    const float gap = isNarrowScreen ? 0.15f : 0.2f;
    const float top = (height * static_cast<float>(above)) / 100;
    for (int i = 0; i < count; ++i) {
        const auto place = static_cast<float>(i);
        const Item& item = layoutItems[static_cast<std::size_t>(i)];
        item.Object->GetTransform().SetPosition({item.StartX, (((top + anchorY) - (height * place) / 100) - gap * place) - 0.05f, 0});
    }
}

void AnimationCurveHelper::OnFrame() {
    if (!isRunning)
        return;
    const float shift = isNarrowScreen ? 1.5f : 1.7f;
    for (const Item& item : layoutItems)
        if (item.Object) {
            Transform& place = item.Object->GetTransform();
            const float y = place.Position().y;
            // Starts from StartX, not from the present x, so that the shifts don't add up from
            // frame to frame.
            place.SetPosition({(CurveOffset(std::fabs(y - anchorY)) + item.StartX) - shift, y, 0});
        }
}

// Squaring makes the effect fade quickly: at a distance of 2.5, nearness is 0.5, and the curve is
// read at 0.25 * 0.5 = 0.125.
float AnimationCurveHelper::CurveOffset(float distance) const {
    const float nearness = 1 - Math::Clamp01(distance / 5);
    return positionCurve.Evaluate((nearness * nearness) * 0.5f);
}

const Class<AnimationCurveHelper> AnimationCurveHelper::s_Class("AnimationCurveHelper", [](Builder<AnimationCurveHelper>& c) {
    c.Base<Behaviour>();
    c.Field("positionCurve", &AnimationCurveHelper::positionCurve);
    c.Function("SetAnimationCurveData", &AnimationCurveHelper::SetAnimationCurveData);
    c.Function("OpenDebugMode", &AnimationCurveHelper::OpenDebugMode);  // for scripts; changes nothing
});
