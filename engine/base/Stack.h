#pragma once

// Scripts and native code may call each other to any depth that the program's stack has room for.
bool HasStack();

// Before somebody else's code is called, which may lead back here without end. Throws std::length_error where the room is over.
void RequireStack();
