#pragma once

#include <string>

struct FunctionSet;
struct lua_State;
struct ScriptCore;
struct ScriptMember;
namespace Bind {
struct Form;
}

// Makes the Lua functions by which scripts call native ones. Each public function pushes one on the Lua stack; or
// `false` for a variable that can't be read or written, which hides the getter or setter of a base class.
class NativeFunctions {
public:
    NativeFunctions(lua_State* state, const ScriptCore& core);

    void PushFunction(FunctionSet& set);
    void PushReader(FunctionSet& set, const ScriptMember& variable);
    void PushWriter(FunctionSet& set, const ScriptMember& variable);

private:
    void PushFields();
    void PushAccess(FunctionSet& set, const Bind::Form& form);
    void PushAccess(int (*function)(lua_State*), FunctionSet& set, const std::string& kinds);
    void PushNative(int (*function)(lua_State*), FunctionSet& set);
    void PutInFront(const std::string& kinds);

    lua_State* const m_State;
    int m_InFront = 0;  // reference in the Lua registry to the function that makes wrappers: see PutInFront
};
