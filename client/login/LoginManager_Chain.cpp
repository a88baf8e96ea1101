#include "client/login/LoginManager.h"

#include "client/framework/Client.h"
#include "client/login/steps/ProcessAutoReloginWait.h"
#include "client/login/steps/ProcessDataRetrans.h"
#include "client/login/steps/ProcessGameEnter.h"
#include "client/login/steps/ProcessGameReverify.h"
#include "client/login/steps/ProcessGameVerify.h"
#include "client/login/steps/ProcessLoginActivate.h"
#include "client/login/steps/ProcessLoginVerify.h"
#include "client/net/Net.h"
#include "client/role/Player.h"
#include "client/sdk/SDKManager.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/platform/PlatformService.h"

#include <utility>

namespace {

using StepResult = ServerStep::ErrorCode;

void ShowWait() { UI_Waiting_Panel_Manager::GetInstance()->ShowUI(FloatType::NETCONNECTING); }
void HideWait() { UI_Waiting_Panel_Manager::GetInstance()->HideUI(FloatType::NETCONNECTING); }

}  // namespace

// --- From the account to the game server ---

void LoginManager::Login() {
    Player::Self().Init();
    StartChain(LoginRoutine(), {Account, Password, ToText(Client::Zone)});
}

Routine LoginManager::LoginRoutine() {
    Log::Info("登录开始");
    m_IsTokenInUse = false;
    CloseGameEntry();  // an earlier game server may have let the player in, which doesn't count for the next one
    const auto loginVerify = std::make_shared<ProcessLoginVerify>();
    co_await loginVerify->Start();
    if (loginVerify->errorcode != StepResult::ERROR_NONE) {
        OnLoginFailed(loginVerify->errorcode == StepResult::ERROR_VERIFY, "登录验证失败");
        co_return;
    }

    Net::Instance().Close();
    const auto gameVerify = std::make_shared<ProcessGameVerify>();
    co_await gameVerify->Start();
    if (gameVerify->errorcode != StepResult::ERROR_NONE) {
        OnLoginFailed(gameVerify->errorcode == StepResult::ERROR_VERIFY, "游戏验证失败");
        co_return;
    }

    Log::Info("登录结束");
    Net::Instance().StartHeartBeat();
    const int stops = m_Stops;
    StartRoutine(Tell(LoginSuccessHandler));
    if (stops != m_Stops)
        co_return;  // the scripts have logged out, or begun another login
    m_Chain = {};   // before the wait, which begins a relogin at once if the link is already lost
    StartAutoReloginWait();
    BeginGameEntry();
    HideWait();
}

void LoginManager::OnLoginFailed(bool isRefused, std::string_view what) {
    ForgetPlatformLogin();
    if (isRefused)
        ShowVerifyError(errorcode_verify);
    else
        ShowLoginNetworkError();
    Log::Info(what);
    Log::Info("登录结束");
    EndChain();
}

// A login server accepts a platform's credentials only once. Without them, "enter" on the login screen gets new ones.
void LoginManager::ForgetPlatformLogin() {
    if (PlatformService::HasAccounts())
        SDKManager::Instance().Initialize();
}

void LoginManager::Activate() { StartChain(ActivateRoutine(), {ActiveCode}); }

Routine LoginManager::ActivateRoutine() {
    Log::Info("登录激活开始");
    const auto activation = std::make_shared<ProcessLoginActivate>();
    co_await activation->Start();
    const bool isActivated = activation->errorcode == StepResult::ERROR_NONE;
    if (isActivated) {
        Net::Instance().Close();
    } else {
        if (activation->errorcode == StepResult::ERROR_ACTIVATE)
            ShowActivateError(errorcode_activate);
        else
            ShowLoginNetworkError();
        Log::Info("登录激活失败");
    }
    Log::Info("登录激活结束");
    if (isActivated)
        co_await LoginRoutine();
    else
        EndChain();
}

// --- The link is lost ---

// Only one wait may watch the connection: each would restore it, and send the kept messages again.
void LoginManager::StartAutoReloginWait() {
    CloseReloginWait();
    reloginWait = std::make_shared<ProcessAutoReloginWait>();
    StartRoutine(reloginWait->Start());
}

void LoginManager::Relogin() {
    if (m_Chain.HasEnded())  // a chain that is under way makes a new link anyway
        StartChain(ReloginRoutine());
}

// A server may drop the link each time that it gets the kept messages again. Then the player decides how often to try.
void LoginManager::OnLinkLost() {
    constexpr int MostInVain = 3;
    if (Net::Instance().RestoredInVain() < MostInVain)
        return Relogin();
    m_IsCutOff = true;
    ShowReloginNetworkError();
}

Routine LoginManager::ReloginRoutine() {
    Log::Info("重登开始");
    const auto reverify = std::make_shared<ProcessGameReverify>();
    co_await reverify->Start();
    bool isRestored = false;
    if (reverify->errorcode == StepResult::ERROR_NONE) {
        const auto retrans = std::make_shared<ProcessDataRetrans>();
        co_await retrans->Start();
        isRestored = retrans->Success;
        if (!isRestored)
            Log::Info("游戏重传失败");
    } else {
        m_IsCutOff = true;
        if (reverify->errorcode == StepResult::ERROR_VERIFY)
            ShowReloginRefused(errorcode_verify);
        else
            ShowReloginNetworkError();
        Log::Info("游戏重新验证失败");
    }
    EndChain();
    Log::Info("重登结束");
    if (isRestored) {
        Net::Instance().StartHeartBeat();
        StartAutoReloginWait();
    }
}

// --- The game server lets the player in ---

void LoginManager::BeginGameEntry() {
    ProcessGameEnter& entry = GameEnter();
    entry.Wait();
    StartRoutine(entry.Start());
}

void LoginManager::QueueToEnterGame(int queueNum) { GameEnter().Queue(queueNum); }

void LoginManager::ReadyToEnterGame() { GameEnter().Ready(); }

// Makes the entry if needed: what the server says of the queue may arrive before BeginGameEntry.
ProcessGameEnter& LoginManager::GameEnter() {
    if (!gameEnter)
        gameEnter = std::make_shared<ProcessGameEnter>();
    return *gameEnter;
}

// --- One chain at a time ---

// Two chains at a time would mix up their connections and answers, and send the kept messages twice.
void LoginManager::StartChain(const Routine& chain, Purpose purpose) {
    if (resetting)
        return;  // the player was quick to press a button of the login screen, which is about to close
    if (!m_Chain.HasEnded() && purpose == m_Purpose)
        return;  // the same request is already under way
    ShowWait();
    StopChain();
    m_IsCutOff = false;
    CloseReloginWait();  // the chain connects anew: the end of the old connection is no lost link
    m_Purpose = std::move(purpose);
    m_Chain = s_Instance->StartRoutine(chain);  // scripts may have made another manager, which the steps and handlers don't use
}

// For a chain that ends by itself. A successful login does the same in its own order.
void LoginManager::EndChain() {
    m_Chain = {};
    HideWait();
}

void LoginManager::StopChain() {
    ++m_Stops;
    if (m_Chain.HasEnded())
        return;
    StopRoutine(std::exchange(m_Chain, {}));
    HideWait();
}

void LoginManager::CloseReloginWait() {
    if (const auto wait = std::exchange(reloginWait, nullptr))
        wait->Close();
}

void LoginManager::CloseGameEntry() {
    if (const auto entry = std::exchange(gameEnter, nullptr))
        entry->Close();
}

void LoginManager::CloseSteps() {
    StopChain();
    CloseReloginWait();
    CloseGameEntry();
}
