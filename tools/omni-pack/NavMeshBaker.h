#pragma once

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"

#include <cstddef>
#include <vector>

struct rcCompactHeightfield;
struct rcConfig;
struct rcPolyMesh;
struct rcPolyMeshDetail;

// Bakes a navigation mesh: finds the ground on solid shapes where characters can walk.
class NavMeshBaker {
public:
    // The settings of a NavMeshSurface, which describes them. To be set before AddObstacle is called.
    float Radius = 0.3f, Height = 1.7f, StepHeight = 0.4f, MaxSlope = 45;
    float CellSize = 0;

    // The next three functions add solid shapes; `placement` is that of their object. Characters can walk inside a shape of triangles,
    // such as a house with a door, but never inside a box or a round shape.
    void AddBox(const Matrix& placement, const Vector3& center, const Vector3& size);
    // Adds an upright capsule, the centres of whose round ends are `halfLine` above and below the middle; or a sphere, if that is 0.
    void AddRound(const Matrix& placement, const Vector3& center, float radius, float halfLine);
    void AddTriangles(const Matrix& placement, const std::vector<Vector3>& corners, const std::vector<int>& triangles);
    // Adds an obstacle: while it is active, nobody can walk in this box. Result::Closes numbers obstacles in the order of these calls.
    void AddObstacle(const Matrix& placement, const Vector3& center, const Vector3& size);

    // The baked navigation mesh. engine/navigation/NavMeshData.h describes these fields.
    struct Result {
        Vector3 Low, High;
        float CellSize = 0, CellHeight = 0;
        std::vector<int> Corners, Polygons, Areas, Details, DetailTriangles, Closes;
        std::vector<Vector3> DetailCorners;
    };
    // Throws std::runtime_error when there is no ground to walk on, or when it is too large or has too many corners or obstacles.
    Result Bake() const;

private:
    struct Obstacle {
        Matrix ToBox;
        Vector3 Reach;       // half the size of the box, in x and z with a character's radius
        float Headroom = 0;  // a character's height, in the space of the box

        bool IsAt(const Vector3& ground) const;
    };

    struct Solid {
        std::size_t First, Last;  // m_Triangles[First] to m_Triangles[Last - 1] are its triangles
    };

    rcConfig Settings() const;
    void CloseSolids(rcCompactHeightfield& open) const;
    void SetAreas(rcCompactHeightfield& open, std::vector<int>& closes) const;
    void Take(const rcPolyMesh& mesh, const rcPolyMeshDetail& detail, Result& result) const;
    float HeightNear(const Vector3& place) const;

    std::vector<Vector3> m_Corners;
    std::vector<int> m_Triangles;
    std::vector<Solid> m_Solids;  // the boxes and round shapes
    std::vector<Obstacle> m_Obstacles;
};
