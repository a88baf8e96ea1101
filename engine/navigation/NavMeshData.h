#pragma once

#include "engine/math/Vector.h"

#include "engine/object/Ref.h"

#include <vector>

class NavMeshObstacle;
template <class T> class Class;

// The ground of a NavMeshSurface as polygons, which omni-pack bakes.
struct NavMeshData {
    static constexpr int MostCorners = 6;  // of a polygon

    Vector3 Low, High;
    float CellSize = 0, CellHeight = 0;
    std::vector<int> Corners;          // x, y, z each, in cells from Low
    std::vector<int> Polygons;         // MostCorners corners each, then the neighbour at each side; 65535: none
    std::vector<int> Areas;            // of each polygon; 0: always open
    std::vector<int> Details;          // for each polygon: first detail corner, how many; first detail triangle, how many
    std::vector<Vector3> DetailCorners;
    std::vector<int> DetailTriangles;  // for each triangle: three corners, counted from its polygon's first detail corner, and
                                       // flags for the edges on the polygon's border
    std::vector<Ref<NavMeshObstacle>> Obstacles;
    std::vector<int> Closes;           // pairs: an area, and the index of an obstacle that closes it

private:
    static const Class<NavMeshData> s_Class;
};
