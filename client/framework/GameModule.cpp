/*
 * Registers the module base class with scripts: its constructor and its six callbacks, which are
 * virtual, so a call reaches the override of the module at hand.
 */
#include "client/framework/GameModule.h"

#include "engine/object/Class.h"

const Class<GameModule> GameModule::s_Class("GameModule", [](Builder<GameModule>& c) {
    c.New<>();
    c.Function("OnStart", &GameModule::OnStart);
    c.Function("OnUpdate", &GameModule::OnUpdate);
    c.Function("OnScaledFixedUpdate", &GameModule::OnScaledFixedUpdate);
    c.Function("OnUnscaledFixedUpdate", &GameModule::OnUnscaledFixedUpdate);
    c.Function("OnLateUpdate", &GameModule::OnLateUpdate);
    c.Function("Close", &GameModule::Close);
});
