#pragma once

#include "client/net/messages/MessageManager.h"
#include "client/net/messages/Packet.pb.h"
#include "client/net/messages/ProtoUtil.h"

#include <functional>
#include <optional>
#include <string_view>
#include <utility>

// Handles one of the servers' messages with a function. Define it as a static variable in the source file where that work is done: no
// other file needs to name it. It has no state of its own.
class MessageHandler {
public:
    // The function takes the message's bytes, as a std::string_view, or the decoded message: then it isn't called when decoding fails.
    template <class F> MessageHandler(Packet::ID id, F act) { Add(id, std::function(act)); }

private:
    static void Add(Packet::ID id, MessageManager::Action act) { MessageManager::Add(id, std::move(act)); }
    template <class M> static void Add(Packet::ID id, std::function<void(const M&)> act) {
        MessageManager::Add(id, [act](std::string_view body) {
            if (const std::optional<M> message = ProtoUtil::Deserialize<M>(body))
                act(*message);
        });
    }
};
