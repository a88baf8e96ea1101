#include "client/net/messages/PacketHandler.h"

#include "client/net/messages/PacketHandlerFactory.h"

PacketHandler::PacketHandler(std::uint16_t id) : _msgId(id) { PacketHandlerFactory::Register(*this); }
PacketHandler::~PacketHandler() { PacketHandlerFactory::Forget(*this); }
