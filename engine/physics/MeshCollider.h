#pragma once

#include "engine/draw/Mesh.h"
#include "engine/physics/Collider.h"

// The triangles of a mesh. Rays hit them from both sides. The shape has no inside: as a trigger, it only reports
// colliders that touch its surface, and no other MeshCollider. When the mesh has been edited, set it again.
class MeshCollider : public Collider {
public:
    Mesh* GetMesh() const { return m_Mesh.Get(); }
    void SetMesh(Mesh* mesh);

private:
    static const Class<MeshCollider> s_Class;

    ColliderShape ShapeAt(const Vector3& worldScale) const override;

    Use<Mesh> m_Mesh;
};
