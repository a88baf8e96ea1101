#pragma once

#include "engine/draw/Vertex.h"

#include <cstdint>
#include <span>
#include <vector>

// The mesh of one element while it is made: filled by the element, then changed by the mesh effects of its object.
//
// Places outside read as a default vertex and are not written. Triangles with a corner that does not exist yet are fine;
// those with one that never comes are left out in the end.
class VertexBuffer {
public:
    // Beyond this, vertices are still kept, but no triangle reaches them. A whole number of quads.
    static constexpr int MaxVertices = 65532;

    void Clear();
    void ClearTriangles() { m_Triangles.clear(); }
    int VertexCount() const { return static_cast<int>(m_Vertices.size()); }
    int TriangleCount() const { return static_cast<int>(m_Triangles.size() / 3); }
    bool IsEmpty() const { return m_Vertices.empty(); }

    Vertex GetVertex(int index) const;
    void SetVertex(int index, const Vertex& vertex);
    std::span<Vertex> Vertices() { return m_Vertices; }
    std::span<const std::uint16_t> Triangles() const { return m_Triangles; }

    // Gives its index.
    int AddVertex(const Vertex& vertex);
    int AddVertex(const Vector3& position, Color32 color, Vector2 uv = {});
    void AddTriangle(int a, int b, int c);
    // Four corners in a row, as triangles 0-1-2 and 2-3-0.
    void AddQuad(std::span<const Vertex, 4> corners);
    // So many of them at once, to be filled.
    std::span<Vertex> AddQuads(std::size_t count);

private:
    friend class Graphic;

    std::vector<Vertex> m_Vertices;
    std::vector<std::uint16_t> m_Triangles;
};
