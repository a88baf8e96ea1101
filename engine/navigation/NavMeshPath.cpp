/*
 * Registers the path type with a way to create an empty one, and exposes its corners and status.
 */
#include "engine/navigation/NavMeshPath.h"

#include "engine/object/Class.h"

static const Class<NavMeshPathStatus> s_Status("NavMeshPathStatus");

const Class<NavMeshPath> NavMeshPath::s_Class("NavMeshPath", [](Builder<NavMeshPath>& c) {
    c.New<>();
    c.Variable("Corners", &NavMeshPath::Corners);
    c.Variable("Status", &NavMeshPath::Status);
});
