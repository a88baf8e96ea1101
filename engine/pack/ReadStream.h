#pragma once

#include <cstddef>
#include <cstdint>

// Bytes that a pack is read from, given by the caller: a masked file, for instance. The pack keeps the stream as long
// as it is open and reads one block at a time, first on a worker, then on the main thread.
class ReadStream {
public:
    virtual ~ReadStream() = default;
    virtual std::int64_t Length() = 0;
    virtual void Seek(std::int64_t position) = 0;
    // Fills the buffer from the present position and moves on. Returns the number of bytes read; 0 at the end. May throw.
    virtual std::size_t Read(void* buffer, std::size_t count) = 0;
};
