#pragma once

#include <cstddef>
#include <string>

class ReadStream;

// One piece of memory into which whole files are read in turn, so that hashing many of them doesn't take a new one for
// each. For the main thread.
class CacheStream {
public:
    static constexpr std::size_t BufferBytes = 1024 * 1024;  // at first; it grows to the largest file

    // Everything that the source still has; good until the next call. None when that is nothing, and with a log line when it
    // can't be read.
    static const std::string* Read(ReadStream* source);
    static std::string& Stream();
    static bool IsBusy() { return s_IsBusy; }
    static void Clear();  // gives the memory back

private:
    static bool s_IsBusy;
};
