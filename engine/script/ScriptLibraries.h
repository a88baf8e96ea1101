#pragma once

#include <cstddef>

struct lua_State;

// Opens Lua's own libraries, as far as a game needs them. Scripts come from downloaded packs, so a hostile one must not
// get out of the game. Through these libraries, it can't reach files, processes, native libraries or the FFI, nor load
// bytecode, nor change what native code relies on, as it could with debug.setupvalue. The exceptions are
// `dofile`, `loadfile` and the loaders of `require`: ScriptState replaces these.
void OpenScriptLibraries(lua_State* state);

// Protects the metatable on top of the stack, which belongs to values of native code. With it, a script could replace
// functions that native code relies on, or free a value that is in use by calling __gc. From now on, getmetatable
// returns a copy that only has the functions, without __gc, and setmetatable fails.
void LockMetatable(lua_State* state);

// The largest block of memory that Lua gets, and so the limit for strings. Native modules count bytes in an int, some with
// six for each letter: a longer string from a script would overflow that, and the module would write past its buffer.
inline constexpr std::size_t LongestBlock = std::size_t{1} << 27;

// Closes a state that has these libraries. lua_close alone would leak its memory.
void CloseScripts(lua_State* state);

// The registry's key for a table that scripts can't reach. It has the FFI library; jit.util, which looks into the bytecode
// of functions; and the original floor, loadstring and rawget: scripts may have replaced the global ones.
inline constexpr char BridgeTools[] = "BridgeTools";
