#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Behaviour.h"

template <class T> class Class;

// A box that nobody can walk through while it is active, such as a closed door. Belongs on or below the object with the NavMeshSurface.
// Which ground it closes is baked, so moving it changes nothing.
class NavMeshObstacle : public Behaviour {
public:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<NavMeshObstacle> s_Class;

    // The box's centre and size in the object's space. omni-pack bakes the ground that it closes.
    Vector3 m_Center;
    Vector3 m_Size{1, 1, 1};  // the lengths of the box's edges, in the object's space
};
