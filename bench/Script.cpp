/*
 * Runs equal loops in two Lua states that share one native object: the engine's state reaches it
 * through its registered class, the plain one through functions written against the Lua API. Both
 * states are made on first use and kept for the measurements that follow. A piece of script is
 * wrapped into a loop of 10,000 steps, compiled before the timing starts, and called once per
 * round. The last pair compares waiting scripts with bare coroutines, both in the engine's state.
 */
#include "bench/Measure.h"

#include "engine/app/MainLoop.h"
#include "engine/frame/Clock.h"
#include "engine/frame/Routines.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptLoader.h"
#include "engine/script/ScriptState.h"

#include <lua.hpp>

#include <memory>
#include <string>

// Compares how long scripts take to reach native code through registered classes, and through bindings written by hand for one class.

namespace {

class Runner : public Component {
public:
    float Speed = 2;
    Vector3 Place{1, 2, 3};
    std::string Title = "runner";
    // Changes the object as well as returning a value, so Speed goes on growing over the rounds
    // and over the measurements that share the object.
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

// --- By hand, as small programs do it: a pointer in a userdata, and a table of methods ---

Runner& RunnerAt(lua_State* state) { return **static_cast<Runner**>(luaL_checkudata(state, 1, "Runner")); }
float NumberAt(lua_State* state, int index) { return static_cast<float>(luaL_checknumber(state, index)); }

int Advance(lua_State* state) {
    // Argument 1 is the object before the colon of the call. A value of a wrong type raises a Lua
    // error in the checks, before Advance runs.
    lua_pushnumber(state, RunnerAt(state).Advance(NumberAt(state, 2), static_cast<int>(luaL_checkinteger(state, 3))));
    return 1;
}
int Say(lua_State* state) {
    Runner& runner = RunnerAt(state);
    std::size_t length;
    const char* const text = luaL_checklstring(state, 2, &length);
    // The text is built with its length, so zero bytes inside it don't cut it short.
    lua_pushnumber(state, static_cast<double>(runner.Say(std::string(text, length))));
    return 1;
}
int GetSpeed(lua_State* state) {
    lua_pushnumber(state, RunnerAt(state).Speed);
    return 1;
}
int SetSpeed(lua_State* state) {
    RunnerAt(state).Speed = NumberAt(state, 2);
    return 0;
}
int GetPlace(lua_State* state) {
    const Vector3 place = RunnerAt(state).Place;
    // Makes a new table in each call. Every lua_setfield pops the number pushed before it, so the
    // table is on top again at the end and becomes the result.
    lua_createtable(state, 0, 3);
    lua_pushnumber(state, place.x);
    lua_setfield(state, -2, "x");
    lua_pushnumber(state, place.y);
    lua_setfield(state, -2, "y");
    lua_pushnumber(state, place.z);
    lua_setfield(state, -2, "z");
    return 1;
}
int SetPlace(lua_State* state) {
    Runner& runner = RunnerAt(state);
    // The call leaves the object at 1 and the table at 2, so the three fields land at 3, 4 and 5.
    // A further argument from the script would shift them.
    lua_getfield(state, 2, "x");
    lua_getfield(state, 2, "y");
    lua_getfield(state, 2, "z");
    runner.Place = {NumberAt(state, 3), NumberAt(state, 4), NumberAt(state, 5)};
    return 0;
}
// The empty entry ends the list for luaL_setfuncs.
constexpr luaL_Reg Methods[] = {
    {"Advance", Advance}, {"Say", Say}, {"GetSpeed", GetSpeed}, {"SetSpeed", SetSpeed}, {"GetPlace", GetPlace}, {"SetPlace", SetPlace}, {}};

struct States {
    std::unique_ptr<ScriptState> Scripts;
    // Holds the object for both states. The plain state has a bare pointer to it and doesn't keep
    // it alive.
    Keep<Runner> Only = new Runner;
    lua_State* Plain = luaL_newstate();

