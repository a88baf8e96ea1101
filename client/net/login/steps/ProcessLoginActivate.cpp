#include "client/net/login/steps/ProcessLoginActivate.h"

#include "client/net/login/LoginManager.h"

Routine ProcessLoginActivate::Start() { return AskLoginServer(&LoginManager::LoginActivatedHandler, &LoginManager::LoginActivateReq); }
