/*
 * Converts the head by shifts, low byte first, so the result doesn't depend on the device's byte
 * order: 0x0102 becomes 02 01. Both methods must list the words in the same order.
 */
#include "client/net/PacketHead.h"

#include "engine/base/Errors.h"

std::string PacketHead::ToArray() const {
    std::string bytes;
    for (const std::uint16_t word : {_id, _seq, _ack}) {
        bytes += static_cast<char>(word & 0xff);
        bytes += static_cast<char>(word >> 8);
    }
    return bytes;
}

void PacketHead::ParseFromArray(std::string_view data) {
    for (std::uint16_t* const word : {&_id, &_seq, &_ack}) {
        if (data.size() < 2)
            throw RangeError("A packet ends within its head.");
        *word = static_cast<std::uint16_t>(static_cast<unsigned char>(data[0]) | static_cast<unsigned char>(data[1]) << 8);
        data.remove_prefix(2);
    }
}
