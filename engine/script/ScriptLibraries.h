#pragma once

struct lua_State;

// The script language's own libraries, as far as a game needs them. Scripts come out of packs that are downloaded, so they
// get no files, processes, native libraries or foreign functions, no compiled chunks, and nothing that reaches into native
// code behind the bridge's back.
void OpenScriptLibraries(lua_State* state);

// Where the state's registry has a table with what the bridge itself uses of the rest: ffi, attach, setupvalue, upvaluejoin,
// and util, which looks into functions.
inline constexpr char BridgeTools[] = "BridgeTools";
