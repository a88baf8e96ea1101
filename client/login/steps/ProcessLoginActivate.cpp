/*
 * Leaves connecting, waiting and the result to AskLoginServer.
 */
#include "client/login/steps/ProcessLoginActivate.h"

#include "client/login/LoginManager.h"

Routine ProcessLoginActivate::Start() { return AskLoginServer(&LoginManager::LoginActivatedHandler, &LoginManager::LoginActivateReq); }
