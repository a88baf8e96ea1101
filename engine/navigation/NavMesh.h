#pragma once

#include "engine/math/Vector.h"

#include <optional>

template <class T> class Class;

// The ground that can be walked on. It comes with the scenes, see NavMeshSurface.
class NavMesh {
public:
    // Returns the walkable point that is nearest to this one, within this distance. Nothing when there is none.
    static std::optional<Vector3> Sample(const Vector3& point, float maxDistance);

private:
    static const Class<NavMesh> s_Class;
};
