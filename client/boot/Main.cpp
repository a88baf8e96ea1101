/*
 * Registers the command that creates the managers, and starts the framework. CreateGameManagerObj
 * and OnStarted both end in Start, directly or through a new component.
 */
#include "client/boot/Main.h"

#include "client/boot/StartUpCommand.h"
#include "client/framework/AppFacade.h"
#include "client/framework/DebugLog.h"
#include "client/framework/messages/NotiConst.h"
#include "engine/object/Class.h"

// Registered before main() runs, so that AppFacade::StartUp creates the managers.
[[maybe_unused]] static const bool s_HasManagers =
    (AppFacade::Instance().RegisterCommand(NotiConst::START_UP, CommandOf<StartUpCommand>), true);

// The log settings come first, so that they already apply while StartUp creates the managers.
static void Start() {
    DebugLog::SetEnableState(true, false);
    FileLogDebug::SetIsEditorState(false, true);
    AppFacade::Instance().StartUp();
}

void Main::CreateGameManagerObj() {
    if (SceneObject::Find("GameManager"))
        Start();
    else
        SceneObject::Create("GameManager")->AddComponent<Main>();
}

void Main::OnStarted() { Start(); }

const Class<Main> Main::s_Class("VantorFramework.Main", [](Builder<Main>& c) { c.Base<Behaviour>(); });
