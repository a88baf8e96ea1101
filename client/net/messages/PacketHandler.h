#pragma once

#include <cstdint>
#include <string_view>

// Handles the servers' messages with one id. The constructor registers the handler, in place of an earlier one for this id, and the
// destructor removes it.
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
