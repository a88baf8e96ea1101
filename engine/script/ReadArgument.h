#pragma once

#include "engine/script/Convert.h"

#include <cstdint>
#include <string>

// What scripts hand over to native code: whether it fits, and how error texts name it. Internal to this folder.
namespace Bind {

// Reads one argument. False when it doesn't fit.
bool Read(lua_State* state, int index, const ValueType& type, Argument& argument);
// Like Read, for an integer of `size` bytes.
bool ReadInteger(double number, int size, std::int64_t& value);
// For choosing among several functions: by the kind of value alone.
enum class Fit { No, Anything, Exactly };
Fit FitOf(lua_State* state, int index, const ValueType& type);
std::string KindOf(const ValueType& type);    // "whole number"
std::string Expected(const ValueType& type);  // "a whole number in range"
std::string Received(lua_State* state, int index);

}  // namespace Bind
