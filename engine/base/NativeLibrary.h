#pragma once

// Finds functions in shared libraries that the program isn't linked with. A library is opened at its first use, and stays open.
namespace NativeLibrary {

// Returns the function that the library exports under this name. Throws std::runtime_error when there is no such library or
// function.
void* Find(const char* library, const char* function);

// The same, with the function's type: NativeLibrary::Find<int(const char*)>("libc.so.6", "puts")
template <class F> F* Find(const char* library, const char* function) { return reinterpret_cast<F*>(Find(library, function)); }

}  // namespace NativeLibrary
