#pragma once

#include "engine/object/Behaviour.h"

class Graphic;
class VertexBuffer;
template <class T> class Class;

// Changes the mesh of the graphic on its object, each time that one is made. All enabled effects work on the same mesh,
// in component order. Overrides of OnEnabled and OnDisabled have to call those of MeshEffect.
class MeshEffect : public Behaviour {
public:
    virtual void ModifyMesh(VertexBuffer& mesh) = 0;

    Graphic* GetGraphic() const;  // none when its object has none
    // To be called when something changed that the mesh depends on.
    void SetVerticesDirty();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static const Class<MeshEffect> s_Class;
};
