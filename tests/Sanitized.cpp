// For programs built with sanitizers. Graphics drivers unload themselves at the end, and all that they still hold would
// count as leaked. So nothing is unloaded.
extern "C" int dlclose(void*) {
    return 0;
}
