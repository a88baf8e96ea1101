/*
 * Keeps a reference to the login scene's controller from its creation on, and logs its creation
 * and its start.
 */
#include "client/login/screens/LoginSceneCtrl.h"

#include "client/framework/DebugLog.h"
#include "engine/object/Class.h"

void LoginSceneCtrl::OnCreated() {
    s_Inst = this;
    DebugLog::Log("LoginSceneCtrl Awake");
}

void LoginSceneCtrl::OnStarted() { DebugLog::Log("LoginSceneCtrl Start"); }

const Class<LoginSceneCtrl> LoginSceneCtrl::s_Class("LoginSceneCtrl", [](Builder<LoginSceneCtrl>& c) { c.Base<Behaviour>(); });
