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

// The calls of scripts to native code. Internal to this folder.
namespace Bind {

// How error texts name the class.
const std::string& LabelOf(const ClassInfo& type);
// How scripts get the only object of a class, such as "Game.Instance"; empty when the class has no such member.
std::string OnlyObjectOf(const ClassInfo& type);

// The C functions behind all registered members; their upvalue is a FunctionSet. CallNative takes any arguments and
// chooses among the forms. CallDirect is for a set with only one form, ReadField and WriteField are for a variable that is
// a plain field. These three need all arguments, and take and return a vector as separate numbers.
int CallNative(lua_State* state);
int CallDirect(lua_State* state);
int ReadField(lua_State* state);
int WriteField(lua_State* state);

// Runs native code for a script and turns what it throws into a script error with the same text. For an UnnamedReference,
// the text also names the unset references of the object whose function was called.
int Guarded(lua_State* state, int (*function)(lua_State*));

}  // namespace Bind
