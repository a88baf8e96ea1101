#pragma once

#include "engine/draw/Vertex.h"

#include <cstdint>
#include <span>
#include <vector>

// The mesh of one element while it is made: filled by the element, then changed by the mesh effects of its object.
//
// Reading a vertex that doesn't exist returns a default one; writing it does nothing. A triangle may refer to a vertex
// that is added later. If one is still missing when the mesh is complete, the element isn't drawn.
class VertexBuffer {
public:
    // Vertices beyond this number are kept, but no triangle can refer to them, as indices have 16 bits. A multiple of
    // 4: whole quads.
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

    // Returns the index of the new vertex.
    int AddVertex(const Vertex& vertex);
    int AddVertex(const Vector3& position, Color32 color, Vector2 uv = {});
    void AddTriangle(int a, int b, int c);
    // Adds four vertices, and the triangles 0-1-2 and 2-3-0 between them.
    void AddQuad(std::span<const Vertex, 4> corners);
    // Adds this number of quads, and returns their vertices for the caller to fill.
    std::span<Vertex> AddQuads(std::size_t count);

private:
    friend class Graphic;

    std::vector<Vertex> m_Vertices;
    std::vector<std::uint16_t> m_Triangles;
};
