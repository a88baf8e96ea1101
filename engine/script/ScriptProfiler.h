#pragma once

#include <string>

template <class T> class Class;

// Finds out in which functions scripts spend their time: looks a thousand times in each second of processor time.
class ScriptProfiler {
public:
    static void Start();        // from zero, if it is already running
    // Returns the functions that took most of the time, a line each: "12.5%  Meadow.lua:begin". Empty when nothing has run.
    static std::string Stop();

private:
    static const Class<ScriptProfiler> s_Class;
};
