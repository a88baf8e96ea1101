/*
 * Turns the result of a search over the surfaces into an optional position, and registers that
 * search under the name "Sample".
 */
#include "engine/navigation/NavMesh.h"

#include "engine/navigation/NavMeshSurface.h"
#include "engine/object/Class.h"

std::optional<Vector3> NavMesh::Sample(const Vector3& point, float maxDistance) {
    const NavMeshSurface::Spot spot = NavMeshSurface::Find(point, maxDistance);
    return spot ? std::optional(spot.Position) : std::nullopt;
}

const Class<NavMesh> NavMesh::s_Class("NavMesh", [](Builder<NavMesh>& c) { c.Function("Sample", &NavMesh::Sample); });
