/*
 * Carries one question to a server from the connection to errorcode. AskLoginServer finds a server
 * that accepts a link, subscribes with Listen, sends the request and runs WaitForAnswer, which
 * polls what OnAnswer and OnDisconnect have set. The set of silent servers is shared by all steps
 * and outlives them, so one step's timeout changes the order in which a later step tries its
 * servers.
 */
#include "client/login/steps/ServerStep.h"

#include "client/framework/Client.h"
#include "client/login/LoginManager.h"
#include "client/net/Net.h"
#include "client/net/NetUtil.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

#include <algorithm>
#include <set>
#include <utility>

namespace {

// Login servers that accepted a link, but gave no answer. The others are tried first.
std::set<std::string> s_SilentServers;

std::vector<std::string> SilentOnesLast(std::vector<std::string> urls) {
    // Stable, so the random order survives within each group: with B silent, the order C, B, A
    // becomes C, A, B.
    std::ranges::stable_partition(urls, [](const std::string& url) { return !s_SilentServers.contains(url); });
    return urls;
}

}  // namespace

Routine ServerStep::AskLoginServer(Callbacks<bool> LoginManager::* answers, void (LoginManager::*ask)()) {
    Log::Info("登录服务器连接中...");
    Net::Instance().Close();  // with no server to try, an earlier connection would pass for the new one
    std::string server;
    for (const std::string& url : SilentOnesLast(NetUtil::InRandomOrder(ListOf(Client::LoginUrls)))) {
        server = url;
        co_await Net::Instance().Open(std::vector{url});
        if (Net::Instance().Connected())
            break;
    }
    if (!Net::Instance().Connected()) {
        errorcode = ErrorCode::ERROR_NETWORK;
        Log::Info("登录服务器连接失败");
        co_return;
    }
    Log::Info("登录服务器连接成功");
    // Subscribes before asking, so that neither an answer nor a lost link can be missed.
    Listen(answers);
    Log::Info(Format("{0}中...", m_Question));
    ((*LoginManager::Instance()).*ask)();
    co_await WaitForAnswer();
    StopListening();
    // NONE means that the time ran out or the link was lost first. A refusal is an answer too, and
    // clears the mark.
    if (m_State == VerifyState::NONE)
        s_SilentServers.insert(server);
    else
        s_SilentServers.erase(server);
}

void ServerStep::Listen(Callbacks<bool> LoginManager::* answers) {
    m_Answers = answers;
    Net::Instance().OnDisconnectHandler.Add(this, &ServerStep::OnDisconnect);
    ((*LoginManager::Instance()).*answers).Add(this, &ServerStep::OnAnswer);
}

void ServerStep::StopListening() {
    // Emptying m_Answers makes a second call harmless: the destructor calls this again after a
    // normal end.
    const auto answers = std::exchange(m_Answers, nullptr);
    const Ref login = LoginManager::Instance();
    if (!answers || !login)
        return;
    Net::Instance().OnDisconnectHandler.Remove(this, &ServerStep::OnDisconnect);
    ((*login).*answers).Remove(this, &ServerStep::OnAnswer);
}

Routine ServerStep::WaitForAnswer() {
    const std::uint64_t end = NetUtil::GetTickCount() + m_Timeout;
    while (m_State == VerifyState::NONE && !m_Disconnected && NetUtil::GetTickCount() <= end)
        co_await NextFrame();

    // The answer is looked at before the clock, so one that arrives in the last frame still counts
    // after the time is up.
    if (m_State == VerifyState::VERIFIED_SUCCESS)
        Finish(ErrorCode::ERROR_NONE, "成功");
    else if (m_State == VerifyState::VERIFIED_FAILED)
        Finish(ErrorCode::ERROR_VERIFY, "失败");
    else if (NetUtil::GetTickCount() > end)
        Finish(ErrorCode::ERROR_NETWORK, "超时");
    if (!m_Disconnected)
        co_return;
    // A server may close the link right after its answer. That only matters if it has let the player into the game.
    const bool isLetIn = m_State == VerifyState::VERIFIED_SUCCESS && m_Answers == &LoginManager::GameVerifiedHandler;
    // A refusal stays ERROR_VERIFY and a login server's consent stays ERROR_NONE, while a game
    // server's consent turns into ERROR_NETWORK.
    Finish(m_State == VerifyState::NONE || isLetIn ? ErrorCode::ERROR_NETWORK : errorcode, "断开");
}

void ServerStep::Finish(ErrorCode result, std::string_view outcome) {
    errorcode = result;
    Log::Info(Format("{0}{1}", m_Question, outcome));
}

void ServerStep::ResetResult() {
    errorcode = ErrorCode::ERROR_NONE;
    m_Disconnected = false;
    m_State = VerifyState::NONE;
}
