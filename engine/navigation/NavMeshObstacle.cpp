/*
 * Raises the shared ground version when an obstacle is enabled or disabled, so that surfaces
 * recompute their closed areas on next use, and registers the box.
 */
#include "engine/navigation/NavMeshObstacle.h"

#include "engine/navigation/NavMeshSurface.h"
#include "engine/object/Class.h"

void NavMeshObstacle::OnEnabled() { NavMeshSurface::NoteChange(); }
void NavMeshObstacle::OnDisabled() { NavMeshSurface::NoteChange(); }

const Class<NavMeshObstacle> NavMeshObstacle::s_Class("NavMeshObstacle", [](Builder<NavMeshObstacle>& c) {
    c.Base<Behaviour>();
    c.Saved("Center", &NavMeshObstacle::m_Center);
    c.Saved("Size", &NavMeshObstacle::m_Size);
});
