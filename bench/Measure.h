#pragma once

#include <benchmark/benchmark.h>

#include <string>

// One line in the table of omni-bench. Stands in a .cpp of this folder:
//
//     const Ratio s_Updates("A frame of 10,000 updates, to bare virtual calls", 3.0, OurFrame, BareCalls);
//     const Each s_Resume("Resuming one of 10,000 routines", 100, 10'000, ResumeAll);
//
// Both bodies of a ratio are measured in turn, several times, and the fastest round of each counts, by the processor time of
// this thread: that way other programs on the machine matter little.
using Body = void (*)(benchmark::State&);

struct Ratio {
    Ratio(std::string title, double atMost, Body ours, Body plain);
};

// The same by the processor time of all threads: pictures are drawn by several.
struct PictureRatio {
    PictureRatio(std::string title, double atMost, Body ours, Body plain);
};

// The same by the clock, for what waits for other threads and programs. Only good while the machine has time for them.
struct ClockRatio {
    ClockRatio(std::string title, double atMost, Body ours, Body plain);
};

// Nanoseconds for each of `count` things that one round does.
struct Each {
    Each(std::string title, double nanosecondsAtMost, double count, Body body);
};

// Milliseconds of processor time of this thread for the longest frame of a round. The body runs frames with `Frame`.
struct LongestFrame {
    LongestFrame(std::string title, double millisecondsAtMost, void (*round)());
    static void Frame();
};

// Milliseconds, as a round measures them itself: it returns seconds. Each round has a process of its own, for what is only slow the
// first time.
struct FirstTime {
    FirstTime(std::string title, double millisecondsAtMost, double (*round)());
};

// Milliseconds for one round, with all that other threads and programs do for it.
struct Whole {
    Whole(std::string title, double millisecondsAtMost, Body body);
};
