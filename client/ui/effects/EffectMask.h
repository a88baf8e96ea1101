#pragma once

#include "engine/object/Behaviour.h"

#include <vector>

class SceneObject;
template <class T> class Class;

// Shows the particles on and below its object only inside the nearest RectMask above it, and scales them with the object: at a width of
// 130 units they have their own size.
//
// Below an Animator, it first waits until the Animator's state has played to the end. Once the particles are masked, the image on the
// RectMask's object marks the area, and is only seen if it has a sprite. Particles are only seen in front of that image, so their sorting
// order has to be above that of their canvas.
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
