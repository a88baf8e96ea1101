/*
 * Turns the draw calls of one renderer into items for CameraRender, which hold a material, its
 * queue and places in arrays that the items share. For a mesh, the item refers to the mesh itself,
 * one placement and the bones, while loose triangles are copied in world space. Each item starts
 * as a copy of m_Sorting.
 */
#include "engine/draw/Brush.h"

#include "engine/draw/CameraRender.h"

#include <algorithm>

// One item for each material that applies to a part; the last part takes all that are left.
void Brush::DrawMesh(const Mesh& mesh, const Matrix& placement, std::span<const Matrix> bones) {
    const auto& materials = m_Render.m_Renderer->m_Materials;
    const int parts = mesh.PartCount();
    CameraRender::Item item = m_Render.m_Sorting;
    item.At = std::max(item.At, m_Render.PlaceOfCanvasAbove(m_Render.m_Renderer->GetSceneObject()));
    item.OfMesh = &mesh;
    // An index, since the array may move in memory when it grows. All items of this mesh share the
    // one placement.
    item.Placement = static_cast<int>(m_Render.m_Placements.size());
    m_Render.m_Placements.push_back(placement);
    if (!bones.empty()) {
        item.FirstBone = static_cast<int>(m_Render.m_Bones.size());
        item.BoneCount = static_cast<int>(bones.size());
        m_Render.m_Bones.insert(m_Render.m_Bones.end(), bones.begin(), bones.end());
    }
    for (int i = 0; i < static_cast<int>(materials.size()); ++i) {
        item.DrawnWith = materials[i].Get();
        if (!item.DrawnWith)
            continue;
        // With 2 parts and 4 materials, the parts are 0, 1, 1, 1.
        item.Part = std::min(i, parts - 1);
        item.Queue = item.DrawnWith->RenderQueue();
        m_Render.Add(item);
    }
}

void Brush::DrawTriangles(std::span<const Vertex> vertices, std::span<const std::uint16_t> triangles, const Matrix& placement,
                          Texture* mainTexture, int materialPlace) {
    const auto& materials = m_Render.m_Renderer->m_Materials;
    if (vertices.empty() || triangles.size() < 3)
        return;
    CameraRender::Item item = m_Render.m_Sorting;
    item.DrawnWith = materialPlace < static_cast<int>(materials.size()) ? materials[materialPlace].Get() : nullptr;
    if (!item.DrawnWith)
        item.DrawnWith = &CameraRender::PlainInterface();
    item.Queue = item.DrawnWith->RenderQueue();
    item.MainTexture = mainTexture;

    // In world space and in one buffer, so that neighbours with the same look become one draw call.
    const auto first = static_cast<std::uint32_t>(m_Render.m_Vertices.size());
    for (const Vertex& vertex : vertices) {
        Vertex& copy = m_Render.m_Vertices.emplace_back(vertex);
        copy.Position = placement.Point(vertex.Position);
        copy.Normal = placement.Vector(vertex.Normal);
    }
    item.FirstIndex = static_cast<std::uint32_t>(m_Render.m_Triangles.size());
    // Leaves out an incomplete triangle at the end: 8 indices give 6.
    item.IndexCount = static_cast<std::uint32_t>(triangles.size() / 3 * 3);
    // Indices count from this call's first vertex and are held to its last: with first at 100 and
    // 4 vertices, index 9 becomes 103 instead of reaching into the vertices of other triangles.
    for (std::uint32_t i = 0; i < item.IndexCount; ++i)
        m_Render.m_Triangles.push_back(first + std::min<std::uint32_t>(triangles[i], static_cast<std::uint32_t>(vertices.size()) - 1));
    m_Render.Add(item);
}
