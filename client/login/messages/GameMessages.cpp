/*
 * Copies what the server sends about the player and the guild into Player::Self() and
 * Guild::Self(). Each handler is a static object that ties a function to one packet id, so nothing
 * here is called by name. Base information overwrites plain fields, while values and variables go
 * to stores of their own, which take them in through OnValuesSync and OnSync.
 */
#include "client/net/messages/MessageHandler.h"
#include "client/role/Guild.h"
#include "client/role/Player.h"
#include "client/sdk/SDKManager.h"
#include "engine/base/Format.h"
#include "engine/log/Log.h"

static const MessageHandler PacketHandlerScriptCallNtf(Packet::SCRIPTCALL_NTF, [](const Packet::ScriptCallNtf& call) {
    Player::Self().OnRemoteScriptCall(call.buff());
});

// --- The player ---

static const MessageHandler PacketHandlerPlayerBaseInfoSync(Packet::PLAYER_BASEINFO_SYNC, [](const Packet::PlayerBaseInfoSync& info) {
    Player& player = Player::Self();
    player.Id = info.id();
    player.Role = info.role();
    player.NickName = info.nickname();
    player.AutoGraph = info.autograph();
    Log::Info(Format("【玩家】基础信息同步，角色ID = {0}，职业 = {1}, 昵称 = {2}，创建时间 = {3}", player.Id, player.Role, player.NickName,
                     info.createtime()));
    // The creation time is handed on from the message, because this handler stores it in no field
    // of the player.
    SDKManager::Instance().OnPlyerLogin(info.createtime());
});

static const MessageHandler PacketHandlerPlayerValuesSync(Packet::PLAYER_VALUES_SYNC, [](const Packet::PlayerValuesSync& batch) {
    Player::Self().GetValues().OnValuesSync(batch);
});

static const MessageHandler PacketHandlerPlayerVarsSync(Packet::PLAYER_VARS_SYNC, [](const Packet::PlayerVarsSync& batch) {
    // Goes through the batch in its order: if a key occurs twice, its later value is passed on
    // last.
    for (const Packet::PlayerVarsSync::Var& var : batch.vars())
        Player::Self().GetVars().OnSync(var.key(), var.value());
});

// --- The guild ---

static const MessageHandler PacketHandlerGuildBaseInfoSync(Packet::GUILD_BASEINFO_SYNC, [](const Packet::GuildBaseInfoSync& info) {
    Guild& guild = Guild::Self();
    guild.id = info.id();
    guild.name = info.name();
    guild.declaration = info.declaration();
    guild.joinlimit = info.joinlimit();
    guild.needapprove = info.needapprove();
    // The message's handler doesn't set the level, so the log shows the one that the guild already
    // had.
    Log::Info(Format("【公会】基础信息同步，公会ID = {0}，等级 = {1}, 昵称 = {2}", guild.id, guild.level, guild.name));
});

static const MessageHandler PacketHandlerGuildValuesSync(Packet::GUILD_VALUES_SYNC, [](const Packet::GuildValuesSync& batch) {
    Guild::Self().GetValues().OnValuesSync(batch);
});

static const MessageHandler PacketHandlerGuildVarsSync(Packet::GUILD_VARS_SYNC, [](const Packet::GuildVarsSync& batch) {
    for (const Packet::GuildVarsSync::Var& var : batch.vars())
        Guild::Self().GetVars().OnSync(var.key(), var.value());
});
