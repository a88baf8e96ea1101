/*
 * Adds four shifted copies of the mesh through PutCopiesBehind, inherited from Shadow.
 */
#include "engine/ui/Outline.h"

#include "engine/object/Class.h"
#include "engine/ui/VertexBuffer.h"

void Outline::ModifyMesh(VertexBuffer& mesh) {
    const Vector2 d = EffectDistance();
    // A distance of (1, -1) gives (1, -1), (1, 1), (-1, -1) and (-1, 1).
    const Vector2 corners[] = {d, {d.x, -d.y}, {-d.x, d.y}, -d};
    PutCopiesBehind(mesh, corners);
}

const Class<Outline> Outline::s_Class("Outline", [](Builder<Outline>& c) { c.Base<Shadow>(); });