    States() {
        ClassInfo::DescribeAll();
        ScriptLoader::Current().AddSearchPath("engine/script/lua");
        Scripts = std::make_unique<ScriptState>();
        Scripts->RegisterClasses();
        Scripts->Start();
        // The component is in no scene, since other measurements clear all scenes.
        Runner* const runner = Only.Get();
        Scripts->Globals().Set("runner", runner);
        Scripts->Globals().Set("place", Vector3{1, 2, 3});

        luaL_openlibs(Plain);
        luaJIT_setmode(Plain, 0, LUAJIT_MODE_ENGINE | LUAJIT_MODE_OFF);  // as in a game
        // The metatable stays on the stack while it is filled. Its __index is the table of
        // methods, which is how runner:Say() finds its function.
        luaL_newmetatable(Plain, "Runner");
        lua_newtable(Plain);
        luaL_setfuncs(Plain, Methods, 0);
        lua_setfield(Plain, -2, "__index");
        *static_cast<Runner**>(lua_newuserdata(Plain, sizeof(Runner*))) = runner;
        // The stack holds the metatable and the userdata above it. A copy of the metatable is
        // pushed, taken off by lua_setmetatable, and then the userdata becomes the global.
        lua_pushvalue(Plain, -2);
        lua_setmetatable(Plain, -2);
        lua_setglobal(Plain, "runner");
        luaL_dostring(Plain, "place = {x = 1, y = 2, z = 3}");
    }
    static States& Get() {
        // Made at the first call and not deleted, so the states last until the program ends.
        static States* const states = new States;
        return *states;
    }
};

// Makes a chunk that returns the loop as a function. The globals are copied to locals first, so
// that the steps don't spend time on looking them up.
std::string LoopOf(const char* code) {
    return std::string("local runner, place, sum = runner, place, 0 return function() for i = 1, 10000 do ") + code + " end return sum end";
}

template <const char* Code> void Ours(benchmark::State& state) {
    ScriptState& scripts = *States::Get().Scripts;
    // The loop's text becomes the body of make, which is called once to get the loop. The next
    // measurement replaces this global, but the loop is already held here.
    scripts.DoString("function make() " + LoopOf(Code) + " end");
    const ScriptFunction loop = scripts.Find("make").As<ScriptFunction>().Call<ScriptFunction>();
    for (auto _ : state)
        loop();
}
template <const char* Code> void Plain(benchmark::State& state) {
    lua_State* const plain = States::Get().Plain;
    // The chunk returns the loop, which stays on the stack during the measurement. lua_call takes
    // the function off, so each round calls a copy, and the last pop leaves the stack as it was.
    luaL_dostring(plain, LoopOf(Code).c_str());
    for (auto _ : state) {
        lua_pushvalue(plain, -1);
        lua_call(plain, 0, 0);
    }
    lua_pop(plain, 1);
}

// --- Scripts that wait ---

class Waiter : public Behaviour {
    static const Class<Waiter> s_Class;
};
const Class<Waiter> Waiter::s_Class("Bench.Waiter", [](Builder<Waiter>& c) { c.Base<Behaviour>(); });

void OurWaits(benchmark::State& state) {
    ScriptState& scripts = *States::Get().Scripts;
    Clock::SetFixedFrameTime(1.0 / 60);
    MainLoop::Start();
    Waiter* const waiter = SceneObject::Create("Waiter")->AddComponent<Waiter>();
    scripts.RegisterWaits(*waiter);
    scripts.DoString("for i = 1, 1000 do StartCoroutine(function() while true do Yield() end end) end");
    // Advances the clock and resumes routines without the rest of a frame, so the 1,000 coroutines
    // are the main work of a round.
    for (auto _ : state) {
        Clock::CountFrame();
        Clock::BeginFrame();
        Routines::ResumeWaiting();
    }
    DestroyNow(&waiter->GetSceneObject());
}
void PlainWaits(benchmark::State& state) {
    ScriptState& scripts = *States::Get().Scripts;
    // Uses the same state as the other side, so the two differ in how coroutines are resumed and
    // not in the Lua they run on. The coroutines and the library functions are locals that
    // resumeAll captures.
    scripts.DoString(
        "local all, resume, yield = {}, coroutine.resume, coroutine.yield "
        "for i = 1, 1000 do all[i] = coroutine.create(function() while true do yield() end end) end "
        "function resumeAll() for i = 1, 1000 do resume(all[i]) end end");
    const auto resumeAll = scripts.Find("resumeAll").As<ScriptFunction>();
    for (auto _ : state)
        resumeAll();
}

// These are named arrays because a string literal can't be a template argument.
constexpr char Call[] = "sum = sum + runner:Advance(i, 2)";
constexpr char PassText[] = "sum = sum + runner:Say('hello')";
// The plain metatable has methods and no variables, so its side goes through a getter or setter
// wherever the engine's side uses a variable.
constexpr char Read[] = "sum = sum + runner.Speed", PlainRead[] = "sum = sum + runner:GetSpeed()";
constexpr char Write[] = "runner.Speed = i", PlainWrite[] = "runner:SetSpeed(i)";
// Assigns instead of adding, since a vector can't be added to the number in sum.
constexpr char ReadVector[] = "sum = runner.Place", PlainReadVector[] = "sum = runner:GetPlace()";
// Each state has its own global place: a Vector3 in the engine's state, a table with x, y and z in
// the plain one.
constexpr char WriteVector[] = "runner.Place = place", PlainWriteVector[] = "runner:SetPlace(place)";

const Ratio s_Call("A bound function called from a script, to one by hand", 2, Ours<Call>, Plain<Call>);
const Ratio s_Text("A bound function that takes a text, to one by hand", 2, Ours<PassText>, Plain<PassText>);
const Ratio s_Read("A bound variable read from a script, to a method by hand", 2, Ours<Read>, Plain<PlainRead>);
const Ratio s_Write("A bound variable written by a script, to a method by hand", 2, Ours<Write>, Plain<PlainWrite>);
const Ratio s_ReadVector("A bound vector read from a script, to a method by hand", 1.5, Ours<ReadVector>, Plain<PlainReadVector>);
const Ratio s_WriteVector("A bound vector written by a script, to a method by hand", 1.5, Ours<WriteVector>, Plain<PlainWriteVector>);
const Ratio s_Waits("1,000 scripts that Yield() in each frame, to coroutines resumed by hand", 5, OurWaits, PlainWaits);

}  // namespace
