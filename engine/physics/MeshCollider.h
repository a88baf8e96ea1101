#pragma once

#include "engine/draw/Mesh.h"
#include "engine/physics/Collider.h"

// The triangles of a mesh, hit from both sides. It has no inside: a trigger of this kind tells only of what touches its
// surface, and two of them never meet. Set the mesh again after an edit of it.
class MeshCollider : public Collider {
public:
    Mesh* GetMesh() const { return m_Mesh.Get(); }
    void SetMesh(Mesh* mesh);

private:
    static const Class<MeshCollider> s_Class;

    ColliderShape ShapeAt(const Vector3& worldScale) const override;

    Use<Mesh> m_Mesh;
};
