#include "engine/frame/WallClock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/Callback.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptLoader.h"
#include "tests/Folders.h"
#include "tests/script/ScriptFixture.h"

#include <lua.hpp>

#include <cstdlib>
#include <filesystem>
#include <map>
#include <stdexcept>

using testing::Test;

namespace {

// Has its scripts in memory, by name, and records which names were asked for. Fails for names that end in "_S".
class TextLoader : public ScriptLoader {
public:
    std::optional<std::string> ReadFile(const std::string& name) override {
        Asked.push_back(name);
        if (name.ends_with("_S"))
            throw std::runtime_error("can't read " + name + ": invalid client file");
        const auto file = Files.find(name);
        return file == Files.end() ? std::nullopt : std::optional(file->second);
    }
    std::map<std::string, std::string> Files;
    std::vector<std::string> Asked;
};

ScriptFunction s_Saved;
Callback<void()> s_Count = {nullptr, [] {}};

struct Crossing {};
const Class<Crossing> s_Class("Cross", [](Builder<Crossing>& c) {
    c.Function("Save", [](ScriptFunction function) { s_Saved = function; });
    c.Function("ReleaseSaved", [] { s_Saved.Release(); });
    c.Variable("Saved", &s_Saved);
    c.Function("Call", [](ScriptFunction function, OpenArguments values) { return function.CallWith(values).size(); });
    c.Variable("Count", &s_Count);
    c.Function("CountObjects", [](const std::vector<SceneObject*>& objects) { return objects.size(); });
    c.Function("CloseState", [] { ScriptState::Current()->Close(); });
    c.Function("Throw", [](std::string text) { throw std::out_of_range(text); });
    c.Function("CallWithLocal", [](ScriptFunction function, ScriptFunction whenDone) {
        struct Local {
            ~Local() { WhenDone(); }
            ScriptFunction WhenDone;
        } const local{whenDone};
        function();
    });
    // No exception may leave this function.
    c.Function("CallSafely", [](ScriptFunction function) noexcept { Attempt([&] { function(); }); });
});

}  // namespace

class ScriptStates : public ScriptFixture {};

TEST_F(ScriptStates, FilesComeThroughTheLoader) {
    TextLoader loader;
    loader.Files = {{"Main.lua", "started = (started or 0) + 1"}, {"Base/Tool", "return {name = ...}"}, {"Broken", "x = ="}};
    ScriptLoader::SetCurrent(&loader);
    State->DoFile("Main.lua");
    EXPECT_EQ(Run("return started"), "1");
    // Dots lead into folders, and a module is loaded once.
    EXPECT_EQ(Run("return require('Base.Tool').name"), "Base.Tool");
    EXPECT_EQ(Run("return require('Base.Tool') == require('Base.Tool')"), "True");
    EXPECT_EQ(loader.Asked, (std::vector<std::string>{"Main.lua", "Base/Tool"}));
    EXPECT_EQ(Run("return require('No.Such')"), "script file 'No/Such' not found");
    EXPECT_EQ(Run("return require('Server_S')"), "can't read Server_S: invalid client file");
    EXPECT_THAT(Run("return require('Broken')"), testing::HasSubstr("Broken:1: unexpected symbol"));
    EXPECT_THROW(State->DoFile("Missing"), ScriptError);
    EXPECT_EQ(Run("return loadfile('Base/Tool')('x').name .. select(2, loadfile('None'))"), "xscript file 'None' not found");
    // Compiled scripts are refused: LuaJIT doesn't verify bytecode, so a crafted one could read and write any memory.
    loader.Files["Compiled"] = "\x1bLJ\2";
    EXPECT_THAT(Run("return require('Compiled')"), testing::HasSubstr("attempt to load chunk with wrong mode"));
    EXPECT_THROW(State->DoString(loader.Files["Compiled"]), ScriptError);
    EXPECT_TRUE(State->LoadedModules().Get<ScriptTable>("Base.Tool"));
}

