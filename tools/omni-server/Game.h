#pragma once

#include "tools/omni-server/Frames.h"

#include <cstdint>
#include <deque>
#include <map>
#include <string>

// What the game server knows, whoever is connected.
struct World {
    // How far the talk with a player has come. It survives a lost link.
    struct Player {
        const void* Link = nullptr;         // over which he plays now
        uint16_t Heard = 0;                 // number of his latest message
        uint16_t Said = 0;                  // and of ours
        std::deque<Packet> Unconfirmed;     // he may not have them yet
    };

    std::string Key;                        // for the frames
    std::map<std::string, Player> Players;  // by their login tokens
};

// A client of the game server. Each of his messages counts once, in the order of their numbers. What he hasn't confirmed
// when the link is lost, he gets again on the next one.
class GameConnection : public FrameConnection {
public:
    GameConnection(World& world, const Manner& manner) : FrameConnection(world.Key, manner), m_World(world) {}

private:
    void OnPacket(const Packet& packet) override;
    void LogIn(const Packet& packet);
    void Tell(uint16_t id, std::string body = {});
    void TellSurely(uint16_t id, std::string body);
    void Forget(uint16_t confirmed);

    World& m_World;
    World::Player* m_Player = nullptr;
};
