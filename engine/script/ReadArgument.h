#pragma once

#include "engine/script/Convert.h"

#include <cstdint>
#include <string>

// Checks and converts the values that scripts pass to native code, and names them in error texts. Internal to this folder.
namespace Bind {

// Reads one argument. False when it doesn't fit.
bool Read(lua_State* state, int index, const ValueType& type, Argument& argument);
// Truncates a number to an integer of `size` bytes. False when neither a signed nor an unsigned one of that size can hold it.
bool ReadInteger(double number, int size, std::int64_t& value);
// How well the type of a script's value fits a parameter, for choosing among overloads. `Anything` fits, too, but an
// overload that takes exactly this type is preferred.
enum class Fit { No, Anything, Exactly };
Fit FitOf(lua_State* state, int index, const ValueType& type);
std::string KindOf(const ValueType& type);    // "whole number"
std::string Expected(const ValueType& type);  // "a whole number in range"
std::string Received(lua_State* state, int index);

}  // namespace Bind
