// For programs built with sanitizers: what libraries keep to themselves is not our leak.

// Graphics drivers unload themselves at the end, and all that they still hold would count. So nothing is unloaded.
extern "C" int dlclose(void*) { return 0; }

// The message bus is reached through the window's input method; the sound decoder forgets damaged files half-way; the
// software graphics driver and its compiler now and then keep what their threads were about to free. Scripts that still run at
// the end of a test have theirs where nobody looks for it.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1.so\nleak:libvorbis.so\nleak:swrast_dri.so\nleak:libLLVM\nleak:liblua5.1-cjson.so";
}