TEST_F(ScriptStates, ErrorsKeepTheirTextThroughEveryLayer) {
    EXPECT_EQ(Run("return select(2, pcall(Cross.Throw, 'no key 5'))"), "no key 5");
    EXPECT_EQ(Run("Cross.Call(function() Cross.Call(function() error('inner', 0) end) end)"), "inner");
    EXPECT_EQ(Run("error({})"), "(error object is a table value)");
    EXPECT_EQ(Run("error(setmetatable({}, {__tostring = function() return 'spoken' end}))"), "spoken");
    try {
        State->DoString("function deep() error('x') end function outer() deep() end Cross.Call(outer)", "chunk");
    } catch (const ScriptError& error) {
        EXPECT_THAT(error.Stack(), testing::HasSubstr("deep"));
        EXPECT_THAT(error.Stack(), testing::HasSubstr("main chunk"));
    }
    // The stack trace of an error that a script caught doesn't get into that of a later error with another text.
    try {
        State->DoString("pcall(Cross.Call, deep) error('y')", "chunk");
    } catch (const ScriptError& error) {
        EXPECT_THAT(error.Stack(), testing::Not(testing::HasSubstr("deep")));
    }
    // A script's error that passes through a native function destroys the function's local variables.
    EXPECT_EQ(Run("done = 0 local ok = pcall(Cross.CallWithLocal, function() error('x') end, function() done = done + 1 end) "
                  "return tostring(ok) .. done"),
              "false1");
}

TEST_F(ScriptStates, CallsByPath) {
    State->DoString(
        "Game = {OnInit = function(a, b) return a + b, 'x' end, Bad = function() error('broken') end, "
        "Yes = function() return true end, Nothing = function() end}");
    const auto results = Scripts::Call("Game.OnInit", 2, 3);
    ASSERT_TRUE(results);
    EXPECT_EQ(*results, (std::vector<ScriptValue>{5, "x"}));
    Logged.clear();
    for (const char* missing : {"Game.No", "No.OnInit", "No", "Game", "Game.OnInit.x", "", "SceneObject.No"})
        EXPECT_FALSE(Scripts::Call(missing)) << missing;
    EXPECT_TRUE(Logged.empty());
    EXPECT_TRUE(Scripts::Ask("Game.Yes"));
    EXPECT_FALSE(Scripts::Ask("Game.Nothing"));
    EXPECT_FALSE(Scripts::Call("Game.Bad"));
    ASSERT_EQ(Logged.size(), 1u);
    EXPECT_EQ(Logged[0].Kind, Log::Level::Exception);
    EXPECT_THAT(Logged[0].Text, testing::HasSubstr("broken"));
}

TEST_F(ScriptStates, AReleasedFunctionIsMissingForAllWhoShareIt) {
    State->DoString("count = 0 function f() count = count + 1 return count end");
    ScriptFunction first = State->Find("f").As<ScriptFunction>(), copy = first;
    ScriptFunction second = State->Find("f").As<ScriptFunction>();
    EXPECT_EQ(first, second);
    first.Release();
    EXPECT_FALSE(copy);
    EXPECT_EQ(copy.Call<int>(), 0);
    EXPECT_EQ(second.Call<int>(), 1);
    // A function that releases itself while it runs still runs to its end.
    EXPECT_EQ(Run("Cross.Save(function() Cross.ReleaseSaved() collectgarbage() ended = true end)"), "");
    s_Saved();
    EXPECT_EQ(Run("return ended"), "True");
    EXPECT_FALSE(s_Saved);
    // As long as native code refers to a function, Lua keeps it, even if no script has the function any more.
    Run("watched = setmetatable({}, {__mode = 'v'}) watched[1] = function() return watched end Cross.Save(watched[1])");
    State->CollectGarbage();
    EXPECT_EQ(Run("return watched[1] ~= nil"), "True");
    s_Saved = nullptr;
    State->CollectGarbage();
    EXPECT_EQ(Run("return watched[1]"), "");
}

