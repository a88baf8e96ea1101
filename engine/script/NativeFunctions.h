#pragma once

#include <string>

struct FunctionSet;
struct lua_State;
struct ScriptCore;
struct ScriptMember;
namespace Bind {
struct Form;
}

// Makes the functions that scripts call for native ones. Each call leaves one on the stack, or false where there is none: that
// hides what a base class has.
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
    int m_InFront = 0;  // in the state's registry
};
