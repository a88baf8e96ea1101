#pragma once

#include <benchmark/benchmark.h>

#include <string>

// Each object of the types below is a line in the table of omni-bench. It is defined in a .cpp of this folder:
//
//     const Ratio s_Updates("A frame of 10,000 updates, to bare virtual calls", 3.0, OurFrame, BareCalls);
//     const Each s_Resume("Resuming one of 10,000 routines", 100, 10'000, ResumeAll);
//
// Both bodies of a ratio are measured several times, in random order, and the fastest measurement of each counts, by the processor time of
// this thread: that way other programs on the machine matter little.
using Body = void (*)(benchmark::State&);

struct Ratio {
    Ratio(std::string title, double atMost, Body ours, Body plain);
};

// A ratio by the processor time of all threads, for pictures: several threads draw them.
struct PictureRatio {
    PictureRatio(std::string title, double atMost, Body ours, Body plain);
};

// A ratio by the clock, for code that waits for other threads and programs. Only exact while the machine has nothing else to do.
struct ClockRatio {
    ClockRatio(std::string title, double atMost, Body ours, Body plain);
};

// Nanoseconds for each of `count` things that one pass of the body's loop does.
struct Each {
    Each(std::string title, double nanosecondsAtMost, double count, Body body);
};

// Milliseconds of processor time of this thread for the longest frame of a round. `round` has to run its frames with `Frame`.
struct LongestFrame {
    LongestFrame(std::string title, double millisecondsAtMost, void (*round)());
    static void Frame();
};

// Milliseconds, as a round measures them itself: `round` returns seconds. Each round has a process of its own, for what is only slow the
// first time.
struct FirstTime {
    FirstTime(std::string title, double millisecondsAtMost, double (*round)());
};

// Milliseconds by the clock for one pass of the body's loop, so the time in which it waits for other threads and programs counts, too.
struct Whole {
    Whole(std::string title, double millisecondsAtMost, Body body);
};
