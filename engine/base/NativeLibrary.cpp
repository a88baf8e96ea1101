/*
 * Opens the library, looks up the function in it, and throws the loader's own message if either
 * step fails.
 */
#include "engine/base/NativeLibrary.h"

#include <dlfcn.h>

#include <stdexcept>

void* NativeLibrary::Find(const char* library, const char* function) {
    void* const opened = dlopen(library, RTLD_NOW | RTLD_LOCAL);
    if (void* const found = opened ? dlsym(opened, function) : nullptr)
        return found;
    throw std::runtime_error(dlerror());
}
