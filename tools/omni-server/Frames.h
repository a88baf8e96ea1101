#pragma once

#include "engine/codec/RC4.h"
#include "tools/omni-server/Manner.h"
#include "tools/omni-server/Server.h"

#include <cstdint>
#include <string>

// One message between the game and its servers.
struct Message {
    uint16_t Id = 0;
    uint16_t Number = 0;      // counts the messages of its sender
    uint16_t Confirmed = 0;   // the Number of the latest message that the sender has received
    std::string Body;
};

// A client of the login or game server: encrypted frames with a Message each. What the messages mean is up to the classes derived
// from this one.
class FrameConnection : public Connection {
public:
    // The manner holds for the whole connection.
    FrameConnection(const std::string& key, const Manner& manner);

protected:
    virtual void OnMessage(const Message& message) = 0;
    void Say(const Message& message);

private:
    void OnInput() override;
    bool ReadFrame(Message& message);
    void Pass(std::string bytes);
    void SendNow(std::string bytes);
    void SendSlowly();
    void Carry(std::string& bytes);

    const Manner m_Manner;
    RC4 m_In, m_Out;
    std::string m_Plain;      // received and decrypted, but no whole frame yet
    std::string m_Slow;       // waits to be sent at the manner's rate
    uint64_t m_Carried = 0;   // bytes so far, both ways
    uint64_t m_Said = 0;      // bytes that the server has sent
};
