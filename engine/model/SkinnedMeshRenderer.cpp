#include "engine/model/SkinnedMeshRenderer.h"

#include "engine/draw/Brush.h"
#include "engine/object/Class.h"
#include "engine/object/Transform.h"

std::vector<Transform*> SkinnedMeshRenderer::Bones() const {
    std::vector<Transform*> bones;
    for (const Ref<Transform>& bone : m_Bones)
        bones.push_back(bone.Get());
    return bones;
}

void SkinnedMeshRenderer::SetBones(const std::vector<Transform*>& bones) { m_Bones.assign(bones.begin(), bones.end()); }

// Returns the matrix that takes a point of the mesh at rest to where the bone has moved it in the world.
Matrix SkinnedMeshRenderer::BoneToWorld(std::size_t bone) const {
    const Transform* transform = bone < m_Bones.size() ? m_Bones[bone].Get() : nullptr;
    if (!transform)
        return GetTransform().LocalToWorld();
    const std::vector<Matrix>& rest = m_Mesh->BindPoses();
    return bone < rest.size() ? transform->LocalToWorld() * rest[bone] : transform->LocalToWorld();
}

void SkinnedMeshRenderer::FindReach() const {
    const Mesh& mesh = *m_Mesh;
    if (m_ReachOfMesh == mesh.Id() && m_ReachOfEdit == mesh.EditCount())
        return;
    m_ReachOfMesh = mesh.Id();
    m_ReachOfEdit = mesh.EditCount();
    m_Reach.clear();
    for (std::size_t vertex = 0; vertex < mesh.BoneWeights().size(); ++vertex)
        for (int i = 0; i < 4; ++i) {
            const BoneWeight& weight = mesh.BoneWeights()[vertex];
            if (weight.Weight[i] == 0)
                continue;
            if (weight.Bone[i] >= m_Reach.size())
                m_Reach.resize(weight.Bone[i] + 1u);
            Reach& reach = m_Reach[weight.Bone[i]];
            if (reach.IsEmpty)
                reach = {{mesh.Vertices()[vertex], {}}, false};
            else
                reach.Box.Include(mesh.Vertices()[vertex]);
        }
}

// A vertex lies between the places to which its bones would take it, so the boxes of all bones hold the whole mesh.
Bounds SkinnedMeshRenderer::WorldBounds() const {
    const Matrix& placement = GetTransform().LocalToWorld();
    if (!m_Mesh)
        return Bounds{}.Transformed(placement);
    FindReach();
    Bounds all;
    bool isEmpty = true;  // a mesh without weights
    for (std::size_t bone = 0; bone < m_Reach.size(); ++bone) {
        if (m_Reach[bone].IsEmpty)
            continue;
        const Bounds box = m_Reach[bone].Box.Transformed(BoneToWorld(bone));
        if (isEmpty)
            all = box;
        else
            all.Include(box);
        isEmpty = false;
    }
    return isEmpty ? m_Mesh->GetBounds().Transformed(placement) : all;
}

void SkinnedMeshRenderer::Draw(Brush& brush) {
    if (!m_Mesh)
        return;
    const Matrix& placement = GetTransform().LocalToWorld();
    if (m_Mesh->BoneWeights().empty())
        return brush.DrawMesh(*m_Mesh, placement);
    // Bones are given as seen from the renderer's own object: so the brush sees when the whole model is mirrored.
    const Matrix fromWorld = placement.Inverse();
    static std::vector<Matrix> bones;
    bones.clear();
    FindReach();
    for (std::size_t bone = 0; bone < m_Reach.size(); ++bone)
        bones.push_back(fromWorld * BoneToWorld(bone));
    brush.DrawMesh(*m_Mesh, placement, bones);
}

const Class<SkinnedMeshRenderer> SkinnedMeshRenderer::s_Class("SkinnedMeshRenderer", [](Builder<SkinnedMeshRenderer>& c) {
    c.Base<Renderer>();
    c.Field("Mesh", &SkinnedMeshRenderer::m_Mesh, &SkinnedMeshRenderer::SetMesh);
    c.Field("Bones", &SkinnedMeshRenderer::m_Bones, &SkinnedMeshRenderer::Bones, &SkinnedMeshRenderer::SetBones);
});
