#pragma once

#include "engine/object/Behaviour.h"

class Graphic;
class VertexBuffer;
template <class T> class Class;

// Changes the mesh of the graphic on its object, each time the mesh is made. All enabled effects work on the same mesh,
// in component order.
class MeshEffect : public Behaviour {
public:
    virtual void ModifyMesh(VertexBuffer& mesh) = 0;

    Graphic* GetGraphic() const;  // null when its object has no graphic
    // To be called when something changed that the mesh depends on.
    void SetVerticesDirty();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<MeshEffect> s_Class;
};
