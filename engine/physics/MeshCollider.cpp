/*
 * Hands a mesh to the physics world; setting the same mesh again also has its triangles read anew.
 */
#include "engine/physics/MeshCollider.h"

#include "engine/object/Class.h"

void MeshCollider::SetMesh(Mesh* mesh) {
    m_Mesh = mesh;
    ShapeChanged();
}

// The scale is left out because Entry::MakeShape applies it to the corners. Without a mesh, the
// empty shape keeps the collider out of the tree.
ColliderShape MeshCollider::ShapeAt(const Vector3&) const {
    if (!m_Mesh)
        return {};
    return {.What = ColliderShape::Kind::Triangles, .Triangles = m_Mesh.Get()};
}

const Class<MeshCollider> MeshCollider::s_Class("MeshCollider", [](Builder<MeshCollider>& c) {
    c.Base<Collider>();
    c.Field("Mesh", &MeshCollider::m_Mesh, &MeshCollider::SetMesh);
});
