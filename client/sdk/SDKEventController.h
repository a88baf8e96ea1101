#pragma once

#include "engine/object/Behaviour.h"

#include <string>

// Sits on the object that the platform sends its answers to. Each is a message with a JSON object, and goes on unread.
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
