#include "bench/Measure.h"

#include "engine/object/Class.h"
#include "engine/object/Component.h"
#include "engine/script/ScriptLoader.h"
#include "engine/script/ScriptState.h"

#include <lua.hpp>

#include <cstring>
#include <memory>
#include <string>

// What it costs scripts to reach native code, against the same written by hand for one class.

namespace {

class Runner : public Component {
public:
    float Speed = 2;
    Vector3 Place{1, 2, 3};
    std::string Title = "runner";
    float Advance(float seconds, int steps) { return Speed += seconds * static_cast<float>(steps); }
    std::size_t Say(const std::string& text) { return text.size(); }

private:
    static const Class<Runner> s_Class;
};
const Class<Runner> Runner::s_Class("Bench.Runner", [](Builder<Runner>& c) {
    c.Base<Component>();
    c.Function("Advance", &Runner::Advance);
    c.Function("Say", &Runner::Say);
    c.Variable("Speed", &Runner::Speed);
    c.Variable("Place", &Runner::Place);
});

// --- By hand: a pointer in a userdata, a metatable by name ---

Runner& RunnerAt(lua_State* state) { return **static_cast<Runner**>(luaL_checkudata(state, 1, "Runner")); }

int Advance(lua_State* state) {
    Runner& runner = RunnerAt(state);
    lua_pushnumber(state, runner.Advance(static_cast<float>(luaL_checknumber(state, 2)),
                                         static_cast<int>(luaL_checkinteger(state, 3))));
    return 1;
}
int Say(lua_State* state) {
    Runner& runner = RunnerAt(state);
    std::size_t length;
    const char* const text = luaL_checklstring(state, 2, &length);
    lua_pushnumber(state, static_cast<double>(runner.Say(std::string(text, length))));
    return 1;
}
int Index(lua_State* state) {
    Runner& runner = RunnerAt(state);
    const char* const key = luaL_checkstring(state, 2);
    if (std::strcmp(key, "Speed") == 0) {
        lua_pushnumber(state, runner.Speed);
    } else if (std::strcmp(key, "Place") == 0) {
        lua_createtable(state, 0, 3);
        lua_pushnumber(state, runner.Place.x);
        lua_setfield(state, -2, "x");
        lua_pushnumber(state, runner.Place.y);
        lua_setfield(state, -2, "y");
        lua_pushnumber(state, runner.Place.z);
        lua_setfield(state, -2, "z");
        luaL_getmetatable(state, "Vector3");
        lua_setmetatable(state, -2);
    } else {
        lua_pushvalue(state, 2);
        lua_rawget(state, lua_upvalueindex(1));
    }
    return 1;
}
int NewIndex(lua_State* state) {
    Runner& runner = RunnerAt(state);
    const char* const key = luaL_checkstring(state, 2);
    if (std::strcmp(key, "Speed") == 0) {
        runner.Speed = static_cast<float>(luaL_checknumber(state, 3));
    } else if (std::strcmp(key, "Place") == 0) {
        luaL_checktype(state, 3, LUA_TTABLE);
        lua_getfield(state, 3, "x");
        lua_getfield(state, 3, "y");
        lua_getfield(state, 3, "z");
        const auto number = [state](int index) { return static_cast<float>(luaL_checknumber(state, index)); };
        runner.Place = {number(-3), number(-2), number(-1)};
    }
    return 0;
}

struct States {
    std::unique_ptr<ScriptState> Scripts;
    Keep<Runner> Only = new Runner;
    lua_State* Plain = luaL_newstate();

    States() {
        ClassInfo::DescribeAll();
        ScriptLoader::Current().AddSearchPath("engine/script/lua");
        Scripts = std::make_unique<ScriptState>();
        Scripts->RegisterClasses();
        Scripts->Start();
        // In no scene, which other measurements clear.
        Runner* const runner = Only.Get();
        Scripts->Globals().Set("runner", runner);

        luaL_openlibs(Plain);
        luaL_newmetatable(Plain, "Vector3");
        luaL_newmetatable(Plain, "Runner");
        lua_newtable(Plain);
        lua_pushcfunction(Plain, Advance);
        lua_setfield(Plain, -2, "Advance");
        lua_pushcfunction(Plain, Say);
        lua_setfield(Plain, -2, "Say");
        lua_pushcclosure(Plain, Index, 1);
        lua_setfield(Plain, -2, "__index");
        lua_pushcfunction(Plain, NewIndex);
        lua_setfield(Plain, -2, "__newindex");
        *static_cast<Runner**>(lua_newuserdata(Plain, sizeof(Runner*))) = runner;
        lua_pushvalue(Plain, -2);
        lua_setmetatable(Plain, -2);
        lua_setglobal(Plain, "runner");
    }
    static States& Get() {
        static States* const states = new States;
        return *states;
    }
};

std::string LoopOf(const char* code) {
    return std::string("local runner, place, sum = runner, runner.Place, 0 "
                       "return function() for i = 1, 10000 do ") + code + " end return sum end";
}

template <const char* Code> void Ours(benchmark::State& state) {
    ScriptState& scripts = *States::Get().Scripts;
    scripts.DoString("function make() " + LoopOf(Code) + " end");
    const ScriptFunction loop = scripts.Find("make").As<ScriptFunction>().Call<ScriptFunction>();
    for (auto _ : state)
        loop();
}
template <const char* Code> void Plain(benchmark::State& state) {
    lua_State* const plain = States::Get().Plain;
    luaL_dostring(plain, LoopOf(Code).c_str());
    for (auto _ : state) {
        lua_pushvalue(plain, -1);
        lua_call(plain, 0, 0);
    }
    lua_pop(plain, 1);
}

constexpr char CallCode[] = "sum = sum + runner:Advance(i, 2)";
constexpr char TextCode[] = "sum = sum + runner:Say('hello')";
constexpr char ReadCode[] = "sum = sum + runner.Speed";
constexpr char WriteCode[] = "runner.Speed = i";
constexpr char ReadVectorCode[] = "sum = runner.Place";
constexpr char WriteVectorCode[] = "runner.Place = place";

const Ratio s_Call("A bound function called from a script, to one by hand", 1.5, Ours<CallCode>, Plain<CallCode>);
const Ratio s_Text("A bound function that takes a text, to one by hand", 1.5, Ours<TextCode>, Plain<TextCode>);
const Ratio s_Read("A bound variable read from a script, to one by hand", 1.5, Ours<ReadCode>, Plain<ReadCode>);
const Ratio s_Write("A bound variable written by a script, to one by hand", 1.5, Ours<WriteCode>, Plain<WriteCode>);
const Ratio s_ReadVector("A bound vector read from a script, to one by hand", 1.5, Ours<ReadVectorCode>,
                         Plain<ReadVectorCode>);
const Ratio s_WriteVector("A bound vector written by a script, to one by hand", 1.5, Ours<WriteVectorCode>,
                          Plain<WriteVectorCode>);

}  // namespace
