#pragma once

#include "engine/object/Behaviour.h"

#include <string>

// Receives the platform's answers, each a JSON object as text, for native code (WenkSDKMgr). The client adds this component to the scene
// by itself.
class SDKEventController : public Behaviour {
public:
    void NotifyInitFinish(const std::string& answer);
    void NotifyLogin(const std::string& answer);
    void NotifyLogout(const std::string& answer);
    void NotifyRelogin(const std::string& answer);
    void NotifyVipInfo(const std::string& answer);
    void NotifyExitGame(const std::string& answer);
    void NotifyPayResult(const std::string& answer);

private:
    static const Class<SDKEventController> s_Class;
};
