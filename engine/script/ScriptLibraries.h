#pragma once

#include <cstddef>

struct lua_State;

// The script language's own libraries, as far as a game needs them. Scripts come out of packs that are downloaded, so they
// get no files, processes, native libraries or foreign functions, no compiled chunks, and nothing that reaches into native
// code behind the bridge's back.
void OpenScriptLibraries(lua_State* state);

// Native code trusts what stands in the metatables of its values. From now on, scripts see a copy of the one on top of the stack
// that has its functions alone, without what frees a value, and can't put another in its place.
void LockMetatable(lua_State* state);

// The largest piece of memory that the library gets. Native modules count bytes in an int, and some times six: a longer text would
// make them write past their buffers.
inline constexpr std::size_t LongestBlock = std::size_t{1} << 27;

// Instead of lua_close, which would leave the memory of a state with these libraries.
void CloseScripts(lua_State* state);

// Where the state's registry has a table with what the bridge itself uses: util, which looks into functions, and floor, loadstring
// and rawget as they are, whatever scripts put in their places.
inline constexpr char BridgeTools[] = "BridgeTools";
