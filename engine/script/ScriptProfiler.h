#pragma once

#include <string>

template <class T> class Class;

// Finds out in which functions scripts spend their time: takes up to a thousand samples in each second of processor time.
// The engine's time between two calls into scripts counts, too: for the script function that runs next.
class ScriptProfiler {
public:
    static void Start();        // starts over if it is already running
    // Returns the functions that took most of the time, a line each: "12.5%  Meadow:begin". Empty when nothing has run.
    static std::string Stop();

private:
    static const Class<ScriptProfiler> s_Class;
};
