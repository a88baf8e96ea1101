/*
 * Switches a behaviour on and off and hands its routines to Routines. The registered Enabled field
 * is written through SetEnabled, so a change by name takes the same path as one from code.
 */
#include "engine/object/Behaviour.h"

#include "engine/base/Stack.h"
#include "engine/frame/Routines.h"
#include "engine/object/Class.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptRoutine.h"

void Behaviour::SetEnabled(bool enabled) {
    if (enabled == m_Enabled)
        return;
    RequireStack();
    // Stored before Lifecycle is told, so that whatever it calls already sees the new value.
    m_Enabled = enabled;
    Lifecycle::UpdateEnabled(*this);
}

// The object is asked for only after HasSceneObject; a missing one counts as inactive.
bool Behaviour::IsActiveAndEnabled() const { return m_Enabled && HasSceneObject() && GetSceneObject().IsActiveInHierarchy(); }

RoutineHandle Behaviour::StartRoutine(const Routine& routine) { return Routines::Start(this, routine); }

void Behaviour::StopRoutine(const RoutineHandle& routine) { Routines::Stop(routine); }

void Behaviour::StopAllRoutines() { Routines::StopAll(*this); }

const Class<Behaviour> Behaviour::s_Class("Behaviour", [](Builder<Behaviour>& c) {
    c.Base<Component>();
    c.Field("Enabled", &Behaviour::m_Enabled, &Behaviour::SetEnabled);
    c.Property("IsActiveAndEnabled", &Behaviour::IsActiveAndEnabled);
    c.Function("StartRoutine", &Behaviour::StartRoutine);
    c.Function("StopRoutine", &Behaviour::StopRoutine);
    c.Function("StopAllRoutines", &Behaviour::StopAllRoutines);
});
