// For programs built with sanitizers: what libraries keep to themselves is not our leak.

// Graphics drivers unload themselves at the end, and all that they still hold would count. So nothing is unloaded.
extern "C" int dlclose(void*) {
    return 0;
}

// Reached through the window's input method.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1.so";
}
