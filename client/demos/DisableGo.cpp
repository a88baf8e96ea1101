/*
 * Switches off the listed objects at start and skips empty entries.
 */
#include "client/demos/DisableGo.h"

#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

void DisableGo::OnStarted() {
    // Loops over a copy, so a change to ObjectList during SetActive can't invalidate the
    // iteration.
    for (const Ref<SceneObject>& object : std::vector(ObjectList))
        if (object)
            object->SetActive(false);
}

const Class<DisableGo> DisableGo::s_Class("DisableGo", [](Builder<DisableGo>& c) {
    c.Base<Behaviour>();
    c.Field("ObjectList", &DisableGo::ObjectList);
});
