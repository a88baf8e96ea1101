/*
 * When a TestGame component is created, it adds a GameManager to the facade and calls that
 * manager's Init.
 */
#include "client/framework/start/TestGame.h"

#include "client/framework/AppFacade.h"
#include "client/framework/GameManager.h"
#include "engine/object/Class.h"

void TestGame::OnCreated() { AppFacade::Instance().AddManager<GameManager>("GameManager")->Init(); }

const Class<TestGame> TestGame::s_Class("TestGame", [](Builder<TestGame>& c) { c.Base<Behaviour>(); });
