/*
 * Parses the head first: its RangeError on short data keeps substr from starting past the end.
 */
#include "client/net/PacketData.h"

PacketData::PacketData(std::string_view data) : _head(std::make_shared<PacketHead>()) {
    _head->ParseFromArray(data);
    _body = data.substr(PacketHead::Length);
}
