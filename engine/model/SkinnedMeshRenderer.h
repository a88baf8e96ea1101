#pragma once

#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"

#include <vector>

class Transform;

// Shows a mesh that follows bones: objects of the model, in the order in which the mesh's weights number them.
//
// Without bones the mesh stands where the renderer's object stands. A bone that is missing counts as that object. Needs SharedMaterials,
// one for each part of the mesh: a part without one isn't seen.
class SkinnedMeshRenderer : public Renderer {
public:
    Mesh* GetMesh() const { return m_Mesh.Get(); }
    void SetMesh(Mesh* mesh) { m_Mesh = mesh; }
    std::vector<Transform*> Bones() const;
    void SetBones(const std::vector<Transform*>& bones);

    // Around the mesh as its bones bend it right now.
    Bounds WorldBounds() const override;

protected:
    void Draw(Brush& brush) override;

private:
    static const Class<SkinnedMeshRenderer> s_Class;

    Matrix BoneToWorld(std::size_t bone) const;
    void FindReach() const;

    Use<Mesh> m_Mesh;
    std::vector<Ref<Transform>> m_Bones;

    // For each bone, the box around the vertices that follow it, in the mesh's space. m_ReachOfMesh and m_ReachOfEdit
    // say for which mesh, and after which edit of it, they were found.
    struct Reach {
        Bounds Box;
        bool IsEmpty = true;
    };
    mutable std::vector<Reach> m_Reach;
    mutable int m_ReachOfMesh = 0, m_ReachOfEdit = 0;
};
