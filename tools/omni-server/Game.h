#pragma once

#include "client/net/messages/Packet.pb.h"
#include "tools/omni-server/Accounts.h"
#include "tools/omni-server/Frames.h"

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class GameConnection;

// The state of the login server and the game server, which all their connections share.
struct World {
    struct Role {
        uint64_t Id = 0;
        std::string Name;
        int32_t Class = 0;
        uint64_t Created = 0;               // seconds since 1970
    };
    // The game server's session with a player, from login to logout. It survives a lost connection.
    struct Talk {
        GameConnection* Link = nullptr;     // the present connection; null: the link is lost
        uint16_t Heard = 0;                 // number of the player's latest message
        uint16_t Said = 0;                  // number of the server's latest message
        std::deque<Message> Unconfirmed;    // messages to the player that may not have arrived yet
        Time EntersAt{0};                   // when the player's turn in the login queue comes
        bool IsReady = false;               // the player was told that the turn has come
    };
    struct Account {
        uint64_t Id = 0;
        std::string Password;               // hashed by Passwords::Seal; empty for an account of the platform
        std::vector<Role> Roles;
        std::optional<Talk> Playing;
    };

    World(PlatformAccounts& platform, Rules& orders);

    // Sets the date at which the game's calendar begins, such as "2024-03-09T15:07:42". Otherwise it begins with the present date.
    void StartAt(const std::string& date);
    uint64_t SecondsSince1970(Time now) const;

    // From now on, accounts, roles and the latest Id are kept in this file. Several servers may share it.
    void KeepIn(const std::string& file);
    // Reads what other servers have changed in the file, then makes this change and writes it.
    void Change(const std::function<void()>& change);

    PlatformAccounts& Platform;
    Rules& Orders;                          // by "game/" and a message's name
    std::string Key;                        // encrypts the frames
    std::map<std::string, Account> Accounts;
    std::set<std::string> UsedCodes;        // that activated an account
    uint64_t LastId = 1000;                 // of accounts and roles

private:
    void ReadKept();
    void WriteKept();

    uint64_t m_Start;
    std::string m_File;                     // empty: all is forgotten when the server ends
    std::string m_Kept;                     // the file's content when last read or written; at first, that of a file without accounts
};

// A client of the login or the game server. Each message of a player counts once, in the order of their numbers. When a session is
// resumed after a lost link, the messages in Talk::Unconfirmed are sent again.
class GameConnection : public FrameConnection {
public:
    GameConnection(World& world, const Manner& manner) : FrameConnection(world.Key, manner), m_World(world) {}
    ~GameConnection() override;

private:
    void OnMessage(const Message& message) override;
    void OnEnded() override { m_HasGone = true; }
    void Obey(const Message& message, const Manner& order);
    void Refuse(const Message& message, const Manner& order);
    void Answer(const Message& message, const Manner& order);

    void LogIn(const Packet::LoginReq& request);
    std::optional<std::string> AccountOf(const Packet::LoginReq& request, Packet::LoginRep& reply);
    void Activate(const Packet::LoginActivateReq& request);

    void LetIn(const Message& message, const Packet::TokenLoginReq& request, const Manner& order);
    void AwaitTurn();
    void TellPlaceInQueue();
    void LogOut();
    void ListRoles();
    void Create(const Packet::CreateRoleReq& request);
    void Remove(const Packet::RemoveRoleReq& request);
    void Enter(const Packet::EnterRoleReq& request);
    void TellOfPlayer(const World::Role& role);
    void TellOfGuild();

    bool IsPlaying() const;
    World::Talk& Playing() { return *m_Account->Playing; }
    void Tell(uint16_t id, std::string body = {});
    void TellSurely(uint16_t id, std::string body = {});
    void TellSurely(uint16_t id, const google::protobuf::MessageLite& body) { TellSurely(id, body.SerializeAsString()); }
    void Forget(uint16_t confirmed);

    World& m_World;
    World::Account* m_Account = nullptr;   // null until the game server lets the player in, and after the logout
    uint16_t m_Heard = 0, m_Said = 0;      // as in Talk, for messages without a session
    bool m_HasGone = false;                // the client sends nothing more; it may be on another connection
};
