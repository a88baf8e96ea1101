#pragma once

#include "client/login/steps/ServerStep.h"

// Has the account and its password checked by a login server.
class ProcessLoginVerify final : public ServerStep {
public:
    ProcessLoginVerify() : ServerStep("登录服务器验证", VERIFY_TIMEOUT_MS) {}
    Routine Start();

private:
    static constexpr std::uint64_t VERIFY_TIMEOUT_MS = 20000;
};
