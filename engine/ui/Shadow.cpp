#include "engine/ui/Shadow.h"

#include "engine/object/Class.h"
#include "engine/ui/VertexBuffer.h"

void Shadow::SetEffectColor(const Color& color) { Set(m_EffectColor, color); }
void Shadow::SetEffectDistance(Vector2 distance) { Set(m_EffectDistance, distance); }
void Shadow::SetUsesGraphicAlpha(bool on) { Set(m_UseGraphicAlpha, on); }

void Shadow::ModifyMesh(VertexBuffer& mesh) { PutCopiesBehind(mesh, {&m_EffectDistance, 1}); }

// Triangles are drawn in their order, so those of the copies have to come first. The vertices keep their order: those
// of the copies are added at the end.
void Shadow::PutCopiesBehind(VertexBuffer& mesh, std::span<const Vector2> distances) const {
    const std::vector<Vertex> originals(mesh.Vertices().begin(), mesh.Vertices().end());
    const std::vector<std::uint16_t> triangles(mesh.Triangles().begin(), mesh.Triangles().end());
    mesh.ClearTriangles();
    for (const Vector2 distance : distances) {
        const int first = mesh.VertexCount();
        if (first >= VertexBuffer::MaxVertices)
            break;  // no triangle could refer to this copy, and with ten outlines on one element, copies would take all memory
        for (Vertex copy : originals) {
            copy.Position += distance;
            const std::uint8_t alpha = copy.Color.a;
            copy.Color = m_EffectColor;
            if (m_UseGraphicAlpha)
                copy.Color.a = static_cast<std::uint8_t>(copy.Color.a * alpha / 255);
            mesh.AddVertex(copy);
        }
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
            mesh.AddTriangle(first + triangles[i], first + triangles[i + 1], first + triangles[i + 2]);
    }
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        mesh.AddTriangle(triangles[i], triangles[i + 1], triangles[i + 2]);
}

const Class<Shadow> Shadow::s_Class("Shadow", [](Builder<Shadow>& c) {
    c.Base<MeshEffect>();
    c.Field("EffectColor", &Shadow::m_EffectColor, &Shadow::SetEffectColor);
    c.Field("EffectDistance", &Shadow::m_EffectDistance, &Shadow::SetEffectDistance);
    c.Field("UsesGraphicAlpha", &Shadow::m_UseGraphicAlpha, &Shadow::SetUsesGraphicAlpha);
});
