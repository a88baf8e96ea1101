/*
 * Follows the server's messages about entry as a small state machine. Wait, Queue, Ready and Close
 * only change the state, and the routines poll it once per frame and leave their loop when it
 * changes. Start goes through waiting, queueing and the request for the role list, and skips a
 * stage whose state isn't set.
 */
#include "client/login/steps/ProcessGameEnter.h"

#include "client/assets/texts/LanguageService.h"
#include "client/assets/texts/TextIds.h"
#include "client/login/LoginManager.h"
#include "client/login/screens/LoginQueueMgr.h"
#include "client/net/Net.h"
#include "client/net/NetUtil.h"
#include "client/net/messages/Packet.pb.h"
#include "client/role/RoleController.h"
#include "client/ui/boxes/UI_Waiting_Panel_Manager.h"
#include "engine/log/Log.h"

void ProcessGameEnter::Wait() {
    // A Queue or Ready that came before this call must survive, or Start would wait for a message
    // that has already arrived.
    if (m_State == EnterState::NONE)
        m_State = EnterState::WAIT;
}

void ProcessGameEnter::Queue(int queueNum) {
    // Stored in every state, so a repeated call during the queue changes the number that the next
    // text update shows.
    m_QueueNum = queueNum;
    if (m_State == EnterState::NONE || m_State == EnterState::WAIT)
        m_State = EnterState::QUEUE;
}

void ProcessGameEnter::Ready() {
    if (m_State != EnterState::CANCEL)
        m_State = EnterState::READY;
}

void ProcessGameEnter::Close() { m_State = EnterState::CANCEL; }

Routine ProcessGameEnter::Start() {
    // Separate checks, not else branches: WaitRoutine may end in QUEUE, and QueueRoutine in READY,
    // which the next check then picks up.
    if (m_State == EnterState::WAIT)
        co_await WaitRoutine();
    if (m_State == EnterState::QUEUE)
        co_await QueueRoutine();
    if (m_State == EnterState::READY)
        RoleController::Instance().ListRole();
}

Routine ProcessGameEnter::WaitRoutine() {
    Log::Info("游戏等待开始");
    // Kept in a variable: the overlay is closed on the way back to the launcher, and GetInstance would make another one only to hide it.
    const auto overlay = UI_Waiting_Panel_Manager::GetInstance();
    overlay->ShowUI(FloatType::NETCONNECTING);
    while (m_State == EnterState::WAIT)
        co_await NextFrame();
    overlay->HideUI(FloatType::NETCONNECTING);
    Log::Info("游戏等待结束");
}

Routine ProcessGameEnter::QueueRoutine() {
    Log::Info("游戏排队开始");
    LoginQueueMgr& panel = LoginQueueMgr::Instance();
    panel.ShowLoginQueueUI(QueueText(), {this, &ProcessGameEnter::OnQueueCancel});
    std::uint64_t lastReqTick = NetUtil::GetTickCount(), lastTextTick = lastReqTick;
    for (; m_State == EnterState::QUEUE; co_await NextFrame()) {
        const std::uint64_t now = NetUtil::GetTickCount();
        // The comparison is strict: after an update at tick 5000, the next comes in the first
        // frame at 6001 or later.
        if (now > lastTextTick + QUEUE_TEXT_INTERVAL_MS) {
            panel.UpdateContent(QueueText());
            lastTextTick = now;
        }
        if (now > lastReqTick + QUEUE_REQ_INTERVAL_MS) {
            SendQueueInfoReq();
            lastReqTick = now;
        }
    }
    panel.CloseNoticeUI();
    Log::Info("游戏排队结束");
}

std::string ProcessGameEnter::QueueText() const {
    return LanguageService::Instance()->GetFromFileWithParam(TextType::HINT, HintId::QueuePlace, m_QueueNum);
}

void ProcessGameEnter::SendQueueInfoReq() { Net::Instance().Send(Packet::QUEUEINFO_REQ, Packet::QueueInfoReq(), true); }

void ProcessGameEnter::OnQueueCancel(SceneObject*) {
    // CANCEL ends the loop in QueueRoutine, and keeps Start from asking for the roles.
    Close();
    LoginManager::Instance()->UnLogin();
}
