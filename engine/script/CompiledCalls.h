#pragma once

struct FunctionSet;

// How compiled scripts reach native code. Through the state, they would have to leave their machine code, and the rest of the
// loop would not be compiled at all. So they call these as C code does, in the middle of everything: what runs here must
// neither throw nor touch the state.
//
// Numbers, and those that vectors are made of, come and go by value alone. The library reads memory that both sides share when
// it likes: also after a later call has changed it.
namespace CompiledCalls {

// int (void* object, const FunctionSet* set, double...), with so many numbers as the function takes. Gives 0 when it can't be
// done this way; the call through the state then does it, or says what is wrong.
using Call = void (*)();

// None where there is no such way.
Call ToRead(const FunctionSet& set);
Call ToWrite(const FunctionSet& set);
Call ToRun(const FunctionSet& set);

// What the last call gave: its number, or one of a vector's.
double Result(int place);

// While one runs, scripts can't.
extern bool IsUnderWay;

}  // namespace CompiledCalls
