#include "engine/object/Behaviour.h"

#include "engine/object/Class.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"

void Behaviour::SetEnabled(bool enabled) {
    if (enabled == m_Enabled)
        return;
    m_Enabled = enabled;
    Lifecycle::UpdateEnabled(*this);
}

bool Behaviour::IsActiveAndEnabled() const {
    return m_Enabled && HasSceneObject() && GetSceneObject().IsActiveInHierarchy();
}

const Class<Behaviour> Behaviour::s_Class("Behaviour", [](Builder<Behaviour>& c) {
    c.Base<Component>();
    c.Saved("Enabled", &Behaviour::m_Enabled);
});
