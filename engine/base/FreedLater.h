#pragma once

#include <cstdint>

// Guards native code against use after free while it calls scripts. They may free what the code goes on with: the
// element of a list, the text that it reads, the record whose function runs. While a FreedLater exists, memory that was
// allocated before it and is freed now can be read until the end of the frame: unchanged, or as zeros if it was large.
class FreedLater {
public:
    FreedLater() : m_Outer(s_Latest) { s_Latest = ++s_Count; }
    ~FreedLater() { s_Latest = m_Outer; }
    FreedLater(const FreedLater&) = delete;
    FreedLater& operator=(const FreedLater&) = delete;

    // Frees all that waits for the end of the frame. Called between frames, when no native code is in the middle of its work.
    static void FreeAll();

    struct Block;  // the header of each allocation

private:
    // Each thread has its own values. Scripts only run on one thread, so what other threads free is freed at once.
    static constinit thread_local std::uint64_t s_Count;
    static constinit thread_local std::uint64_t s_Latest;  // the number of the innermost FreedLater, or 0

    const std::uint64_t m_Outer;
};
