#pragma once

#include "client/role/SyncedValues.h"
#include "client/role/SyncedVars.h"

#include <cstdint>
#include <memory>
#include <string>

class LuaGuild;
template <class T> class Class;

// The player's guild, as the game server describes it. Scripts read it by LuaHelper.GetMyGuild(). The same object serves every guild and
// login. Its values and vars are only emptied when scripts call LuaPlayer.SetGuildId(0), and not by a new login.
class Guild : public std::enable_shared_from_this<Guild> {
public:
    static Guild& Self();

    std::uint64_t id = 0;
    std::string name;
    std::int32_t level = 0;  // the server doesn't send it
    std::string declaration;
    std::int32_t joinlimit = 0;  // the level that a role needs to join
    std::int32_t needapprove = 0;
    std::int32_t flag = 0;

    const std::shared_ptr<LuaGuild>& GetLua() const { return _lua_guild; }
    // Each change of a value calls the scripts' function Guild.OnValueChange(guild, key, change, source), unless the source is negative.
    SyncedValues& GetValues() { return _guild_values; }
    SyncedVars& GetVars() { return _guild_vars; }

    void Init();  // empties the values and vars
    void Release();  // tells the scripts: Guild.OnRelease(guild); nothing calls this function

private:
    static const Class<Guild> s_Class;

    Guild();

    std::shared_ptr<LuaGuild> _lua_guild;
    SyncedValues _guild_values;
    SyncedVars _guild_vars;
};
