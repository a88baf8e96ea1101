#pragma once

#include "client/framework/GameModule.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

class PacketHandler;

// Passes the servers' messages to their MessageHandlers, from OnStart on.
class MessageManager final : public GameModule, public std::enable_shared_from_this<MessageManager> {
public:
    using Action = std::function<void(std::string_view body)>;

    static MessageManager& Instance();
    // Called by MessageHandler, before main() runs. Throws when a message has two handlers.
    static void Add(std::uint16_t id, Action act);

    ~MessageManager() override;
    void OnStart() override;

private:
    MessageManager();

    static std::map<std::uint16_t, Action>& Actions();

    std::vector<std::unique_ptr<PacketHandler>> m_Handlers;
};
