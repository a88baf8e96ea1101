#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// A box that nobody can walk through while it is active, such as a closed door. Which ground it closes is baked, so it works
// where the scene has it; see NavMeshSurface.
class NavMeshObstacle : public Behaviour {
public:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<NavMeshObstacle> s_Class;

    // For omni-pack.
    Vector3 m_Center;
    Vector3 m_Size{1, 1, 1};
};
