#include "client/net/handlers/PacketHandlers.h"
#include "client/role/Guild.h"
#include "client/role/Player.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

void PacketHandlerScriptCallNtf::OnDecoded(const Packet::ScriptCallNtf& call) {
    Player::Self().OnRemoteScriptCall(call.buff());
}

// --- The player ---

void PacketHandlerPlayerBaseInfoSync::OnDecoded(const Packet::PlayerBaseInfoSync& info) {
    Player& player = Player::Self();
    player.Id = info.id();
    player.Role = info.role();
    player.NickName = info.nickname();
    player.AutoGraph = info.autograph();
    Log::Info(Format("【玩家】基础信息同步，角色ID = {0}，职业 = {1}, 昵称 = {2}，创建时间 = {3}", player.Id, player.Role,
                     player.NickName, info.createtime()));
    SDKManager::Instance().OnPlyerLogin(info.createtime());
}

void PacketHandlerPlayerValuesSync::OnDecoded(const Packet::PlayerValuesSync& batch) {
    Player::Self().GetValues().OnValuesSync(batch);
}

void PacketHandlerPlayerVarsSync::OnDecoded(const Packet::PlayerVarsSync& batch) {
    for (const Packet::PlayerVarsSync::Var& var : batch.vars())
        Player::Self().GetVars().OnSync(var.key(), var.value());
}

// --- The guild ---

void PacketHandlerGuildBaseInfoSync::OnDecoded(const Packet::GuildBaseInfoSync& info) {
    Guild& guild = Guild::Self();
    guild.id = info.id();
    guild.name = info.name();
    guild.declaration = info.declaration();
    guild.joinlimit = info.joinlimit();
    guild.needapprove = info.needapprove();
    Log::Info(Format("【公会】基础信息同步，公会ID = {0}，等级 = {1}, 昵称 = {2}", guild.id, guild.level, guild.name));
}

void PacketHandlerGuildValuesSync::OnDecoded(const Packet::GuildValuesSync& batch) {
    Guild::Self().GetValues().OnValuesSync(batch);
}

void PacketHandlerGuildVarsSync::OnDecoded(const Packet::GuildVarsSync& batch) {
    for (const Packet::GuildVarsSync::Var& var : batch.vars())
        Guild::Self().GetVars().OnSync(var.key(), var.value());
}
