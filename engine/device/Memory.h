#pragma once

#include <cstdint>

// How much memory the process uses, in bytes, as the system counts it.
namespace Memory {

std::uint64_t Used();      // in physical memory
std::uint64_t Reserved();  // address space that could become memory: heap, stacks and data

// The heap of native code: what is allocated, and what the allocator holds for it.
std::uint64_t HeapUsed();
std::uint64_t HeapReserved();

// Hands free heap memory back to the system: the allocator would keep hundreds of megabytes after a large scene. Takes as
// long as a frame.
void GiveBack();

}  // namespace Memory
