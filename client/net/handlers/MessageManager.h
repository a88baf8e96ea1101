#pragma once

#include "client/framework/GameModule.h"

#include <memory>
#include <vector>

class PacketHandler;

// From its start on, every message of the servers gets to its handler.
class MessageManager final : public GameModule, public std::enable_shared_from_this<MessageManager> {
public:
    static MessageManager& Instance();

    ~MessageManager() override;
    void OnStart() override;

private:
    MessageManager();

    std::vector<std::unique_ptr<PacketHandler>> m_Handlers;
};
