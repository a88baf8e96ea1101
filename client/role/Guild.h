#pragma once

#include "client/role/SyncedValues.h"
#include "client/role/SyncedVars.h"

#include <cstdint>
#include <memory>
#include <string>

class LuaGuild;
template <class T> class Class;

// The player's guild, as the game server says it. The same object for every guild and login; it is only emptied when the
// player leaves a guild.
class Guild : public std::enable_shared_from_this<Guild> {
public:
    static Guild& Self();

    std::uint64_t id = 0;
    std::string name;
    std::int32_t level = 0;  // the server doesn't send it
    std::string declaration;
    std::int32_t joinlimit = 0;  // the level that a role needs
    std::int32_t needapprove = 0;
    std::int32_t flag = 0;

    const std::shared_ptr<LuaGuild>& GetLua() const { return _lua_guild; }
    // The scripts hear of each change by Guild.OnValueChange(guild, key, change, source).
    SyncedValues& GetValues() { return _guild_values; }
    SyncedVars& GetVars() { return _guild_vars; }

    void Init();  // empties both stores
    void Release();  // tells the scripts: Guild.OnRelease(guild)

private:
    static const Class<Guild> s_Class;

    Guild();

    std::shared_ptr<LuaGuild> _lua_guild;
    SyncedValues _guild_values;
    SyncedVars _guild_vars;
};
