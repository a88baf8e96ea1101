#include "engine/script/ScriptBeat.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptState.h"

namespace {

// Returns a function that raises an event of the scripts. Native code can't call the event itself, which is a table.
ScriptFunction RaiserOf(std::string_view event) {
    ScriptState* const state = ScriptState::Current();
    if (!state)
        return nullptr;
    const ScriptTable scripts = state->Globals();
    return scripts.Get<ScriptFunction>("RaiserOf").Call<ScriptFunction>(scripts.Get<ScriptTable>(event));
}

}  // namespace

void ScriptBeat::Begin() {
    m_Update = RaiserOf("UpdateBeat");
    m_LateUpdate = RaiserOf("LateUpdateBeat");
    m_PhysicsUpdate = RaiserOf("FixedUpdateBeat");
}

void ScriptBeat::End() {
    m_Update.Release();
    m_LateUpdate.Release();
    m_PhysicsUpdate.Release();
}

void ScriptBeat::OnFrame() { m_Update(Clock::DeltaTime(), Clock::UnscaledDeltaTime()); }
void ScriptBeat::OnLateFrame() { m_LateUpdate(); }
void ScriptBeat::OnPhysicsStep() { m_PhysicsUpdate(Clock::PhysicsStep()); }
void ScriptBeat::OnDestroyed() { End(); }

const Class<ScriptBeat> ScriptBeat::s_Class("ScriptBeat", [](Builder<ScriptBeat>& c) {
    c.Base<Behaviour>();
    // OnFrame runs after that of the game manager, the network and the gestures; OnLateFrame runs before that of the
    // game manager, which moves the cameras.
    c.FrameOrder(-70);
    c.LateOrder(-200);
});
