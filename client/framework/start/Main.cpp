/*
 * Switches the debug logs' states and starts the application facade: at once if an object named
 * "GameManager" exists, else through a new object's Main component, whose OnStarted does the same.
 */
#include "client/framework/start/Main.h"

#include "client/framework/AppFacade.h"
#include "client/framework/DebugLog.h"
#include "engine/object/Class.h"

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
