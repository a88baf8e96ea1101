#pragma once

#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"

// Shows the mesh that its object's MeshFilter holds. Needs SharedMaterials, one for each part of the mesh: a part without one isn't seen.
class MeshRenderer : public Renderer {
public:
    Bounds WorldBounds() const override;

protected:
    void Draw(Brush& brush) override;

private:
    static const Class<MeshRenderer> s_Class;

    const Mesh* GetMesh() const;
};
