#pragma once

#include <cstdint>

// Native code calls scripts in the middle of its work, and they may free what it goes on with: the element that it stands on, the
// text that it reads, the record whose function runs. So as long as one of these lives, what was there before it and is freed now
// keeps its memory until the frame is over. Who still looks there sees what was there, and never something else.
class FreedLater {
public:
    FreedLater() : m_Outer(s_Latest) { s_Latest = ++s_Count; }
    ~FreedLater() { s_Latest = m_Outer; }
    FreedLater(const FreedLater&) = delete;
    FreedLater& operator=(const FreedLater&) = delete;

    // Between frames, when nobody is in the middle of anything.
    static void FreeAll();

    struct Block;  // what `new` gives

private:
    // Of each thread, as scripts run on one only.
    static constinit thread_local std::uint64_t s_Count;
    static constinit thread_local std::uint64_t s_Latest;  // the number of the innermost one, or 0

    const std::uint64_t m_Outer;
};
