/*
 * Adds a GameManager under its usual name and calls Init on it directly, without running
 * StartUpCommand.
 */
#include "client/boot/TestGame.h"

#include "client/boot/GameManager.h"
#include "client/framework/AppFacade.h"
#include "engine/object/Class.h"

void TestGame::OnCreated() { AppFacade::Instance().AddManager<GameManager>("GameManager")->Init(); }

const Class<TestGame> TestGame::s_Class("TestGame", [](Builder<TestGame>& c) { c.Base<Behaviour>(); });
