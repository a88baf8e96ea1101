#pragma once

#include "client/role/Player.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

class LuaGuild;

// The player, as scripts see them: LuaHelper.GetMe() returns this object. What scripts set isn't sent to the server.
class LuaPlayer {
public:
    explicit LuaPlayer(Player& player);

    std::uint64_t Id() const { return _player.Id; }
    std::uint32_t Role() const { return _player.Role; }
    const std::string& NickName() const { return _player.NickName; }
    std::uint64_t GuildId() const { return _player.GuildId; }
    const std::string& AutoGraph() const { return _player.AutoGraph; }

    void SetRole(std::uint32_t role) { _player.Role = role; }
    void SetNickName(const std::string& name) { _player.NickName = name; }
    void SetAutoGraph(const std::string& text) { _player.AutoGraph = text; }
    void SetGuildId(std::uint64_t id);  // 0 also empties the guild's values and vars

    std::int64_t GetValue(std::uint32_t key) const { return _player.GetValues().GetValue(key); }
    std::int64_t GetVar(std::uint32_t high, std::uint32_t low) const { return _player.GetVars().GetVar(high, low); }
    std::shared_ptr<LuaGuild> GetMyGuild() const;  // nothing while GuildId is 0

    // Sends the payload to the server's scripts. When a lost link is restored, a payload that the server hasn't confirmed is sent
    // again. Calls by the server's scripts arrive in Rpc.OnCallScript.
    void CallServerScript(std::string_view payload);

private:
    static const Class<LuaPlayer> s_Class;

    Player& _player;
    const std::shared_ptr<LuaGuild> _lua_guild;
};
