#pragma once

struct lua_State;

// The script library orders the keys of tables anew in every run. Runs that have to be the same can't have that.
namespace TableOrder {

// Begins the program anew where its addresses differ from run to run: the script library orders by them what tables have for objects
// and functions. To be called before anything else: the new process can't read again what came from a pipe.
void KeepAddresses();

// From now on, `pairs` goes through the same keys, texts or numbers, in the same order in every run.
void KeepTheSame();

// A new state of the scripts; none when there is no memory for it.
lua_State* MakeState();

}  // namespace TableOrder
