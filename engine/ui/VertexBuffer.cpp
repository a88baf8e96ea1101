#include "engine/ui/VertexBuffer.h"

void VertexBuffer::Clear() {
    m_Vertices.clear();
    m_Triangles.clear();
}

Vertex VertexBuffer::GetVertex(int index) const {
    return index >= 0 && index < VertexCount() ? m_Vertices[index] : Vertex{};
}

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
    const auto canReach = [](int index) { return index >= 0 && index < MaxVertices; };
    if (canReach(a) && canReach(b) && canReach(c))
        m_Triangles.insert(m_Triangles.end(), {static_cast<std::uint16_t>(a), static_cast<std::uint16_t>(b),
                                               static_cast<std::uint16_t>(c)});
}

void VertexBuffer::AddQuad(std::span<const Vertex, 4> corners) {
    const int first = VertexCount();
    m_Vertices.insert(m_Vertices.end(), corners.begin(), corners.end());
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first + 2, first + 3, first);
}
