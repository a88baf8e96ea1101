#pragma once

struct lua_State;

// Lets scripts add functions: after `view.onDrag = view.onDrag + f`, the old function and f are both called, and
// `view.onDrag = view.onDrag - f` removes f again. A sum is a function, too: it calls its parts in their order, and
// returns the results of the last one.
namespace FunctionSum {

// The metamethods for `+` and `-`. Either operand may also be nil or an event. An event stands for the listeners that were
// added to it, without those that are stored in a layout or scene.
int Add(lua_State* state);
int Subtract(lua_State* state);

// Pushes the functions that a value consists of, and returns how many; -1 when it is neither a function nor an event nor nil.
int PushParts(lua_State* state, int index);
// Replaces this number of functions on top of the stack by one that calls them all. For 0, pushes nil.
void MakeOne(lua_State* state, int count);

}  // namespace FunctionSum
