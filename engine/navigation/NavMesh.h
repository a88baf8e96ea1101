#pragma once

#include "engine/math/Vector.h"

#include <optional>

template <class T> class Class;

// The ground that can be walked on. It comes with the scenes, see NavMeshSurface.
class NavMesh {
public:
    // The walkable point nearest to another one and within this distance; none when there is none.
    static std::optional<Vector3> Sample(const Vector3& point, float maxDistance);

private:
    static const Class<NavMesh> s_Class;
};
