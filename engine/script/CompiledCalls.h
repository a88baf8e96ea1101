#pragma once

struct FunctionSet;

// How compiled scripts reach native code. Through the state, they would have to leave their machine code, and the rest of the
// loop would not be compiled at all. So they call these as C code does, in the middle of everything: what runs here must
// neither throw nor touch the state. Vectors and numbers come and go at one place.
//
// A call gives 0 when it can't be done this way; the one through the state then does it, or says what is wrong.
namespace CompiledCalls {

extern double Numbers[16];

using Call = int (*)(void* object, const FunctionSet* set);

// None where there is no such way.
Call ToRead(const FunctionSet& set);
Call ToWrite(const FunctionSet& set);
Call ToRun(const FunctionSet& set);

// While one runs, scripts can't.
extern bool IsUnderWay;

}  // namespace CompiledCalls
