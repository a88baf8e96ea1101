#pragma once

#include "client/login/steps/ServerStep.h"

#include <string>

// Shows the login server's token to the chosen server's game servers, in random order, until one has room for the player.
// Its connection is then the game's.
class ProcessGameVerify final : public ServerStep {
public:
    ProcessGameVerify() : ServerStep("游戏服务器验证", VERIFY_TIMEOUT) {}
    Routine Start();

private:
    static constexpr std::uint64_t VERIFY_TIMEOUT = 10000;  // milliseconds, for each server

    Routine VerifyOnServer(std::string host, int port);
    bool MayAnotherServerAccept() const;
};
