#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>

class PacketHandler;

// Knows the handler of each message. Only for the main thread.
class PacketHandlerFactory {
public:
    // Passes a message to its handler, and throws what that throws. A message without a handler is logged and dropped.
    static void Process(std::uint16_t id, std::string_view body);

private:
    friend PacketHandler;
    static void Register(PacketHandler& handler);
    static void Forget(const PacketHandler& handler);

    static std::unordered_map<std::uint16_t, PacketHandler*>& Handlers();
};
