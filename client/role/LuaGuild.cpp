#include "client/role/LuaGuild.h"

#include "engine/object/Class.h"

const Class<LuaGuild> LuaGuild::s_Class("LuaGuild", [](Builder<LuaGuild>& c) {
    c.New<Guild&>();
    c.Property("Id", &LuaGuild::Id);
    c.Property("Name", &LuaGuild::Name);
    c.Property("GetDeclaration", &LuaGuild::GetDeclaration);  // a text, not a function
    c.Function("SetName", &LuaGuild::SetName);
    c.Function("SetDeclaration", &LuaGuild::SetDeclaration);
    c.Function("SetJoinLvlLimit", &LuaGuild::SetJoinLvlLimit);
    c.Function("GetJionLvlLimit", &LuaGuild::GetJionLvlLimit);
    c.Function("GetVar", &LuaGuild::GetVar);  // by the two halves of its key; 0 when there is none
    c.Function("GetValue", &LuaGuild::GetValue);  // by its key; 0 when there is none
});
