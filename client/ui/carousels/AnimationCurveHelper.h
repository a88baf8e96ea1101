#pragma once

#include "engine/math/Curve.h"
#include "engine/object/Behaviour.h"
#include "engine/object/SceneObject.h"

// Stacks the active children of its object in a column and lets them swing sideways along a curve, by how far each is above or
// below an anchor. Whatever moves them up and down afterwards takes them along it:
//
//     curve:SetAnimationCurveData(anchor)    -- again after other children have come or gone, or it was switched off
class AnimationCurveHelper final : public Behaviour {
public:
    // Sideways in units of the world: at 0.5 for what is level with the anchor, at 0 for what is 5 units or more away.
    Curve positionCurve;

    // All are as high as the first one, which has to be an element of a screen.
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
