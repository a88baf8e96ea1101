#include "client/role/LuaPlayer.h"

#include "client/net/Net.h"
#include "client/net/messages/Packet.pb.h"
#include "client/role/Guild.h"
#include "client/role/LuaGuild.h"
#include "engine/base/Text.h"
#include "engine/object/Class.h"

LuaPlayer::LuaPlayer(Player& player) : _player(player), _lua_guild(Guild::Self().GetLua()) {}

void LuaPlayer::SetGuildId(std::uint64_t id) {
    _player.GuildId = id;
    if (id == 0)
        _lua_guild->Clear();
}

std::shared_ptr<LuaGuild> LuaPlayer::GetMyGuild() const { return GuildId() ? _lua_guild : nullptr; }

void LuaPlayer::CallServerScript(std::string_view payload) {
    Packet::ScriptCallNtf call;
    call.set_buff(std::string(payload));
    Net::Instance().Send(Packet::SCRIPTCALL_NTF, call, true);
}

const Class<LuaPlayer> LuaPlayer::s_Class("LuaPlayer", [](Builder<LuaPlayer>& c) {
    c.New<Player&>();
    c.Property("Id", &LuaPlayer::Id);
    c.Property(
        "IdText", [](const LuaPlayer& player) { return ToText(player.Id()); });  // the Id with all digits; a number can lose the last ones
    c.Property("Role", &LuaPlayer::Role);  // the number of the character's class
    c.Property("NickName", &LuaPlayer::NickName);
    c.Property("GuildId", &LuaPlayer::GuildId);  // what SetGuildId was given last, or 0: the server doesn't set it
    c.Property("AutoGraph", &LuaPlayer::AutoGraph);  // the signature line
    c.Function("SetRole", &LuaPlayer::SetRole);
    c.Function("SetNickName", &LuaPlayer::SetNickName);
    c.Function("SetGuildId", &LuaPlayer::SetGuildId);
    c.Function("SetAutoGraph", &LuaPlayer::SetAutoGraph);
    // Returns the variable that the game server has sent for the key high * 2^32 + low; 0 if there is none.
    c.Function("GetVar", &LuaPlayer::GetVar);
    // Returns the number that the game server has sent for this key, such as the player's money; 0 if there is none.
    c.Function("GetValue", &LuaPlayer::GetValue);
    c.Function("GetMyGuild", &LuaPlayer::GetMyGuild);
    c.Function("CallServerScript", &LuaPlayer::CallServerScript);
});
