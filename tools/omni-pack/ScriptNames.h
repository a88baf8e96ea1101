#pragma once

#include <string>
#include <string_view>
#include <vector>

struct lua_State;

// The global variables of the game's scripts. Who reads one that nobody sets has misspelt it.
class ScriptNames {
public:
    ScriptNames();  // knows what the script language itself has
    ~ScriptNames();
    ScriptNames(const ScriptNames&) = delete;

    void Know(const std::string& name);
    void Read(const std::string& path, std::string_view script);

    // "lua/Shop.lua:5: there is no variable Audoi; did you mean Audio?", where each stands first.
    std::vector<std::string> Unknown() const;

private:
    lua_State* m_Lua;
};
