#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>

class PacketHandler;

// Who gets which message. Main thread.
class PacketHandlerFactory {
public:
    // Gives a message to its handler; one that nobody handles is logged and dropped. An error of the handler comes out.
    static void Process(std::uint16_t id, std::string_view body);

private:
    friend PacketHandler;
    static void Register(PacketHandler& handler);
    static void Forget(const PacketHandler& handler);

    static std::unordered_map<std::uint16_t, PacketHandler*>& Handlers();
};
