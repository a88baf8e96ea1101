#pragma once

// Functions of libraries that are opened only once somebody needs them. They stay open.
namespace NativeLibrary {

// By the name under which the library has it. Throws std::runtime_error when there is no such library or function.
void* Find(const char* library, const char* function);

// With its type: NativeLibrary::Find<int(const char*)>("libc.so.6", "puts")
template <class F> F* Find(const char* library, const char* function) { return reinterpret_cast<F*>(Find(library, function)); }

}  // namespace NativeLibrary
