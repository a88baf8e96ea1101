#pragma once

#include "engine/draw/Mesh.h"
#include "engine/object/Component.h"

template <class T> class Class;

// Shapes that are built in, for scenes that need no model of their own. A Cube, Sphere or Quad is 1 wide and high, a Capsule 1 wide and 2
// high. A Plane lies flat, 10 wide and long, and faces up. A Quad stands upright, and faces -z.
enum class BuiltInShape : int { None, Cube, Sphere, Capsule, Plane, Quad };

// Holds the mesh that the MeshRenderer of its object shows. The mesh is shared: an edit shows wherever it is used.
class MeshFilter : public Component {
public:
    Mesh* GetMesh() const { return m_Mesh.Get(); }
    void SetMesh(Mesh* mesh) { m_Mesh = mesh; }

    static Mesh* MeshOf(BuiltInShape shape);
    // Creates an object that shows the shape, lit and white.
    static SceneObject* CreateObject(BuiltInShape shape);

private:
    static const Class<MeshFilter> s_Class;

    void TakeStored();

    Use<Mesh> m_Mesh;
    BuiltInShape m_StoredShape = BuiltInShape::None;
};