TEST_F(ScriptStates, ClosedInTheMiddleOfACall) {
    ScriptFunction kept = State->Find("print").As<ScriptFunction>();
    // The script that closes the ScriptState runs on to its end. For native code, the state is closed at once, and references into it are
    // empty.
    Run("Cross.Save(function() Cross.CloseState() for i = 1, 100 do local t = {i} end "
        "Cross.Save(print) Debug.Log('still here') end)");
    const ScriptFunction close = s_Saved;
    close();
    EXPECT_EQ(Logged.back().Text, "still here");
    EXPECT_FALSE(close);
    EXPECT_FALSE(kept);
    EXPECT_FALSE(s_Saved);
    EXPECT_EQ(ScriptState::Current(), nullptr);
    EXPECT_FALSE(Scripts::Call("print", 1));
    kept();
    EXPECT_THROW(State->DoString("x = 1"), ScriptError);
    EXPECT_FALSE(State->Globals());
    EXPECT_TRUE(State->Find("print").IsNil());
    State->CollectGarbage();
    // A new ScriptState works, and references into the old one stay empty.
    State = nullptr;
    State = std::make_unique<ScriptState>();
    EXPECT_FALSE(kept);
    EXPECT_EQ(Run("return count"), "");
}

TEST_F(ScriptStates, ANewStateCanBeginBeforeTheOldOneHasReturned) {
    std::unique_ptr<ScriptState> next;
    Callback<void()> reset = [&] {
        State->Close();
        next = std::make_unique<ScriptState>();
        next->RegisterClasses();
        next->DoString(
            "Cross.Save(function() return node end) node = SceneObject.New('new') function Greet(name) return 'Hello ' .. name end");
        const auto answer = Scripts::Call("Greet", "Ada");
        EXPECT_TRUE(answer && *answer == std::vector<ScriptValue>{"Hello Ada"});
    };
    State->Globals().Set("reset", reset);
    EXPECT_EQ(Run("local node = SceneObject.New('old') reset() collectgarbage() return tostring(node) .. tostring(Cross.Saved)"),
              "old (SceneObject)nil");
    EXPECT_EQ(s_Saved.Call<SceneObject*>()->Name(), "new");
    State = nullptr;
    EXPECT_EQ(ScriptState::Current(), next.get());
    EXPECT_EQ(s_Saved.Call<SceneObject*>()->Name(), "new");
}

TEST_F(ScriptStates, CurvesAreReadAndReplaced) {
    EXPECT_EQ(Run("local curve = Curve({CurveKey(0, 1), CurveKey(2, 5, 2, 2)}) return curve.Keys[1].Value + "
                  "curve:Evaluate(0) + #curve.Keys"),
              "8");
}

TEST_F(ScriptStates, CallsNestAsDeepAsTheStack) {
    EXPECT_EQ(Run("depth = 0 local function go() depth = depth + 1 if depth < 2000 then Cross.Call(go) end end go() "
                  "return depth"),
              "2000");
    EXPECT_THAT(Run("local function go() Cross.Call(go) end go()"), testing::HasSubstr("stack overflow"));
    for (const char* again : {"(text:gsub('.', go))", "text:gsub('.', go)"})
        EXPECT_THAT(Run(std::string("local function go(text) return ") + again + " end go('x')"), testing::HasSubstr("stack overflow"))
            << again;
    // Where the stack has no room left for a call into scripts, native code gets a ScriptError, which it can catch. An error that
    // Attempt doesn't catch would leave CallSafely, and end the program.
    EXPECT_EQ(Run("local calls = 0 local function count() calls = calls + 1 end "
                  "local function go() pcall(go) if calls == 0 then Cross.CallSafely(count) end end pcall(go) return calls"),
              "1");
    EXPECT_EQ(Run("return Cross.Call(function(...) return ... end, 1, nil, nil)"), "3");
}

