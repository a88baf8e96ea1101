/*
 * Gives an object its mesh, either one that is set directly or a built-in shape chosen by number
 * in stored content. CreateObject builds a complete visible object from such a shape, and
 * TakeStored turns a stored shape into a mesh after reading.
 */
#include "engine/model/MeshFilter.h"

#include "engine/model/MeshRenderer.h"
#include "engine/object/BuiltIn.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

namespace {

// One material serves all objects from CreateObject, so an edit to it shows on all that still use
// it.
Material* PlainMaterial() {
    static BuiltIn<Material> material([] { return new Material(Shader::Find("Model/Lit")); });
    return material.Get();
}

}  // namespace

// Null for None, and for a number that is no shape.
Mesh* MeshFilter::MeshOf(BuiltInShape shape) {
    switch (shape) {
    case BuiltInShape::Cube: return Mesh::Cube();
    case BuiltInShape::Sphere: return Mesh::Sphere();
    case BuiltInShape::Capsule: return Mesh::Capsule();
    case BuiltInShape::Plane: return Mesh::Plane();
    case BuiltInShape::Quad: return Mesh::Quad();
    default: return nullptr;
    }
}

SceneObject* MeshFilter::CreateObject(BuiltInShape shape) {
    Mesh* mesh = MeshOf(shape);
    SceneObject* object = SceneObject::Create(mesh ? mesh->Name() : "Object");
    object->AddComponent<MeshFilter>()->SetMesh(mesh);
    object->AddComponent<MeshRenderer>()->SetSharedMaterial(PlainMaterial());
    return object;
}

// A mesh that was read wins over the shape. Once this has run, GetMesh needn't know about shapes.
void MeshFilter::TakeStored() {
    if (!m_Mesh)
        m_Mesh = MeshOf(m_StoredShape);
}

namespace {

const Class<BuiltInShape> s_Shapes("BuiltInShape");

}  // namespace

const Class<MeshFilter> MeshFilter::s_Class("MeshFilter", [](Builder<MeshFilter>& c) {
    c.Base<Component>();
    c.Field("Mesh", &MeshFilter::m_Mesh, &MeshFilter::SetMesh);
    c.Saved("Shape", &MeshFilter::m_StoredShape);  // used when Mesh isn't set
    c.AfterRead<&MeshFilter::TakeStored>();
});
