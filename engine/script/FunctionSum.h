#pragma once

struct lua_State;

// Functions of the scripts add up: `view.onDrag = view.onDrag + f` has both called, and `- f` takes one away again. A
// sum is a function, too: it calls its parts in their order, and returns the results of the last one.
namespace FunctionSum {

// The metamethods. Either side may also be an event, which stands for its listeners, or nil.
int Add(lua_State* state);
int Subtract(lua_State* state);

// Pushes the functions that a value consists of, and returns how many; -1 when it is neither a function nor an event nor nil.
int PushParts(lua_State* state, int index);
// Replaces this number of functions on top of the stack by one that calls them all. For 0, pushes nil.
void MakeOne(lua_State* state, int count);

}  // namespace FunctionSum
