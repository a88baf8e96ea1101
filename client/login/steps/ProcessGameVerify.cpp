/*
 * Tries the game servers one after another until one gives a result that settles the matter. Each
 * round clears the last result, opens a link, sends the token and waits, and
 * MayAnotherServerAccept then judges errorcode. If the list runs out, the last server's result
 * stays.
 */
#include "client/login/steps/ProcessGameVerify.h"

#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/net/Net.h"
#include "client/net/NetUtil.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

Routine ProcessGameVerify::Start() {
    errorcode = ErrorCode::ERROR_NETWORK;  // stays so if there is no server to ask
    for (const std::string& url : NetUtil::InRandomOrder(ListOf(Client::GameUrls))) {
        // Without this, an answer or a lost link from the previous server would end the next wait
        // at once.
        ResetResult();
        LoginManager::Instance()->CloseGameEntry();  // an earlier server may have announced the player's turn before its link was lost
        if (const auto address = NetUtil::ParseAddress(url))
            co_await VerifyOnServer(address->first, address->second);
        else
            errorcode = ErrorCode::ERROR_NETWORK;
        if (!MayAnotherServerAccept())
            co_return;
    }
}

bool ProcessGameVerify::MayAnotherServerAccept() const {
    // Success ends the search here too, because ERROR_NONE is neither a refusal nor a network
    // error.
    if (errorcode != ErrorCode::ERROR_VERIFY)
        return errorcode == ErrorCode::ERROR_NETWORK;
    return LoginManager::Instance()->errorcode_verify == LoginManager::ErrorCodeVerify::VERIFY_ERROR_GAME_OVERLOAD;
}

Routine ProcessGameVerify::VerifyOnServer(std::string host, int port) {
    Log::Info(Format("游戏服务器[{0}:{1}]连接中...", host, port));
    co_await Net::Instance().Open(host, port);
    if (!Net::Instance().Connected()) {
        errorcode = ErrorCode::ERROR_NETWORK;
        Log::Info(Format("游戏服务器[{0}:{1}]连接失败", host, port));
        co_return;
    }
    Log::Info(Format("游戏服务器[{0}:{1}]连接成功", host, port));
    Listen(&LoginManager::GameVerifiedHandler);
    Log::Info("游戏服务器验证中...");
    LoginManager::Instance()->GameVerifyReq(true);
    co_await WaitForAnswer();
    StopListening();
}
