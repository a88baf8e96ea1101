#pragma once

#include "client/ui/controls/uIPointHandler.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/ui/RectTransform.h"

#include <optional>

// Makes a button grow while the pointer is on it, a little less while it is pressed. It leaves off as soon as anybody else
// changes the size, such as a tween of a script.
class uButtonScale final : public Behaviour, public uIPointHandler {
public:
    void OnPointerEnter(PointerEvent&) override { ScaleTo(enter); }
    void OnPointerDown(PointerEvent&) override { ScaleTo(down); }
    void OnPointerClick(PointerEvent&) override {}
    void OnPointerUp(PointerEvent&) override { Return(); }
    void OnPointerExit(PointerEvent&) override { Return(); }

    void OnStarted() override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    static const Class<uButtonScale> s_Class;

    // From one scale to another. Not a tween on the object: those there, and who listens to them, are the game's.
    struct Glide {
        Vector3 From, To;
        float Seconds = 0;  // so far
    };

    void ScaleTo(const Vector3& scale);
    void Return();
    bool IsAsShown() const;

    Ref<RectTransform> tweenTarget;
    Vector3 enter{1.1f, 1.1f, 1.1f}, down{1.05f, 1.05f, 1.05f};
    float duration = 0.2f;
    std::optional<Vector3> normalScale;  // from the start on

    std::optional<Glide> m_Glide;
    std::optional<Vector3> m_Shown;  // the last scale that is its own work
};
