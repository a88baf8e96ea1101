#pragma once

#include "engine/math/Vector.h"

namespace VoronoiQuillon {

class HalfEdge;

// A site: a point that gets a cell in the diagram.
class VectorNode {
public:
    explicit VectorNode(Vector2 point) : m_Point(point) {}
    VectorNode(float x, float y) : m_Point{x, y} {}

    float x() const { return m_Point.x; }
    float y() const { return m_Point.y; }
    Vector3 position() const { return m_Point; }
    void SetPosition(const Vector3& position) { m_Point = Vector2(position); }

    // The first edge of the site's cell; Next leads to the others. Null while the cell has no edges.
    HalfEdge* halfEdge = nullptr;

private:
    Vector2 m_Point;
};

}  // namespace VoronoiQuillon
