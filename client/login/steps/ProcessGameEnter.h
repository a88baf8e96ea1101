#pragma once

#include "engine/frame/Routine.h"

#include <cstdint>
#include <memory>
#include <string>

class SceneObject;

// Leads from the game server's acceptance to the list of the player's roles: waits until the server is ready for the player, and shows
// the queue meanwhile if there is one. The server's messages, which call Queue and Ready, may arrive before Start.
class ProcessGameEnter : public std::enable_shared_from_this<ProcessGameEnter> {
public:
    Routine Start();

    void Wait();               // makes Start wait until one of the functions below is called
    void Queue(int queueNum);  // with the number of players who are before this one
    void Ready();
    void Close();              // gives up: later calls of the other functions have no effect

private:
    enum class EnterState { NONE, WAIT, QUEUE, READY, CANCEL };
    static constexpr std::uint64_t QUEUE_REQ_INTERVAL_MS = 2000;
    static constexpr std::uint64_t QUEUE_TEXT_INTERVAL_MS = 1000;

    Routine WaitRoutine();
    Routine QueueRoutine();
    std::string QueueText() const;
    static void SendQueueInfoReq();
    void OnQueueCancel(SceneObject* button);

    EnterState m_State = EnterState::NONE;
    int m_QueueNum = 0;
};
