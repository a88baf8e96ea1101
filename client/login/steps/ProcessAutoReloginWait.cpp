/*
 * Waits frame by frame until the link drops or Close is called, and reports only a drop to
 * LoginManager.
 */
#include "client/login/steps/ProcessAutoReloginWait.h"

#include "client/login/LoginManager.h"
#include "client/net/Net.h"
#include "engine/log/Log.h"

Routine ProcessAutoReloginWait::Start() {
    m_Closed = false;
    m_Disconnected = !Net::Instance().Connected();  // a loss is announced only once, and may have been already
    Log::Info("等待自动重登开始");
    Net::Instance().OnDisconnectHandler.Add(this, &ProcessAutoReloginWait::OnDisconnect);
    while (!m_Disconnected && !m_Closed)
        co_await NextFrame();
    Net::Instance().OnDisconnectHandler.Remove(this, &ProcessAutoReloginWait::OnDisconnect);
    Log::Info("等待自动重登结束");
    // Close wins even when both flags are set, so a deliberate end is not reported as a loss.
    if (!m_Closed)
        LoginManager::Instance()->OnLinkLost();
}
