#pragma once

#include "client/login/steps/ServerStep.h"

// Sends the activation code of an account that the login servers hold back until it has one.
class ProcessLoginActivate final : public ServerStep {
public:
    ProcessLoginActivate() : ServerStep("登录服务器激活", ACTIVATE_TIMEOUT_MS) {}
    Routine Start();

private:
    static constexpr std::uint64_t ACTIVATE_TIMEOUT_MS = 5000;
};
