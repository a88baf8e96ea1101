#pragma once

#include "client/login/steps/ServerStep.h"

// Sends the activation code to a login server, for an account that can't log in without one.
class ProcessLoginActivate final : public ServerStep {
public:
    ProcessLoginActivate() : ServerStep("登录服务器激活", ACTIVATE_TIMEOUT_MS) {}
    Routine Start();

private:
    static constexpr std::uint64_t ACTIVATE_TIMEOUT_MS = 5000;
};
