#pragma once

#include "client/net/PacketHead.h"

#include <memory>
#include <string>
#include <string_view>

// One message as it is sent: its head and its body. A message that is sent again gets a new number in its head first. Copies share the
// head.
class PacketData {
public:
    PacketData(std::shared_ptr<PacketHead> head, std::string body) : _head(std::move(head)), _body(std::move(body)) {}
    explicit PacketData(std::string_view data);  // from received bytes; throws a RangeError when there are too few

    std::string ToArray() const { return _head->ToArray() + _body; }
    int Length() const { return PacketHead::Length + static_cast<int>(_body.size()); }

    std::shared_ptr<PacketHead> _head;
    std::string _body;
};
