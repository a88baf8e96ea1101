#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// Keeps a health bar or a number over the object that it stands below, turned to the main camera. It gets smaller with its distance,
// but less than everything else.
class HpBarFollow3DGameObject final : public Behaviour {
public:
    void SetTransformOffset(float x, float y, float z) { m_transformOffset = {x, y, z}; }  // from that object, in the world

    void OnEnabled() override;
    void OnLateFrame() override;

private:
    static const Class<HpBarFollow3DGameObject> s_Class;

    Vector3 m_transformOffset;
};
