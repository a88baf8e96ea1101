#pragma once

#include <string>

template <class T> class Class;

// Counts which functions of the scripts run, a thousand times in each second that the program works.
class ScriptProfiler {
public:
    static void Start();        // anew, if it already does
    // The most frequent ones, a line each: "12.5%  Meadow.lua:begin". Empty when nothing has run.
    static std::string Stop();

private:
    static const Class<ScriptProfiler> s_Class;
};
