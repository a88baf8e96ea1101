/*
 * Makes the graphic on the same object rebuild its vertices when an effect is switched on or off
 * or reports a change; without a graphic, nothing happens.
 */
#include "engine/ui/MeshEffect.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Graphic.h"

Graphic* MeshEffect::GetGraphic() const { return GetSceneObject().GetComponent<Graphic>(); }

void MeshEffect::SetVerticesDirty() {
    if (Graphic* graphic = GetGraphic())
        graphic->SetVerticesDirty();
}

void MeshEffect::OnEnabled() { SetVerticesDirty(); }

void MeshEffect::OnDisabled() { SetVerticesDirty(); }

const Class<MeshEffect> MeshEffect::s_Class("MeshEffect", [](Builder<MeshEffect>& c) { c.Base<Behaviour>(); });
