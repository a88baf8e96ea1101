/*
 * AskLoginServer does the work and sets errorcode.
 */
#include "client/login/steps/ProcessLoginVerify.h"

#include "client/login/LoginManager.h"

Routine ProcessLoginVerify::Start() { return AskLoginServer(&LoginManager::LoginVerifiedHandler, &LoginManager::LoginVerifyReq); }
