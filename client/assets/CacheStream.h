#pragma once

#include <cstddef>
#include <string>

class ReadStream;

// A buffer into which whole files are read, one after the other, so that hashing many files doesn't allocate memory for each. Only for
// the main thread.
class CacheStream {
public:
    static constexpr std::size_t BufferBytes = 1024 * 1024;  // at first; it grows to the largest file

    // Reads the source to its end. The result is valid until the next call, or until Clear. Null when there is nothing left to read,
    // and, with an error in the log, when reading fails.
    static const std::string* Read(ReadStream* source);
    static std::string& Stream();
    static bool IsBusy() { return s_IsBusy; }
    static void Clear();  // gives the memory back

private:
    static bool s_IsBusy;
};
