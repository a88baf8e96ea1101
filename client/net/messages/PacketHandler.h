#pragma once

#include <cstdint>
#include <string_view>

// Acts on one kind of message that the servers send. Making one is all it takes: from then on it gets the messages with its
// number, in place of an earlier one. It gets none any more once it is gone.
class PacketHandler {
public:
    PacketHandler(const PacketHandler&) = delete;
    PacketHandler& operator=(const PacketHandler&) = delete;
    virtual ~PacketHandler();

    std::uint16_t id() const { return _msgId; }
    virtual void OnMessage(std::string_view body) = 0;

protected:
    explicit PacketHandler(std::uint16_t id);

private:
    const std::uint16_t _msgId;
};
