#pragma once

#include "client/ui/controls/uIPointHandler.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"

#include <optional>

// Makes a button grow while the pointer is on it, a little less while it is pressed.
class uButtonScale final : public Behaviour, public uIPointHandler {
public:
    void OnPointerEnter(PointerEvent&) override { ScaleTo(enter); }
    void OnPointerDown(PointerEvent&) override { ScaleTo(down); }
    void OnPointerClick(PointerEvent&) override {}
    void OnPointerUp(PointerEvent&) override { Return(duration); }
    void OnPointerExit(PointerEvent&) override { Return(duration); }

    void OnStarted() override;
    void OnDisabled() override;

private:
    static const Class<uButtonScale> s_Class;

    void ScaleTo(const Vector3& scale);
    void Return(float seconds);
    void Glide(const Vector3& scale, float seconds);

    Ref<RectTransform> tweenTarget;
    Vector3 enter{1.1f, 1.1f, 1.1f}, down{1.05f, 1.05f, 1.05f};
    float duration = 0.2f;
    std::optional<Vector3> normalScale;  // from the start on

    bool m_IsGrown = false;
};
