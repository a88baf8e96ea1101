/*
 * Draws the mesh of the MeshFilter on the same object, looked up anew for bounds and drawing, so a
 * changed filter or mesh counts at once.
 */
#include "engine/model/MeshRenderer.h"

#include "engine/draw/Brush.h"
#include "engine/model/MeshFilter.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

const Mesh* MeshRenderer::GetMesh() const {
    const auto* filter = GetSceneObject().GetComponent<MeshFilter>();
    return filter ? filter->GetMesh() : nullptr;
}

// Without a mesh, these are default bounds, moved to the object's place.
Bounds MeshRenderer::WorldBounds() const {
    const Mesh* mesh = GetMesh();
    return (mesh ? mesh->GetBounds() : Bounds{}).Transformed(GetTransform().LocalToWorld());
}

void MeshRenderer::Draw(Brush& brush) {
    if (const Mesh* mesh = GetMesh())
        brush.DrawMesh(*mesh, GetTransform().LocalToWorld());
}

const Class<MeshRenderer> MeshRenderer::s_Class("MeshRenderer", [](Builder<MeshRenderer>& c) { c.Base<Renderer>(); });
