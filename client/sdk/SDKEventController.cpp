/*
 * Turns the platform's answers into events: a Notify method adds its event type and passes the
 * text on to WenkSDKMgr, unread and unchanged. The component has no state of its own, so the
 * receiver can be destroyed and made again without losing any. What an answer means for the login
 * or a payment is decided behind OnWenkSDKEvent.
 */
#include "client/sdk/SDKEventController.h"

#include "client/sdk/WenkSDKMgr.h"
#include "engine/object/Class.h"

using enum WenkSDKMgr::WenkEventType;

void SDKEventController::NotifyInitFinish(const std::string& answer) { WenkSDKMgr::Inst().OnWenkSDKEvent(Init, answer); }
void SDKEventController::NotifyLogin(const std::string& answer) { WenkSDKMgr::Inst().OnWenkSDKEvent(Login, answer); }
void SDKEventController::NotifyLogout(const std::string& answer) { WenkSDKMgr::Inst().OnWenkSDKEvent(Logout, answer); }
void SDKEventController::NotifyRelogin(const std::string& answer) { WenkSDKMgr::Inst().OnWenkSDKEvent(Relogin, answer); }
void SDKEventController::NotifyVipInfo(const std::string& answer) { WenkSDKMgr::Inst().OnWenkSDKEvent(VipInfo, answer); }
void SDKEventController::NotifyExitGame(const std::string& answer) { WenkSDKMgr::Inst().OnWenkSDKEvent(ExitGame, answer); }
void SDKEventController::NotifyPayResult(const std::string& answer) { WenkSDKMgr::Inst().OnWenkSDKEvent(Pay, answer); }

// Makes the methods callable by name. The names are plain texts that don't follow when a method is
// renamed in C++, so callers that use a name depend on its staying the same.
const Class<SDKEventController> SDKEventController::s_Class("SDKEventController", [](Builder<SDKEventController>& c) {
    c.Base<Behaviour>();
    c.Function("NotifyInitFinish", &SDKEventController::NotifyInitFinish);
    c.Function("NotifyLogin", &SDKEventController::NotifyLogin);
    c.Function("NotifyLogout", &SDKEventController::NotifyLogout);
    c.Function("NotifyRelogin", &SDKEventController::NotifyRelogin);
    c.Function("NotifyVipInfo", &SDKEventController::NotifyVipInfo);
    c.Function("NotifyExitGame", &SDKEventController::NotifyExitGame);
    c.Function("NotifyPayResult", &SDKEventController::NotifyPayResult);
});
