#pragma once

#include "client/ui/controls/uIPointHandler.h"
#include "engine/object/Behaviour.h"
#include "engine/ui/RectTransform.h"

#include <optional>

template <class T> class Class;

// Makes a button larger when the pointer enters it, and a little less large while it is pressed. When the press ends or
// the pointer leaves, the button gets its normal scale again. Each change of the scale ends as soon as anything else
// sets it, for instance a tween of a script.
class uButtonScale final : public Behaviour, public uIPointHandler {
public:
    void OnPointerEnter(PointerEvent&) override { ScaleTo(enter); }
    void OnPointerDown(PointerEvent&) override { ScaleTo(down); }
    void OnPointerClick(PointerEvent&) override {}
    void OnPointerUp(PointerEvent&) override { ScaleTo({}); }
    void OnPointerExit(PointerEvent&) override { ScaleTo({}); }

    void OnStarted() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    static const Class<uButtonScale> s_Class;

    // A movement from one scale to another. It isn't a uTweenScale on the object, since scripts may control all those and listen to them.
    struct Glide {
        Vector3 From, To;
        float Seconds = 0;  // so far
    };

    void FindNormalScale();
    void ScaleTo(const std::optional<Vector3>& scale);  // no value: the normal scale
    bool IsAsShown() const;

    Ref<RectTransform> tweenTarget;
    Vector3 enter{1.1f, 1.1f, 1.1f}, down{1.05f, 1.05f, 1.05f};
    float duration = 0.2f;
    std::optional<Vector3> normalScale;  // no value before OnStarted, or without a target
    bool m_BeganWithoutSize = false;

    std::optional<Glide> m_Glide;
    std::optional<Vector3> m_Shown;  // the target's scale as last set or read here: any other was set by other code
};
