#include "client/net/handlers/MessageManager.h"

#include "client/net/handlers/PacketHandlers.h"

namespace {

template <class... Handlers> std::vector<std::unique_ptr<PacketHandler>> MakeEach() {
    std::vector<std::unique_ptr<PacketHandler>> handlers;
    (handlers.push_back(std::make_unique<Handlers>()), ...);
    return handlers;
}

}  // namespace

MessageManager::MessageManager() = default;
MessageManager::~MessageManager() = default;

MessageManager& MessageManager::Instance() {
    static const std::shared_ptr<MessageManager> _instance(new MessageManager);
    return *_instance;
}

// At a later start the new ones are there before the old ones go.
void MessageManager::OnStart() {
    m_Handlers = MakeEach<
        PacketHandlerLoginRep, PacketHandlerLoginActivateRep, PacketHandlerTokenLoginRep, PacketHandlerLogoutNtf,
        PacketHandlerServerTimeSync, PacketHandlerGameReadyNtf, PacketHandlerQueueInfoSync, PacketHandlerListRoleRep,
        PacketHandlerCreateRoleRep, PacketHandlerRemoveRoleRep, PacketHandlerEnterRoleRep, PacketHandlerScriptCallNtf,
        PacketHandlerClientPingRep, PacketHandlerPlayerBaseInfoSync, PacketHandlerPlayerValuesSync,
        PacketHandlerPlayerVarsSync, PacketHandlerGuildBaseInfoSync, PacketHandlerGuildValuesSync,
        PacketHandlerGuildVarsSync>();
}
