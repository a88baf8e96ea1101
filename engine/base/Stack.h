#pragma once

// Returns whether the program's stack has room for scripts and native code to call each other once more. Main thread only.
bool HasStack();

// Throws std::length_error when HasStack is false. To be called before hooks and callbacks run, which may lead back to their
// caller in an endless recursion.
void RequireStack();