TEST_F(ScriptStates, ModulesWork) {
    const std::pair<const char*, const char*> cases[] = {
        {"return require('cjson').encode({a = {1, 2, 'x'}})", R"({"a":[1,2,"x"]})"},
        {"return require('cjson').decode('[1,{\"b\":7}]')[2].b", "7"},
        {"return require('cjson.safe').decode('{')", ""},
        {"return require('cjson').decode([[{\"name\": \"Ad\\ud83d\", \"b\": \"\\ud83d\\ude00\"}]]).name", "Ad\uFFFD"},
        {"return require('lpeg').match(require('lpeg').R('09')^1, '123x')", "4"},
        {"return require('bit').band(0xff, 0x18)", "24"},
        {"return type(require('socket.core').tcp)", "function"},
    };
    for (const auto& [chunk, result] : cases)
        EXPECT_EQ(Run(chunk), result) << chunk;
}

TEST_F(ScriptStates, NoLibraryReachesTheMachine) {
    for (const char* name : {"io", "ffi", "os.execute", "os.remove", "os.getenv", "os.exit", "package.loadlib", "string.dump",
                             "debug.getregistry", "debug.sethook", "debug.setupvalue", "jit.util", "newproxy"})
        EXPECT_TRUE(State->Find(name).IsNil()) << name;
    EXPECT_EQ(Run("return tostring(load('return 2LL + 1')())"), "3LL");  // works, though LuaJIT needs ffi for it, which scripts don't have
    for (const char* module : {"io", "ffi", "jit.util", "jit.opt", "socket.unix"})
        EXPECT_THAT(Run(std::string("return require '") + module + "'"), testing::HasSubstr("not found")) << module;
}

TEST_F(ScriptStates, SocketsReachNoOtherFilesOrMemory) {
    const std::pair<const char*, const char*> sockets[] = {
        {"return socket.tcp().setfd", ""},
        {"return getmetatable(socket.tcp()).__index", ""},
        {"return socket.skip(-20)", "(index out of range)"},  // unchecked, it would return values of native code
        {"return socket.select({{getfd = function() return 2^31 end}})", "only sockets can be selected"},
        {"return #socket.select(nil, {socket.udp4()}, 0) .. socket.skip(1, 2, 3)", "03"},
    };
    for (const auto& [call, answer] : sockets)
        EXPECT_THAT(Run(std::string("local socket = require 'socket.core' ") + call), testing::EndsWith(answer)) << call;
}

TEST_F(ScriptStates, NativeFunctionsAndMetatablesStayAsTheyAre) {
    EXPECT_EQ(Run("return debug.getinfo(1, 'f').func"), "");
    for (const char* value : {"Curve.New()", "Curve.New().Keys", "Curve", "print", "require('lpeg').P(1)", "require('socket.core').tcp()"})
        EXPECT_EQ(Run(std::string("local value = ") + value + " local shown = getmetatable(value) " +
                      "shown.__tostring = function() return 'other' end " +
                      "return tostring(value) == 'other' or pcall(setmetatable, value, {}) or shown.__gc"),
                  "")
            << value;
    EXPECT_EQ(Run("local own = rawget rawget = function() called = true end "
                  "pcall(function() return nothing.at end) rawget = own return called"),
              "");
}

TEST_F(ScriptStates, TooLongTextsAreRefused) {
    EXPECT_THAT(Run("return ('x'):rep(2^28)"), testing::HasSubstr("not enough memory"));
    EXPECT_THROW(State->Globals().Set("long", std::string(1 << 27, 'x')), ScriptError);
}

