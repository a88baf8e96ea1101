#include "client/net/login/steps/ProcessLoginVerify.h"

#include "client/net/login/LoginManager.h"

Routine ProcessLoginVerify::Start() { return AskLoginServer(&LoginManager::LoginVerifiedHandler, &LoginManager::LoginVerifyReq); }
