#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class SceneObject;
template <class T> class Class;

// Keeps the particles on and below its object inside the nearest RectMask above it, and lets them grow with the object: at a
// width of 130 units they are as they were made.
//
// It waits until an Animator above it has played its state once. The mask's own image marks the area then, and isn't seen any
// more. Particles are only seen in front of it, so their sorting order has to be above that of their canvas.
class EffectMask final : public Behaviour {
public:
    enum class MaskMode : int { ICON, OTHER };

    void OnEnabled() override { m_IsApplied = false; }
    void OnFrame() override;
    void OnDisabled() override;

private:
    static const Class<EffectMask> s_Class;

    bool AwaitsAnimation() const;
    void Apply();
    void MaskParticles(bool isMasked);
    void ScaleOnce(SceneObject& object);

    MaskMode maskMode = MaskMode::ICON;  // OTHER: the particles keep their size

    bool m_IsApplied = false;
    float m_Scale = 1;
    std::vector<Ref<SceneObject>> m_ScaledObjects;
};
