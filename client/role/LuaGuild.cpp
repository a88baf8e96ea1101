#include "client/role/LuaGuild.h"

#include "engine/object/Class.h"

const Class<LuaGuild> LuaGuild::s_Class("LuaGuild", [](Builder<LuaGuild>& c) {
    c.New<Guild&>();
    c.Property("Id", &LuaGuild::Id);
    c.Property("Name", &LuaGuild::Name);
    c.Property("GetDeclaration", &LuaGuild::GetDeclaration);  // a text, not a function
    c.Function("SetName", &LuaGuild::SetName);
    c.Function("SetDeclaration", &LuaGuild::SetDeclaration);
    c.Function("SetJoinLvlLimit", &LuaGuild::SetJoinLvlLimit);  // sets the level that a role needs to join
    c.Function("GetJionLvlLimit", &LuaGuild::GetJionLvlLimit);
    // Returns the variable that the game server has sent for the key type * 2^32 + id; 0 if there is none.
    c.Function("GetVar", &LuaGuild::GetVar);
    // Returns the number that the game server has sent for this key, such as how many members there are; 0 if there is none.
    c.Function("GetValue", &LuaGuild::GetValue);
});
