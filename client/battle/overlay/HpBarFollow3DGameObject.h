#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// Keeps a health bar or a number at the position of its parent object plus the offset of SetTransformOffset, turned to the main camera.
// With the distance from the camera, the bar gets smaller on the screen, but less than everything else.
class HpBarFollow3DGameObject final : public Behaviour {
public:
    void SetTransformOffset(float x, float y, float z) { m_transformOffset = {x, y, z}; }  // from the parent object, in world space

    void OnEnabled() override;
    void OnLateFrame() override;

private:
    static const Class<HpBarFollow3DGameObject> s_Class;

    Vector3 m_transformOffset;
};
