#include "client/login/steps/ProcessGameReverify.h"

#include "client/login/LoginManager.h"
#include "client/net/Net.h"
#include "engine/log/Log.h"

Routine ProcessGameReverify::Start() {
    // Waits until the end of the old link was announced: else it would be taken for the end of the new one.
    if (Net& net = Net::Instance(); net.Connected()) {
        net.Disconnect();
        co_await NextFrame();
    }
    Listen(&LoginManager::GameVerifiedHandler);
    co_await ReconnectAndVerify();
    StopListening();
}

Routine ProcessGameReverify::ReconnectAndVerify() {
    Log::Info("游戏服务器重新连接中...");
    Net::Instance().ResetSeqAndWaitRestore();
    co_await Net::Instance().Connect();
    if (!Net::Instance().Connected()) {
        errorcode = ErrorCode::ERROR_NETWORK;
        Log::Info("游戏服务器重新连接失败");
        co_return;
    }
    Log::Info("游戏服务器重新连接成功");
    Log::Info("游戏服务器重新验证中...");
    // This message has the number 1, which doesn't count: only its token tells the server which lost link the new one continues.
    Net::Instance().SetUseReverifyingSeq(true);
    LoginManager::Instance()->GameVerifyReq(false);
    Net::Instance().SetUseReverifyingSeq(false);
    co_await WaitForAnswer();
    // A late answer would otherwise reach the next attempt.
    if (errorcode == ErrorCode::ERROR_NETWORK)
        Net::Instance().Disconnect();
}
