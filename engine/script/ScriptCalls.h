#pragma once

#include "engine/script/Bind.h"

#include <string>
#include <vector>

// All overloads (forms) of one function of a class; or the getter or the setter of one variable.
struct FunctionSet {
    const ClassInfo* Class = nullptr;
    std::string Name;
    std::vector<const Bind::Form*> Forms;
    const Bind::Form* Only = nullptr;        // the one form, if there is only one and it has no default values
    const ScriptMember* Variable = nullptr;  // the variable, if this is a getter or a setter
    bool OneErrorText = false;
    bool IsConstructor = false;
    bool OfObject = false;
};

// How scripts call native code, through the state. Internal to this folder.
namespace Bind {

// How error texts name the class.
const std::string& LabelOf(const ClassInfo& type);
// How scripts get the only object of a class, such as "Game.Instance"; empty where there may be several.
std::string OnlyObjectOf(const ClassInfo& type);

// The Lua functions behind all registered members; their upvalue is a FunctionSet. CallNative takes any arguments and
// chooses among the forms. The others are for a set with one form, or for a plain field, and get all arguments. They
// take a vector as separate numbers, and also return one so.
int CallNative(lua_State* state);
int CallDirect(lua_State* state);
int ReadField(lua_State* state);
int WriteField(lua_State* state);

// Runs native code for a script and turns what it throws into a script error with the same text.
int Guarded(lua_State* state, int (*function)(lua_State*));

}  // namespace Bind
