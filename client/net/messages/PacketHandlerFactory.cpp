#include "client/net/messages/PacketHandlerFactory.h"

#include "client/net/messages/PacketHandler.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

void PacketHandlerFactory::Process(std::uint16_t id, std::string_view body) {
    if (const auto handler = Handlers().find(id); handler != Handlers().end())
        handler->second->OnMessage(body);
    else
        Log::Info(Format("[消息处理]消息未处理，消息ID = {0}", id));
}

void PacketHandlerFactory::Register(PacketHandler& handler) { Handlers()[handler.id()] = &handler; }

void PacketHandlerFactory::Forget(const PacketHandler& handler) {
    if (const auto known = Handlers().find(handler.id()); known != Handlers().end() && known->second == &handler)
        Handlers().erase(known);
}

// Never destroyed: handlers may be statics.
std::unordered_map<std::uint16_t, PacketHandler*>& PacketHandlerFactory::Handlers() {
    static auto* const handlers = new std::unordered_map<std::uint16_t, PacketHandler*>;
    return *handlers;
}
