#pragma once

#include <string>
#include <string_view>
#include <vector>

struct lua_State;

// Finds misspelt global variables in the game's scripts: those that are read, but never set.
class ScriptNames {
public:
    ScriptNames();  // knows the variables of the script language itself
    ~ScriptNames();
    ScriptNames(const ScriptNames&) = delete;

    void Know(const std::string& name);
    void Read(const std::string& path, std::string_view script);

    // "lua/Shop.lua:5: there is no variable Audoi; did you mean Audio?", for the first place of each.
    std::vector<std::string> Unknown() const;

private:
    lua_State* m_Lua;
};
