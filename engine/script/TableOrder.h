#pragma once

struct lua_State;

// The script library orders the keys of tables anew in every run. Runs that have to be the same can't have that.
namespace TableOrder {

// From now on, `pairs` goes through the same keys, texts or numbers, in the same order in every run.
void KeepTheSame();

// A new state of the scripts; none when there is no memory for it.
lua_State* MakeState();

}  // namespace TableOrder
