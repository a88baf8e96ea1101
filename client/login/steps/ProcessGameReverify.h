#pragma once

#include "client/login/steps/ServerStep.h"

// After the link was lost: connects to the same game server again, and sends it the account's token once more. Drops the new link, too,
// when no answer comes.
class ProcessGameReverify final : public ServerStep {
public:
    ProcessGameReverify() : ServerStep("游戏服务器重新验证", VERIFY_TIMEOUT) {}
    Routine Start();

private:
    static constexpr std::uint64_t VERIFY_TIMEOUT = 5000;  // milliseconds

    Routine ReconnectAndVerify();
};
