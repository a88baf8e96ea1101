// For programs built with sanitizers: keeps leaks of libraries out of the reports.

// Graphics drivers are unloaded at the end, and the leak checker would then report all memory that they still hold. So nothing is
// unloaded.
extern "C" int dlclose(void*) { return 0; }

// The window's input method uses D-Bus; the Vorbis decoder doesn't free everything after a damaged file; new versions of Mesa keep what
// they know of the display; the software graphics driver and LLVM now and then keep what their threads were about to free. Script states
// that are still open at the end of a test use buffers of lua-cjson: the leak checker doesn't search the memory of script states, and takes
// these buffers for leaks.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libdbus-1.so\nleak:libvorbis.so\nleak:swrast_dri.so\nleak:_mesa.so\nleak:libLLVM\nleak:liblua5.1-cjson.so";
}
