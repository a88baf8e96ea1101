/*
 * Keeps the one guild object and forwards its value changes and its release to the scripts' table
 * Guild, with the LuaGuild as the first argument.
 */
#include "client/role/Guild.h"

#include "client/role/LuaGuild.h"
#include "client/scripting/Util.h"
#include "engine/object/Class.h"

Guild& Guild::Self() {
    static const std::shared_ptr<Guild> self(new Guild);
    return *self;
}

// LuaGuild only stores the reference, so it can be made while the guild is still being built.
Guild::Guild()
    : _lua_guild(std::make_shared<LuaGuild>(*this)), _guild_values([this](std::uint32_t key, std::int64_t change, std::int32_t source) {
          Util::CallMethod("Guild", "OnValueChange", _lua_guild, key, change, source);
      }) {}

void Guild::Init() {
    _guild_values.Init();
    _guild_vars.Init();
}

void Guild::Release() { Util::CallMethod("Guild", "OnRelease", _lua_guild); }

// Not "Guild": that is the scripts' own table.
const Class<Guild> Guild::s_Class("VantorFramework.Guild", [](Builder<Guild>& c) { c.Property("Self", [] { return &Self(); }); });
