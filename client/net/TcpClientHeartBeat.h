#pragma once

#include "engine/frame/Routine.h"

#include <cstdint>
#include <memory>

// Sends a ping when nothing has been sent, or nothing received, for ten seconds. Disconnects when nothing is received within five
// seconds after the ping has gone out.
class TcpClientHeartBeat : public std::enable_shared_from_this<TcpClientHeartBeat> {
public:
    Routine Start();
    void Close() { _closed = true; }  // the routine of Start ends when it is resumed next

    void OnSendPacket();
    void OnRecvPacket();

private:
    static constexpr std::uint64_t PING_INTERVAL = 10000;  // milliseconds, as all times here
    static constexpr std::uint64_t PING_TIMEOUT = 5000;

    enum class HeartBeatState { NONE, PING_WAIT, PING_REPLY_WAIT };

    void Ping();
    static void SendPing();
    void OnNetDisconnect() { _closed = true; }

    std::uint64_t _lastSendTime = 0;
    std::uint64_t _lastRecvTime = 0;
    std::uint64_t _pingTime = 0;
    bool _closed = false;
    HeartBeatState _state = HeartBeatState::NONE;
};
