/*
 * Starts the facade: at once if a "GameManager" object is found, else from OnStarted of the Main
 * component on a new one.
 */
#include "client/framework/Main.h"

#include "client/framework/AppFacade.h"
#include "engine/object/Class.h"

void Main::CreateGameManagerObj() {
    if (SceneObject::Find("GameManager"))
        AppFacade::Instance().StartUp();
    else
        SceneObject::Create("GameManager")->AddComponent<Main>();
}

void Main::OnStarted() { AppFacade::Instance().StartUp(); }

const Class<Main> Main::s_Class("VantorFramework.Main", [](Builder<Main>& c) { c.Base<Behaviour>(); });
