#pragma once

#include "client/net/messages/Packet.pb.h"
#include "client/net/messages/PacketHandler.h"
#include "client/net/messages/ProtoUtil.h"

// What the client does with each message of the servers. The handlers keep nothing: they tell those who do. MessageManager
// makes one of each.

// Gets its messages decoded. One that can't be is logged, and changes nothing.
template <Packet::ID Id, class M> class DecodingHandler : public PacketHandler {
public:
    void OnMessage(std::string_view body) final {
        if (const std::optional<M> message = ProtoUtil::Deserialize<M>(body))
            OnDecoded(*message);
    }

protected:
    DecodingHandler() : PacketHandler(Id) {}

private:
    virtual void OnDecoded(const M& message) = 0;
};

// --- Login (PacketHandlers_Login.cpp) ---

class PacketHandlerLoginRep final : public DecodingHandler<Packet::LOGIN_REP, Packet::LoginRep> {
    void OnDecoded(const Packet::LoginRep& reply) override;
};

class PacketHandlerLoginActivateRep final : public DecodingHandler<Packet::LOGIN_ACTIVATE_REP, Packet::LoginActivateRep> {
    void OnDecoded(const Packet::LoginActivateRep& reply) override;
};

class PacketHandlerTokenLoginRep final : public DecodingHandler<Packet::TOKEN_LOGIN_REP, Packet::TokenLoginRep> {
    void OnDecoded(const Packet::TokenLoginRep& reply) override;
};

// --- The session with the game server (PacketHandlers_Session.cpp) ---

// Its arrival is all that counts, as with every message: the heartbeat has seen it.
class PacketHandlerClientPingRep final : public PacketHandler {
public:
    PacketHandlerClientPingRep() : PacketHandler(Packet::CLIENT_PING) {}
    void OnMessage(std::string_view) override {}
};

class PacketHandlerServerTimeSync final : public DecodingHandler<Packet::SERVERTIME_SYNC, Packet::ServerTimeSync> {
    void OnDecoded(const Packet::ServerTimeSync& now) override;
};

class PacketHandlerQueueInfoSync final : public DecodingHandler<Packet::QUEUEINFO_SYNC, Packet::QueueInfoSync> {
    void OnDecoded(const Packet::QueueInfoSync& queue) override;
};

// Means what it means whatever is in it.
class PacketHandlerGameReadyNtf final : public PacketHandler {
public:
    PacketHandlerGameReadyNtf() : PacketHandler(Packet::GAMEREADY_NTF) {}
    void OnMessage(std::string_view body) override;
};

class PacketHandlerLogoutNtf final : public DecodingHandler<Packet::LOGOUT_NTF, Packet::LogoutNtf> {
    void OnDecoded(const Packet::LogoutNtf& notice) override;
};

// --- Roles (PacketHandlers_Role.cpp) ---

class PacketHandlerListRoleRep final : public DecodingHandler<Packet::LISTROLE_REP, Packet::ListRoleRep> {
    void OnDecoded(const Packet::ListRoleRep& reply) override;
};

class PacketHandlerCreateRoleRep final : public DecodingHandler<Packet::CREATEROLE_REP, Packet::CreateRoleRep> {
    void OnDecoded(const Packet::CreateRoleRep& reply) override;
};

class PacketHandlerRemoveRoleRep final : public DecodingHandler<Packet::REMOVEROLE_REP, Packet::RemoveRoleRep> {
    void OnDecoded(const Packet::RemoveRoleRep& reply) override;
};

class PacketHandlerEnterRoleRep final : public DecodingHandler<Packet::ENTERROLE_REP, Packet::EnterRoleRep> {
    void OnDecoded(const Packet::EnterRoleRep& reply) override;
};

// --- The running game (PacketHandlers_Game.cpp) ---

class PacketHandlerScriptCallNtf final : public DecodingHandler<Packet::SCRIPTCALL_NTF, Packet::ScriptCallNtf> {
    void OnDecoded(const Packet::ScriptCallNtf& call) override;
};

class PacketHandlerPlayerBaseInfoSync final : public DecodingHandler<Packet::PLAYER_BASEINFO_SYNC, Packet::PlayerBaseInfoSync> {
    void OnDecoded(const Packet::PlayerBaseInfoSync& info) override;
};

class PacketHandlerPlayerValuesSync final : public DecodingHandler<Packet::PLAYER_VALUES_SYNC, Packet::PlayerValuesSync> {
    void OnDecoded(const Packet::PlayerValuesSync& batch) override;
};

class PacketHandlerPlayerVarsSync final : public DecodingHandler<Packet::PLAYER_VARS_SYNC, Packet::PlayerVarsSync> {
    void OnDecoded(const Packet::PlayerVarsSync& batch) override;
};

class PacketHandlerGuildBaseInfoSync final : public DecodingHandler<Packet::GUILD_BASEINFO_SYNC, Packet::GuildBaseInfoSync> {
    void OnDecoded(const Packet::GuildBaseInfoSync& info) override;
};

class PacketHandlerGuildValuesSync final : public DecodingHandler<Packet::GUILD_VALUES_SYNC, Packet::GuildValuesSync> {
    void OnDecoded(const Packet::GuildValuesSync& batch) override;
};

class PacketHandlerGuildVarsSync final : public DecodingHandler<Packet::GUILD_VARS_SYNC, Packet::GuildVarsSync> {
    void OnDecoded(const Packet::GuildVarsSync& batch) override;
};
