// For programs built with sanitizers. Graphics drivers unload themselves at the end, and all that they still hold would
// count as leaked. So nothing is unloaded.
extern "C" int dlclose(void*) {
    return 0;
}

// The message bus keeps what its first user got.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1.so\n";
}
