#include "client/net/TcpClientHeartBeat.h"

#include "client/net/Net.h"
#include "client/net/NetUtil.h"
#include "client/net/messages/Packet.pb.h"
#include "engine/log/Log.h"

Routine TcpClientHeartBeat::Start() {
    Log::Info("心跳检测开始");
    _state = HeartBeatState::PING_WAIT;
    _lastSendTime = _lastRecvTime = NetUtil::GetTickCount();
    Net::Instance().OnDisconnectHandler.Add(this, &TcpClientHeartBeat::OnNetDisconnect);

    for (; !_closed; co_await NextFrame()) {
        // On a slow connection, the ping waits behind earlier messages: its timeout begins once these have arrived.
        if (_state == HeartBeatState::PING_REPLY_WAIT && Net::Instance().IsDelivering())
            _pingTime = NetUtil::GetTickCount();
        if (_state == HeartBeatState::PING_REPLY_WAIT && NetUtil::GetTickCount() > _pingTime + PING_TIMEOUT) {
            Net::Instance().Disconnect();
            break;
        }
        if (_state == HeartBeatState::PING_WAIT && NetUtil::GetTickCount() > _lastRecvTime + PING_INTERVAL)
            Ping();
        if (NetUtil::GetTickCount() > _lastSendTime + PING_INTERVAL)
            Ping();
    }
    Net::Instance().OnDisconnectHandler.Remove(this, &TcpClientHeartBeat::OnNetDisconnect);
    Log::Info("心跳检测结束");
}

void TcpClientHeartBeat::Ping() {
    SendPing();
    _state = HeartBeatState::PING_REPLY_WAIT;
    _pingTime = NetUtil::GetTickCount();
}

void TcpClientHeartBeat::SendPing() {
    static const Packet::ClientPing _pingMsg;
    Net::Instance().Send(Packet::CLIENT_PING, _pingMsg, false);
}

void TcpClientHeartBeat::OnSendPacket() { _lastSendTime = NetUtil::GetTickCount(); }

void TcpClientHeartBeat::OnRecvPacket() {
    _lastRecvTime = NetUtil::GetTickCount();
    _state = HeartBeatState::PING_WAIT;
}
