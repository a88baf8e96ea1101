#pragma once

struct lua_State;

// Functions of the scripts add up: `view.onDrag = view.onDrag + f` has both called, and `- f` takes one away again. A sum
// is a function too. It calls its parts in their order and gives the results of the last one.
namespace FunctionSum {

// The metamethods. Either side may also be an event, which stands for its listeners, or nil.
int Add(lua_State* state);
int Subtract(lua_State* state);

// Leaves the functions that the value there consists of and tells how many; -1 when it is none of these.
int PushParts(lua_State* state, int index);
// Puts one function in place of so many on top of the stack: nil in place of none.
void MakeOne(lua_State* state, int count);

}  // namespace FunctionSum
