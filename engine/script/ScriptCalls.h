#pragma once

#include "engine/script/Bind.h"

#include <string>
#include <vector>

// All forms of one function of a class, or one way to a variable.
struct FunctionSet {
    const ClassInfo* Class = nullptr;
    std::string Name;
    std::vector<const Bind::Form*> Forms;
    const Bind::Form* Only = nullptr;        // the one form, when it takes exactly one number of arguments
    const ScriptMember* Variable = nullptr;  // a plain field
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

// What scripts call for all that is native; the upvalue is a FunctionSet. The first one takes whatever a script gives it.
// The others are for a set with one form, or for a plain field: all arguments are there, vectors as their numbers, and a
// vector is left as its numbers too.
int CallNative(lua_State* state);
int CallDirect(lua_State* state);
int ReadField(lua_State* state);
int WriteField(lua_State* state);

// Runs native code for a script and turns what it throws into a script error with the same text.
int Guarded(lua_State* state, int (*function)(lua_State*));

}  // namespace Bind
