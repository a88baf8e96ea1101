#include "client/net/Net.h"

#include "client/config/ClientConfig.h"
#include "client/framework/Client.h"
#include "client/net/NetUtil.h"
#include "client/net/TcpClient.h"
#include "client/net/TcpClientConnector.h"
#include "client/net/TcpClientHeartBeat.h"
#include "client/net/messages/PacketHandlerFactory.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

namespace {

constexpr std::size_t KeyLength = 8;

// Whether the other side has received the message `seq`, when it confirms all messages up to `ack`. Numbers begin again at 0 after
// 65535, so only an `ack` from `seq` to `last`, the last number that was sent, counts.
bool IsAcknowledged(std::uint16_t seq, std::uint16_t ack, std::uint16_t last) {
    return static_cast<std::uint16_t>(ack - seq) <= static_cast<std::uint16_t>(last - seq);
}

}  // namespace

Net& Net::Instance() {
    static Ref<Net> instance;
    if (!instance)
        instance = SceneObject::FindComponent<Net>();
    if (!instance) {
        SceneObject* const object = SceneObject::Create("Net");
        instance = object->AddComponent<Net>();
        object->KeepAcrossLoads();
    }
    return *instance;
}

// --- Sending ---

void Net::SendBody(std::uint16_t id, std::string body, bool isKept) {
    PacketData packet(std::make_shared<PacketHead>(id, 0, 0), std::move(body));
    // RetransCmd will send the message: if it were sent now, too, the server would get it twice.
    if (isKept && m_IsRestoring) {
        _retransQueue.push_back(std::move(packet));
        ++m_Unnumbered;
        return;
    }
    const std::uint16_t seq = _useReverifyingSeq ? 1 : NextSeq();
    if (!WriteNumbered(packet, seq))
        return;
    if (!_useReverifyingSeq)
        _sendSeq = seq;
    if (!m_IsRestoring)
        m_LastSent = _sendSeq;
    if (isKept)
        _retransQueue.push_back(std::move(packet));
}

void Net::RetransCmd() {
    m_IsRestoring = false;
    m_Unnumbered = 0;
    m_SentBefore = _sendSeq;
    m_RestoredInVain += !_retransQueue.empty();
    for (PacketData& packet : std::exchange(_retransQueue, {})) {
        if (!WriteNumbered(packet, NextSeq()))
            continue;
        _sendSeq = NextSeq();
        _retransQueue.push_back(std::move(packet));
    }
    m_LastSent = _sendSeq;
}

// Returns false when the packet is too long to be sent.
bool Net::WriteNumbered(const PacketData& packet, std::uint16_t seq) {
    packet._head->_seq = seq;
    packet._head->_ack = _recvSeq;
    return SendPacket(packet.ToArray());
}

bool Net::SendPacket(std::string_view bytes) {
    if (_heartBeat)
        _heartBeat->OnSendPacket();
    return !_tcpClient || _tcpClient->Send(bytes);
}

// --- Receiving ---

void Net::OnFrame() {
    DispatchQueued();
    CheckDisconnect();
}

// Handles the packets that wait now. Those that arrive meanwhile are left for the next call: a server may send faster than packets are
// handled.
void Net::DispatchQueued() {
    for (std::size_t left = _tcpClient ? _tcpClient->PacketsWaiting() : 0; left && _tcpClient; --left) {  // a handler may call Close
        const std::optional<std::string> payload = _tcpClient->DequeuePacket();
        if (!payload)
            return;
        if (_heartBeat)
            _heartBeat->OnRecvPacket();
        DispatchReceived(PacketData(*payload));
    }
}

void Net::DispatchReceived(const PacketData& packet) {
    const PacketHead& head = *packet._head;
    _recvSeq = head._seq;
    // After the first message on a new connection, and until RetransCmd, kept messages still have the numbers of the lost connection:
    // `ack` says nothing about them.
    if (_waitRestore || !m_IsRestoring)
        while (_retransQueue.size() > m_Unnumbered && IsAcknowledged(_retransQueue.front()._head->_seq, head._ack, m_LastSent)) {
            _retransQueue.pop_front();
            m_RestoredInVain = 0;
        }
    if (!m_IsRestoring && m_LastSent != m_SentBefore && IsAcknowledged(m_SentBefore + 1, head._ack, m_LastSent))
        m_RestoredInVain = 0;
    // Packets that are left from the lost connection don't count: they are handled before the new one is connected.
    if (_waitRestore && _tcpClient->Connected()) {
        _waitRestore = false;
        _sendSeq = head._ack;
    }
    PacketHandlerFactory::Process(head._id, packet._body);
}

void Net::CheckDisconnect() {
    if (!m_Connected || !_tcpClient || _tcpClient->Connected())
        return;
    // More packets may have arrived since OnFrame handled the waiting ones. Handled later, the first of them could be taken for the
    // first packet of the next connection.
    DispatchQueued();
    if (std::exchange(m_Connected, false))
        OnDisconnectHandler();
}

// --- Connecting ---

Routine Net::Open(std::vector<std::string> urls) {
    for (const std::string& url : NetUtil::InRandomOrder(std::move(urls))) {
        Log::Info(Format("服务器[{0}]连接中...", url));
        const auto address = NetUtil::ParseAddress(url);
        if (!address)
            continue;
        co_await Open(address->first, address->second);
        if (m_Connected)
            co_return;
    }
}

Routine Net::Open(std::string host, int port) {
    Close();
    _tcpClient = std::make_shared<TcpClient>(host, port, true);
    co_await Connect();
}

Routine Net::Connect() {
    if (!_tcpClient)
        co_return;
    const std::string key = Client::Client_Config().TransportKey;
    if (key.size() != KeyLength) {
        Log::Error(Format("The servers can't be reached: ClientConfig has no TransportKey of {0} bytes.", KeyLength));
        m_Connected = false;
        co_return;
    }
    _tcpClient->SetKey(key);
    const std::weak_ptr<TcpClient> client = _tcpClient;
    const auto connector = std::make_shared<TcpClientConnector>(client);
    co_await connector->Connect();
    // If Net was closed meanwhile, the result isn't about the present client.
    if (!client.expired())
        m_Connected = connector->Connected();
}

void Net::Close() {
    if (!_tcpClient)
        return;
    _tcpClient = nullptr;
    CloseHeartBeat();
    _retransQueue.clear();
    m_Unnumbered = 0;
    m_IsRestoring = false;
    _sendSeq = _recvSeq = m_LastSent = m_SentBefore = 0;
    m_RestoredInVain = 0;
    m_Connected = false;
}

void Net::Disconnect() {
    if (_tcpClient)
        _tcpClient->Close();
}

bool Net::IsDelivering() const { return _tcpClient && _tcpClient->IsDelivering(); }

void Net::ResetSeqAndWaitRestore() { _waitRestore = m_IsRestoring = true; }

void Net::StartHeartBeat() {
    CloseHeartBeat();
    _heartBeat = std::make_shared<TcpClientHeartBeat>();
    StartRoutine(_heartBeat->Start());
}

void Net::CloseHeartBeat() {
    if (_heartBeat)
        _heartBeat->Close();
    _heartBeat = nullptr;
}

const Class<Net> Net::s_Class("Net", [](Builder<Net>& c) {
    c.Base<Behaviour>();
    c.FrameOrder(-90);  // after the game manager, before gestures and scripts
});
