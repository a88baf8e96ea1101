/*
 * Keeps vertices and triangle indices in two lists that grow separately: a vertex is added
 * whatever the count, while a triangle beyond the index limit is left out silently.
 */
#include "engine/ui/VertexBuffer.h"

#include <algorithm>

void VertexBuffer::Clear() {
    m_Vertices.clear();
    m_Triangles.clear();
}

Vertex VertexBuffer::GetVertex(int index) const { return index >= 0 && index < VertexCount() ? m_Vertices[index] : Vertex{}; }

void VertexBuffer::SetVertex(int index, const Vertex& vertex) {
    if (index >= 0 && index < VertexCount())
        m_Vertices[index] = vertex;
}

int VertexBuffer::AddVertex(const Vertex& vertex) {
    m_Vertices.push_back(vertex);
    return VertexCount() - 1;
}

int VertexBuffer::AddVertex(const Vector3& position, Color32 color, Vector2 uv) {
    Vertex& vertex = m_Vertices.emplace_back();
    vertex.Position = position;
    vertex.Color = color;
    vertex.Uv[0] = uv;
    return VertexCount() - 1;
}

void VertexBuffer::AddTriangle(int a, int b, int c) {
    // One bad index drops the whole triangle, so the list stays in threes; cast unchecked, 65536
    // would wrap to 0.
    const auto canReach = [](int index) { return index >= 0 && index < MaxVertices; };
    if (canReach(a) && canReach(b) && canReach(c))
        m_Triangles.insert(
            m_Triangles.end(), {static_cast<std::uint16_t>(a), static_cast<std::uint16_t>(b), static_cast<std::uint16_t>(c)});
}

// The corners must not lie in this buffer: AddQuads may move its vertices before they are copied.
void VertexBuffer::AddQuad(std::span<const Vertex, 4> corners) { std::ranges::copy(corners, AddQuads(1).begin()); }

std::span<Vertex> VertexBuffer::AddQuads(std::size_t count) {
    const std::size_t first = m_Vertices.size(), end = first + 4 * count;
    m_Vertices.resize(end);
    // With 65528 vertices and a count of 2, end is 65536 but reached 65532: only the first quad
    // gets triangles.
    const std::size_t reached = std::min<std::size_t>(end, MaxVertices);
    m_Triangles.reserve(m_Triangles.size() + count * 6);
    for (std::size_t corner = first; corner + 4 <= reached; corner += 4)
        for (const std::size_t place : {0, 1, 2, 2, 3, 0})
            m_Triangles.push_back(static_cast<std::uint16_t>(corner + place));
    // Valid only until vertices are added again or cleared.
    return std::span(m_Vertices).subspan(first);
}