TEST_F(ScriptStates, PatternsOverflowNeitherNumbersNorTheStack) {
    // lpeg counts the parts of a pattern in an int, and walks through them recursively.
    for (const char* pattern : {"lpeg.P(-2^31)", "lpeg.P{-2^31}", "lpeg.P'ab'^(2^30)", "lpeg.P'ab'^'1073741824'", "lpeg.P'a'^-1000000"})
        EXPECT_THAT(Run(std::string("local lpeg = require 'lpeg' return lpeg.match(") + pattern + ", 'a')"),
                    testing::HasSubstr("pattern too large"))
            << pattern;
    EXPECT_THAT(Run("local lpeg = require 'lpeg' lpeg.setmaxstack(2e7) "
                    "return lpeg.P{lpeg.Cs('(' * lpeg.V(1)^-1)}:match(('('):rep(1e6))"),
                testing::HasSubstr("stack overflow"));
    EXPECT_THAT(Run("local lpeg = require 'lpeg' local rule = lpeg.V(1) for i = 1, 8000 do rule = (rule + '') * 'a' end lpeg.P{rule}"),
                testing::HasSubstr("pattern too large"));
    EXPECT_THAT(Run("local lpeg = require 'lpeg' lpeg.P(setmetatable({'S'}, {__index = function() return lpeg.V('S') end}))"),
                testing::HasSubstr("pattern too large"));
    EXPECT_THAT(Run("local rules = {} for i = 1, 60 do rules = {rules, rules} end return require 'lpeg'.P(rules)"),
                testing::HasSubstr("pattern too large"));
    // In lpeg's own `#p`, values that a function in p returns could crash the program. Here, `#p` drops them.
    EXPECT_EQ(Run("local lpeg = require 'lpeg' local two = lpeg.Cmt('a', function() return true, 1, 2 end) "
                  "return lpeg.match(#two * lpeg.C('ab') * #-lpeg.P(1), 'ab')"),
              "ab");
    EXPECT_EQ(Run("local lpeg = require 'lpeg' return lpeg.match(#lpeg.Cmt('a', function() return true, 1 end) * 1, 'a')"), "2");
    EXPECT_THAT(Run("local lpeg = require 'lpeg' return lpeg.match({lpeg.C{'b' * lpeg.V(1) + 1}^0 * lpeg.V(1)}, 'b')"),
                testing::HasSubstr("left recursive"));
}

TEST_F(ScriptStates, JsonOverflowsNoNumbers) {
    // cjson alone would end the program as soon as it has written more bytes than an int can count.
    EXPECT_THAT(Run("local long, list = ('x'):rep(2^26), {} for i = 1, 32 do list[i] = long end return require 'cjson'.new().encode(list)"),
                testing::HasSubstr("too large or too deep"));
    EXPECT_EQ(Run("local json = require 'cjson.safe' json.encode_sparse_array(false, 0) "
                  "return json.encode{[3] = 1} .. select(2, json.encode{[2^31 - 1] = 1})"),
              "[null,null,1]too large or too deep for JSON");
}

TEST_F(ScriptStates, HugeNamesAndListsAreRefused) {
    // Errors suggest the member with the most similar name. For a name with millions of letters, comparing would take too long.
    EXPECT_THAT(Run("return SceneObject[('x'):rep(2^24)]"), testing::HasSubstr("has no member"));
    // The length of a table with gaps may be in the millions, although it has only a few elements.
    EXPECT_EQ(Run("local code = 'local x = ... return {' for i = 0, 28 do code = code .. '[2^' .. i .. '] = x,' end "
                  "local list = loadstring(code .. '}')(SceneObject.New('x')) "
                  "return #list .. select(2, pcall(Cross.CountObjects, list))"),
              "268435456more than 1000 elements of a list are missing");
}

