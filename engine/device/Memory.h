#pragma once

#include <cstdint>

// What the process takes, in bytes, as the system counts it.
namespace Memory {

std::uint64_t Used();      // in physical memory
std::uint64_t Reserved();  // address space that could become memory: heap, stacks and data

// The part of native code: what it has asked for, and what is set aside for it.
std::uint64_t HeapUsed();
std::uint64_t HeapReserved();

// Hands free memory back to the system, which otherwise keeps hundreds of megabytes after a large scene. Takes as long as
// a frame.
void GiveBack();

}  // namespace Memory
