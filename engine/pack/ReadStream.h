#pragma once

#include <cstddef>
#include <cstdint>

// The bytes that a pack is read from. Callers can derive their own class, for instance for a file that is masked. The pack
// keeps the stream as long as it is open, and uses it on worker threads and on the main thread, but never on two at once.
class ReadStream {
public:
    virtual ~ReadStream() = default;
    virtual std::int64_t Length() = 0;
    virtual void Seek(std::int64_t position) = 0;
    // Reads up to `count` bytes from the present position, and moves on. Returns how many were read; 0 at the end. May throw.
    virtual std::size_t Read(void* buffer, std::size_t count) = 0;
};
