#include "client/net/messages/MessageManager.h"

#include "client/net/messages/PacketHandler.h"

#include <stdexcept>
#include <string>
#include <utility>

namespace {

class Acting final : public PacketHandler {
public:
    Acting(std::uint16_t id, const MessageManager::Action& act) : PacketHandler(id), m_Act(act) {}
    void OnMessage(std::string_view body) override { m_Act(body); }

private:
    const MessageManager::Action& m_Act;
};

}  // namespace

MessageManager::MessageManager() = default;
MessageManager::~MessageManager() = default;

MessageManager& MessageManager::Instance() {
    static const std::shared_ptr<MessageManager> _instance(new MessageManager);
    return *_instance;
}

void MessageManager::Add(std::uint16_t id, Action act) {
    if (!Actions().emplace(id, std::move(act)).second)
        throw std::logic_error("Message " + std::to_string(id) + " has two handlers.");
}

// Never destroyed: m_Handlers refers to these actions until the end of the process.
std::map<std::uint16_t, MessageManager::Action>& MessageManager::Actions() {
    static auto* const actions = new std::map<std::uint16_t, Action>;
    return *actions;
}

void MessageManager::OnStart() {
    m_Handlers.clear();
    for (const auto& [id, act] : Actions())
        m_Handlers.push_back(std::make_unique<Acting>(id, act));
}
