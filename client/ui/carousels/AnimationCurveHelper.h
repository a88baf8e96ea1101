#pragma once

#include "engine/math/Curve.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"

// Stacks the active children of its object in a column and shifts each one sideways along a curve, by how far it is above or below an
// anchor. When they are moved up or down later, they follow the curve:
//
//     curve:SetAnimationCurveData(anchor)    -- again after children were added or removed, or the component was disabled
class AnimationCurveHelper final : public Behaviour {
public:
    // Children are shifted to the right by the curve's value minus 1.7 (on narrow screens, minus 1.5), in world units. The curve is
    // read at 0.5 for children that are level with the anchor, and at 0 for those 5 units or more above or below it.
    Curve positionCurve;

    // Stacks the children and starts the shifts. All get as much room as the first one, which has to have a RectTransform.
    void SetAnimationCurveData(const SceneObject& anchor);
    void OpenDebugMode(bool) {}

    void OnFrame() override;
    void OnDisabled() override { isRunning = false; }

private:
    static const Class<AnimationCurveHelper> s_Class;

    struct Item {
        Ref<SceneObject> Object;
        float StartX;
    };

    void StackItems(float height);
    float CurveOffset(float distance) const;

    std::vector<Item> layoutItems;
    float anchorY = 0;
    bool isRunning = false;
    bool isNarrowScreen = false;
};
