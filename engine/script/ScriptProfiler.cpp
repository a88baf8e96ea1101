#include "engine/script/ScriptProfiler.h"

#include "engine/base/Format.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptCore.h"

#include <lua.hpp>

#include <algorithm>
#include <csignal>
#include <map>
#include <utility>

namespace {

constexpr std::size_t MostLines = 20;

std::map<std::string, int, std::less<>> s_Samples;  // by function

void Count(void*, lua_State* state, int samples, int) {
    std::size_t length = 0;
    const char* const function = luaJIT_profile_dumpstack(state, "F", 1, &length);
    s_Samples[std::string(function, length)] += samples;
}

void (*s_Tick)(int);
pthread_t s_ScriptsThread;

// The system may send the profiler's signal to any thread. LuaJIT's handler mustn't run while the profiler is being
// stopped, so it only runs on the scripts' thread, which is the one that stops it.
void PassOn(int signal) {
    if (pthread_equal(pthread_self(), s_ScriptsThread))
        s_Tick(signal);
    else
        pthread_kill(s_ScriptsThread, signal);
}

}  // namespace

void ScriptProfiler::Start() {
    if (!ScriptCore::Current)
        return;
    Stop();
    // The last signal may arrive after the profiler has restored the old handler. The default one would end the program.
    std::signal(SIGPROF, SIG_IGN);
    luaJIT_profile_start(ScriptCore::Current->Main, "fi1", Count, nullptr);
    struct sigaction action;
    sigaction(SIGPROF, nullptr, &action);
    if (action.sa_handler == SIG_IGN)
        return;
    s_Tick = action.sa_handler;
    s_ScriptsThread = pthread_self();
    action.sa_handler = PassOn;
    sigaction(SIGPROF, &action, nullptr);
}

std::string ScriptProfiler::Stop() {
    if (ScriptCore::Current)
        luaJIT_profile_stop(ScriptCore::Current->Main);
    const auto samples = std::exchange(s_Samples, {});
    std::vector<std::pair<int, std::string_view>> functions;
    int all = 0;
    for (const auto& [function, count] : samples) {
        functions.emplace_back(-count, function);
        all += count;
    }
    std::ranges::sort(functions);
    functions.resize(std::min(functions.size(), MostLines));
    std::string lines;
    for (const auto& [count, function] : functions)
        lines += Format("{0,5:0.0}%  {1}\n", -100.0 * count / all, function);
    return lines;
}

const Class<ScriptProfiler> ScriptProfiler::s_Class("ScriptProfiler", [](Builder<ScriptProfiler>& c) {
    c.Function("Start", &ScriptProfiler::Start);
    c.Function("Stop", &ScriptProfiler::Stop);
});