TEST_F(ScriptStates, ScriptsAreNotCompiledToMachineCode) {
    // LuaJIT's just-in-time compiler is off, since scripts could write outside of their tables with it. Compiled, `first` would
    // return 7 in place of 1. The last chunk puts an empty table in place of a long one while a loop writes to it: code that doesn't
    // check the index anew would write beyond the empty table.
    EXPECT_EQ(Run("return tostring(jit.status())"), "false");
    EXPECT_EQ(Run("local function first(a, ...) for i = 1, 4 do a = i end return (...) end "
                  "local sum = 0 for _ = 1, 500 do sum = sum + first(0, 1, 7) end return sum"),
              "500");
    EXPECT_EQ(Run("local long = {} for i = 1, 5000 do long[i] = 1 end "
                  "for _ = 1, 200 do local list = long for i = 1, 2000 do list[i] = 7.5 list = {} end end return #long"),
              "5000");
}

TEST_F(ScriptStates, CoroutinesOverflowNoStack) {
    // Lua limits the depth of calls in each coroutine, but not how many coroutines run one another: together, they need too much stack.
    EXPECT_THAT(Run("local function down(n, last) if n == 0 then return last() end "
                    "return (('x'):gsub('x', function() down(n - 1, last) end)) end "
                    "local function go() coroutine.wrap(function() down(3000, go) end)() end go()"),
                testing::HasSubstr("stack overflow"));
    // The stack of a coroutine may have no room for the values that coroutine.resume passes.
    EXPECT_EQ(Run("local function down(n) if n == 0 then return coroutine.yield() end return (down(n - 1)) end "
                  "local thread = coroutine.create(down) coroutine.resume(thread, 21800) "
                  "for _ = 1, 2000 do pcall(coroutine.resume, thread, unpack({}, 1, 7900)) end return 'goes on'"),
              "goes on");
    // The stack may overflow once more in the error handler.
    EXPECT_EQ(Run(R"(local operators = {}
        local a, b = setmetatable({}, operators), setmetatable({}, operators)
        local function add() local _, _ add(a, b) end
        operators.__add = add
        local function begin() local _ = a + b end
        local function handle()
            pcall(error)
            local _, _, _, _, _, _, _, _, _, _, _, _, _, _
            begin()
        end
        coroutine.resume(coroutine.create(function() xpcall(error, handle) end))
        return 'goes on')"),
              "goes on");
}

TEST_F(ScriptStates, WeakTablesGiveNothingThatIsFreed) {
    // Through a table with weak keys, scripts can still reach userdata whose __gc has run already, or runs next. What these refer to may
    // be freed, too.
    const std::string weak = "local lpeg, weak = require 'lpeg', setmetatable({}, {__mode = 'k'}) ";
    EXPECT_EQ(Run(weak + "weak[lpeg.P(1) / require 'cjson'.new().encode] = 1 collectgarbage() return next(weak):match('a')"), "\"a\"");
    EXPECT_EQ(Run(weak + "weak[lpeg.P(1) / Cross.Count] = 1 collectgarbage() return next(weak):match('a')"), "2");
    EXPECT_EQ(Run(weak + R"(local latest, texts, free = setmetatable({}, {__mode = 'v'}), {}
        local function use() if free then free() end return true end
        local function make()
            local pattern = lpeg.Cmt(1, use) * 'b' * lpeg.C('c')
            pattern:match('abc')
            weak[pattern], latest[1] = 1, pattern
        end
        for _ = 1, 20 do make() end
        while latest[1] do collectgarbage('step') end
        function free()
            collectgarbage()
            for i = 1, 300 do texts[i] = ('\255'):rep(i) .. i end
        end
        return next(weak):match('abc'))"),
              "c");
}

TEST_F(ScriptStates, LoadTakesOnlySourceTextAndOverflowsNoStack) {
    // Compiled chunks are refused, whether they come as a string or from a function. '\27LJ' is how they begin.
    for (const char* load :
         {"load('\\27LJ')", "loadstring('\\27LJ', 'x', 'b')", "load(function() local part = bytes bytes = nil return part end, 'x', 'b')"})
        EXPECT_THAT(Run(std::string("bytes = '\\27LJ' return select(2, ") + load + ")"), testing::HasSubstr("attempt to load")) << load;
    EXPECT_THAT(Run("local function go() local code = 'return ' .. ('function() return '):rep(90) "
                    "return assert(load(function() local part = code code = code and go() return part end)) end go()"),
                testing::HasSubstr("stack overflow"));
}

