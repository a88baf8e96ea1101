#pragma once

#include "engine/object/Behaviour.h"

class Graphic;
class VertexBuffer;
template <class T> class Class;

// Changes the mesh that the graphic of its object has just made. All that are switched on run in component order, on the
// same buffer. Classes below override OnEnabled and OnDisabled only together with a call of the ones here.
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
