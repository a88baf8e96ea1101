#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The header of every message: its id, its number, and the number of the last message that came from the other side. These are three
// 16-bit words, little-endian.
class PacketHead {
public:
    static constexpr int Length = 6;

    PacketHead() = default;
    PacketHead(std::uint16_t id, std::uint16_t seq, std::uint16_t ack) : _id(id), _seq(seq), _ack(ack) {}

    std::string ToArray() const;
    // Reads the header at the beginning of a packet. If the packet is too short, reads its complete words and throws a RangeError.
    void ParseFromArray(std::string_view data);

    std::uint16_t _id = 0;
    std::uint16_t _seq = 0;
    std::uint16_t _ack = 0;
};
