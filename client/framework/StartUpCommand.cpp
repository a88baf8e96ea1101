/*
 * Sets up the framework when its command is executed: adds an AppView to the "GlobalGenerator"
 * object if there is one, then has the facade add the managers in table order.
 */
#include "client/framework/StartUpCommand.h"

#include "client/audio/AudioManager.h"
#include "client/framework/AppFacade.h"
#include "client/framework/AppView.h"
#include "client/scripting/LuaManager.h"
#include "client/scripting/PanelManager.h"
#include "engine/object/Class.h"

namespace {

struct Row {
    const char* Name;
    // A function, so that the class information is fetched when the command runs, not when the
    // table is built.
    const ClassInfo& (*Type)();
};

// A manager's creation may look for those above it.
constexpr Row Managers[] = {
    {"LuaManager", Class<LuaManager>::Info},
    {"PanelManager", Class<PanelManager>::Info},
    {"AudioMgr", Class<AudioManager>::Info},
};

}  // namespace

void StartUpCommand::Execute(const IMessage&) {
    if (SceneObject* const generator = SceneObject::Find("GlobalGenerator"))
        generator->AddComponent<AppView>();
    for (const Row& row : Managers)
        AppFacade::Instance().AddManager(row.Name, row.Type());
}
