#pragma once

#include "client/net/PacketData.h"
#include "client/net/messages/ProtoUtil.h"
#include "engine/object/Behaviour.h"
#include "engine/script/Event.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <vector>

class TcpClient;
class TcpClientHeartBeat;

// The connection to the login or game server, one at a time. Scripts send messages by CallServerScript of LuaPlayer.
//
// Messages are numbered both ways. Messages that are sent with isKept survive a lost connection: if the server hasn't
// confirmed them, they are sent again on the next connection.
//
// After a loss, the LoginManager makes these calls: ResetSeqAndWaitRestore, Connect, Send of the login's own message with the number 1,
// RetransCmd, StartHeartBeat.
class Net final : public Behaviour {
public:
    static Net& Instance();  // made by the first call

    // Sends one of the messages in client/net/messages. A message that can't be encoded, or is too long, is logged and dropped.
    template <class T> void Send(std::uint16_t id, const T& message, bool isKept) {
        if (std::optional<std::string> body = ProtoUtil::Serialize(message))
            SendBody(id, std::move(*body), isKept);
    }
    void RetransCmd();  // sends all kept messages, with new numbers

    // Once one of these routines has ended, Connected says whether it has worked. But without a valid address among the urls, an
    // earlier connection stays, and Connected is still true.
    Routine Open(std::vector<std::string> urls);  // "host:port" each, in random order until one accepts
    Routine Open(std::string host, int port);
    Routine Connect();                            // once more to the same server
    bool Connected() const { return m_Connected; }

    void Close();       // ends the connection, and forgets the numbers and the kept messages; doesn't call OnDisconnectHandler
    void Disconnect();  // ends the connection as if the network had failed: the numbers and the kept messages stay
    bool IsDelivering() const;  // whether sent bytes have arrived since the last call, and more are on their way
    Event<> OnDisconnectHandler;

    void StartHeartBeat();
    void CloseHeartBeat();

    void SetUseReverifyingSeq(bool use) { _useReverifyingSeq = use; }  // with true, messages have the number 1, and aren't counted
    // Call before Connect, after a loss. The server's first message on the new connection then says with which number to go on. Until
    // RetransCmd, kept messages wait.
    void ResetSeqAndWaitRestore();
    // How often RetransCmd has sent kept messages since the server last confirmed anything new.
    int RestoredInVain() const { return m_RestoredInVain; }

    void OnFrame() override;
    void OnDestroyed() override { Close(); }

private:
    static const Class<Net> s_Class;

    void SendBody(std::uint16_t id, std::string body, bool isKept);
    bool WriteNumbered(const PacketData& packet, std::uint16_t seq);
    bool SendPacket(std::string_view bytes);
    void DispatchQueued();
    void DispatchReceived(const PacketData& packet);
    void CheckDisconnect();
    std::uint16_t NextSeq() const { return static_cast<std::uint16_t>(_sendSeq + 1); }

    std::shared_ptr<TcpClient> _tcpClient;
    std::shared_ptr<TcpClientHeartBeat> _heartBeat;
    bool _waitRestore = false;
    bool _useReverifyingSeq = false;
    std::uint16_t _sendSeq = 0;
    std::uint16_t _recvSeq = 0;
    std::deque<PacketData> _retransQueue;
    std::size_t m_Unnumbered = 0;     // how many messages at the end of _retransQueue have no number yet
    bool m_IsRestoring = false;       // from ResetSeqAndWaitRestore to RetransCmd
    std::uint16_t m_LastSent = 0;     // the last number that was sent while m_IsRestoring was false
    std::uint16_t m_SentBefore = 0;   // _sendSeq when RetransCmd was last called: its first message got the next number
    int m_RestoredInVain = 0;
    bool m_Connected = false;
};
