/*
 * Registers each field of the baked ground as a saved value by name. The numbers are taken as they
 * come: IsSound in NavMeshSurface.cpp checks sizes and ranges before a surface builds anything
 * from them.
 */
#include "engine/navigation/NavMeshData.h"

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/object/Class.h"

const Class<NavMeshData> NavMeshData::s_Class("NavMeshData", [](Builder<NavMeshData>& c) {
    c.Saved("Low", &NavMeshData::Low);
    c.Saved("High", &NavMeshData::High);
    c.Saved("CellSize", &NavMeshData::CellSize);
    c.Saved("CellHeight", &NavMeshData::CellHeight);
    c.Saved("Corners", &NavMeshData::Corners);
    c.Saved("Polygons", &NavMeshData::Polygons);
    c.Saved("Areas", &NavMeshData::Areas);
    c.Saved("Details", &NavMeshData::Details);
    c.Saved("DetailCorners", &NavMeshData::DetailCorners);
    c.Saved("DetailTriangles", &NavMeshData::DetailTriangles);
    c.Saved("Obstacles", &NavMeshData::Obstacles);
    c.Saved("Closes", &NavMeshData::Closes);
});
