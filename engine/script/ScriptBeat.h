#pragma once

#include "engine/object/Behaviour.h"
#include "engine/script/ScriptReference.h"

// Raises the scripts' events for frames: UpdateBeat in every frame, LateUpdateBeat after all updates, FixedUpdateBeat
// in every physics step. Only does so between Begin and End, which LuaManager calls.
class ScriptBeat : public Behaviour {
public:
    // Fetches the three events from the scripts' state.
    void Begin();
    void End();

    void OnFrame() override;
    void OnLateFrame() override;
    void OnPhysicsStep() override;
    void OnDestroyed() override;

private:
    static const Class<ScriptBeat> s_Class;

    ScriptFunction m_Update, m_LateUpdate, m_PhysicsUpdate;
};
