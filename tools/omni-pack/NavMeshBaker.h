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
    // Size and abilities of the characters, as in NavMeshSurface.
    float Radius = 0.3f, Height = 1.7f, StepHeight = 0.4f, MaxSlope = 45;
    float CellSize = 0;

    // Add solid shapes, with the placement of their object. Only triangles can have ground inside, as a house with a door has.
    void AddBox(const Matrix& placement, const Vector3& center, const Vector3& size);
    // A sphere, or an upright capsule: the centres of its round ends are `halfLine` from the middle.
    void AddRound(const Matrix& placement, const Vector3& center, float radius, float halfLine);
    void AddTriangles(const Matrix& placement, const std::vector<Vector3>& corners, const std::vector<int>& triangles);
    // Adds a box that closes the ground in it while the obstacle is there. The result refers to obstacles by their order.
    void AddObstacle(const Matrix& placement, const Vector3& center, const Vector3& size);

    // What engine/navigation/NavMeshData.h holds.
    struct Result {
        Vector3 Low, High;
        float CellSize = 0, CellHeight = 0;
        std::vector<int> Corners, Polygons, Areas, Details, DetailTriangles, Closes;
        std::vector<Vector3> DetailCorners;
    };
    // Throws std::runtime_error when there is nothing to walk on, or too much of it.
    Result Bake() const;

private:
    struct Obstacle {
        Matrix ToBox;
        Vector3 Reach;       // from the middle of the box, with a character's radius
        float Headroom = 0;  // a character's height, in the space of the box

        bool IsAt(const Vector3& ground) const;
    };

    struct Solid {
        std::size_t First, Last;  // its triangles, in m_Triangles
    };

    rcConfig Settings() const;
    void CloseSolids(rcCompactHeightfield& open) const;
    void SetAreas(rcCompactHeightfield& open, std::vector<int>& closes) const;
    void Take(const rcPolyMesh& mesh, const rcPolyMeshDetail& detail, Result& result) const;
    float HeightNear(const Vector3& place) const;

    std::vector<Vector3> m_Corners;
    std::vector<int> m_Triangles;
    std::vector<Solid> m_Solids;  // the convex ones
    std::vector<Obstacle> m_Obstacles;
};