TEST_F(ScriptStates, ScriptsLoadTextsAndTellTheTime) {
    EXPECT_EQ(Run("return load('return x + ...', 'x', 't', {x = 1})(2) + loadstring('return 4')()"), "7");
    EXPECT_EQ(Run("return os.date('!%Y', os.time{year = 2024, month = 6, day = 1}) .. type(os.clock())"), "2024number");
    WallClock::StartAt("2024-03-09T15:07:42");
    EXPECT_EQ(
        Run("return os.date('%Y-%m-%d %H:%M') .. os.date('*t').day .. os.date(nil, 86400):sub(-2) .. (os.time() - os.time(os.date('*t')))"),
        "2024-03-09 15:079700");
}

// Native code also passes values to scripts while no script is running. Without memory for a value, native code gets a ScriptError then,
// in place of the Lua library's own error, which would end the program.
TEST_F(ScriptStates, WithoutMemoryForAValueNativeCodeGetsAnError) {
    if (GTEST_FLAG_GET(catch_exceptions)) {  // GoogleTest would catch that error: another process runs this test with catch_exceptions off
        const std::string program = std::filesystem::read_symlink("/proc/self/exe");
        const std::string test = testing::UnitTest::GetInstance()->current_test_info()->name();
        EXPECT_EQ(std::system((Quoted(program) + " --gtest_catch_exceptions=0 --gtest_filter='*." + test + "' >&2").c_str()), 0);
        return;
    }
    const auto take = State->Find("tostring").As<ScriptFunction>();
    lua_State* const state = ScriptCore::Current->Main;
    void* data;
    static const lua_Alloc allocate = lua_getallocf(state, &data);
    lua_setallocf(
        state,
        [](void* data, void* block, std::size_t size, std::size_t wanted) {
            return wanted > size ? nullptr : allocate(data, block, size, wanted);
        },
        data);
    Attempt([&] { take(std::string(100'000, 'x')); });
    Attempt([&] { State->Globals().Get<ScriptValue>("x"); });
    EXPECT_EQ(Logged.size(), 2u);
    EXPECT_EQ(Logged.back().Text, "not enough memory");
    lua_setallocf(state, allocate, data);
    EXPECT_EQ(Run("return 1"), "1");
    EXPECT_FALSE(ScriptCore::Running());
}

// Base scripts are downloaded, too, so they can't be trusted.
TEST_F(ScriptStates, BaseScriptsCantMakeTextsPassForVectors) {
    TextLoader loader;
    loader.Files = {
        {"Bridge/Vectors", ""}, {"Bridge/Values", ""}, {"Bridge/Events", ""}, {"Bridge/Routines", "Vector3 = getmetatable('')"}};
    ScriptLoader::SetCurrent(&loader);
    State->Start();
    EXPECT_THAT(
        Run("return VectorMath.TextOfRay(setmetatable({Origin = 'text', Direction = 'text'}, Ray))"), testing::HasSubstr("must be a Ray"));
}

TEST_F(ScriptStates, DebugIsATableOfTheScripts) {
    State->DoString("Debug.LogError(debug.traceback())");
    State->DoString("Debug.LogWarning(5) print('a', nil, 1.5)");
    ASSERT_EQ(Logged.size(), 3u);
    EXPECT_EQ(Logged[0].Kind, Log::Level::Error);
    EXPECT_THAT(Logged[0].Text, testing::StartsWith("stack traceback:"));
    EXPECT_EQ(Logged[1].Text, "5");
    EXPECT_EQ(Logged[2].Text, "a\tnil\t1.5");
}
