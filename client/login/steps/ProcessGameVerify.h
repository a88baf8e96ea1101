#pragma once

#include "client/login/steps/ServerStep.h"

#include <string>

// Sends the login's token to the chosen server's game servers, in random order. Tries the next one only when one gives no answer or is
// full. The connection to the one that accepts the token stays open for the game.
class ProcessGameVerify final : public ServerStep {
public:
    ProcessGameVerify() : ServerStep("游戏服务器验证", VERIFY_TIMEOUT) {}
    Routine Start();

private:
    static constexpr std::uint64_t VERIFY_TIMEOUT = 10000;  // milliseconds, for each server

    Routine VerifyOnServer(std::string host, int port);
    bool MayAnotherServerAccept() const;
};
