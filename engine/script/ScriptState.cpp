#include "engine/script/ScriptState.h"

#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "engine/script/ErrorHints.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCalls.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ScriptLoader.h"

#include <lua.hpp>

#include <stdexcept>

namespace {

// What the base scripts of the bridge are called, in the order in which they are loaded.
constexpr const char* BaseScripts[] = {"Bridge/Vectors", "Bridge/Values", "Bridge/Events", "Bridge/Routines"};

ScriptState* s_Current = nullptr;

// Turns the error into its text and notes where it happened.
int HandleError(lua_State* state) {
    ScriptCore& core = *ScriptCore::Active;
    if (!lua_isstring(state, 1)) {
        if (!luaL_callmeta(state, 1, "__tostring") || !lua_isstring(state, -1))
            lua_pushfstring(state, "(error object is a %s value)", luaL_typename(state, 1));
        lua_replace(state, 1);
        lua_settop(state, 1);
    }
    luaL_traceback(state, state, nullptr, 1);
    core.ErrorStack = core.InnerText == lua_tostring(state, 1) ? std::exchange(core.InnerStack, {}) : std::string();
    const bool isNew = core.ErrorStack.empty();
    // An error that passed through several native calls has a stack trace for each of them. The innermost ones are enough.
    if (core.ErrorStack.size() < 4000) {
        if (!core.ErrorStack.empty())
            core.ErrorStack += '\n';
        core.ErrorStack += lua_tostring(state, -1);
    }
    if (const std::string hint = isNew ? ErrorHints::About(lua_tostring(state, 1)) : ""; !hint.empty())
        core.ErrorStack = hint + '\n' + core.ErrorStack;
    lua_settop(state, 1);
    return 1;
}

// Pushes the compiled function; or an error text, and returns false. Takes source text only: LuaJIT doesn't verify
// bytecode, so a crafted chunk could read and write any memory of the program.
bool Compile(lua_State* state, std::string_view source, const std::string& name) {
    return luaL_loadbufferx(state, source.data(), source.size(), name.c_str(), "t") == 0;
}

// Like Compile, for what the ScriptLoader has under this name.
bool PushFile(lua_State* state, const std::string& name) {
    const std::optional<std::string> source = ScriptLoader::Current().ReadFile(name);
    if (!source) {
        Bind::PushText(state, "script file '" + name + "' not found");
        return false;
    }
    return Compile(state, *source, "@" + name);
}

// Finds what `require` hasn't loaded yet. Names that differ only in capital letters, or in having "." for "/", may lead
// to the same file. So they give the module that is already loaded, and not a second one with variables of its own.
int SearchModule(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        const std::string name = Replace(luaL_checkstring(state, 1), ".", "/");
        Bind::PushText(state, ToLower(name));
        lua_rawget(state, lua_upvalueindex(1));
        if (!lua_isnil(state, -1) && !lua_rawequal(state, 1, -1)) {
            lua_pushcclosure(
                state,
                [](lua_State* state) -> int {
                    lua_getglobal(state, "require");
                    lua_pushvalue(state, lua_upvalueindex(1));
                    lua_call(state, 1, 1);
                    return 1;
                },
                1);
            return 1;
        }
        if (!PushFile(state, name))
            throw ScriptError(lua_tostring(state, -1));
        Bind::PushText(state, ToLower(name));
        lua_pushvalue(state, 1);
        lua_rawset(state, lua_upvalueindex(1));
        return 1;
    });
}

// `loadfile` and `dofile`.
int LoadFile(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        if (PushFile(state, luaL_checkstring(state, 1)))
            return 1;
        lua_pushnil(state);
        lua_insert(state, -2);
        return 2;
    });
}
int RunFile(lua_State* state) {
    return Bind::Guarded(state, [](lua_State* state) -> int {
        const int bottom = lua_gettop(state);
        if (!PushFile(state, luaL_checkstring(state, 1)))
            throw ScriptError(lua_tostring(state, -1));
        lua_call(state, 0, LUA_MULTRET);
        return lua_gettop(state) - bottom;
    });
}

}  // namespace

ScriptState::ScriptState() {
    if (s_Current)
        throw std::logic_error("There is a script state already.");
    m_Core = new ScriptCore;
    lua_State* const state = m_Core->Main = m_Core->Thread = luaL_newstate();
    if (!state)
        throw std::bad_alloc();
    s_Current = this;
    ScriptCore::Current = m_Core;
    if (!ScriptCore::Running())
        ScriptCore::Active = m_Core;
    OpenScriptLibraries(state);
    // Called for Lua errors while no script runs, as when native code pushes a value and there is no memory for it.
    // Without this, Lua would end the program.
    lua_atpanic(state, [](lua_State* state) -> int { throw ScriptError(lua_tostring(state, -1)); });

    lua_pushcfunction(state, HandleError);
    m_Core->ErrorHandler = luaL_ref(state, LUA_REGISTRYINDEX);
    for (int* const table : {&m_Core->Objects, &m_Core->Records, &m_Core->Callbacks}) {
        lua_newtable(state);
        lua_newtable(state);
        lua_pushliteral(state, "v");
        lua_setfield(state, -2, "__mode");
        lua_setmetatable(state, -2);
        *table = luaL_ref(state, LUA_REGISTRYINDEX);
    }

    lua_newtable(state);
    m_Core->Values = luaL_ref(state, LUA_REGISTRYINDEX);

    // Scripts only come through the ScriptLoader. With Lua's own `require`, `dofile` and `loadfile`, a hostile script
    // could run any Lua file on the disk, and load native libraries.
    lua_getglobal(state, "package");
    lua_createtable(state, 2, 0);
    lua_getfield(state, -2, "loaders");
    lua_rawgeti(state, -1, 1);
    lua_rawseti(state, -3, 1);
    lua_pop(state, 1);
    lua_newtable(state);
    lua_pushcclosure(state, SearchModule, 1);
    lua_rawseti(state, -2, 2);
    lua_setfield(state, -2, "loaders");
    lua_pop(state, 1);
    lua_pushcfunction(state, RunFile);
    lua_setglobal(state, "dofile");
    lua_pushcfunction(state, LoadFile);
    lua_setglobal(state, "loadfile");
}

ScriptState::~ScriptState() {
    Close();
    m_Core->EndUse();
}

ScriptState* ScriptState::Current() { return s_Current; }
bool ScriptState::IsOpen() const { return m_Core->Open; }

void ScriptState::Close() {
    if (!m_Core->Open)
        return;
    m_Core->Open = false;
    s_Current = nullptr;
    ScriptCore::Current = nullptr;
    ScriptLoader::Current().Dispose();
    if (m_Core->Depth == 0)
        m_Core->TearDown();
}

void ScriptState::OpenModule(std::string_view name, Opener open) {
    Protected([&](lua_State* state) {
        lua_getfield(state, LUA_REGISTRYINDEX, "_LOADED");
        lua_pushcfunction(state, open);
        Bind::PushText(state, name);
        lua_call(state, 1, 1);
        if (lua_isnil(state, -1))
            return;  // it has registered itself
        Bind::PushText(state, name);
        lua_insert(state, -2);
        lua_rawset(state, -3);
    });
}

ScriptTable ScriptState::LoadedModules() {
    ScriptTable table;
    if (!IsOpen())
        return table;
    Protected([&](lua_State* state) {
        lua_getfield(state, LUA_REGISTRYINDEX, "_LOADED");
        table = ScriptTable(state, -1);
    });
    return table;
}

ScriptTable ScriptState::Globals() {
    ScriptTable table;
    if (!IsOpen())
        return table;
    Protected([&](lua_State* state) { table = ScriptTable(state, LUA_GLOBALSINDEX); });
    return table;
}

void ScriptState::AddSearchPath(std::string path) { ScriptLoader::Current().AddSearchPath(std::move(path)); }

void ScriptState::Start() {
    for (const char* name : BaseScripts)
        DoFile(name);
    AdoptValues();
}

void ScriptState::DoFile(std::string_view name) {
    ScriptFunction chunk;
    Protected([&](lua_State* state) {
        if (!PushFile(state, std::string(name)))
            throw ScriptError(lua_tostring(state, -1));
        chunk = ScriptFunction(state, -1);
    });
    chunk();
}

void ScriptState::DoString(std::string_view text, std::string_view chunkName) {
    ScriptFunction chunk;
    Protected([&](lua_State* state) {
        if (!Compile(state, text, std::string(chunkName)))
            throw ScriptError(lua_tostring(state, -1));
        chunk = ScriptFunction(state, -1);
    });
    chunk();
}

ScriptValue ScriptState::Require(std::string_view module) { return Globals().Get<ScriptFunction>("require").Call<ScriptValue>(module); }

ScriptValue ScriptState::Find(std::string_view path) {
    ScriptValue found;
    try {
        Protected([&](lua_State* state) {
            lua_pushvalue(state, LUA_GLOBALSINDEX);
            for (std::string_view rest = path;;) {
                const std::size_t dot = rest.find('.');
                if (!lua_istable(state, -1))
                    return;
                Bind::PushText(state, rest.substr(0, dot));
                lua_gettable(state, -2);
                if (dot == std::string_view::npos)
                    break;
                rest.remove_prefix(dot + 1);
            }
            found = Bind::Convert<ScriptValue>::Take({.State = state, .Index = lua_gettop(state)});
        });
    } catch (const ScriptError&) {
        // Some tables raise an error for what they don't have: a registered class does.
    }
    return found;
}

void ScriptState::CollectGarbage() {
    if (!IsOpen())
        return;
    Protected([](lua_State* state) { lua_gc(state, LUA_GCCOLLECT, 0); });
}

void ScriptState::AdoptValues() {
    Protected([this](lua_State* state) {
        for (int shape = 1; shape < ScriptCore::ShapeCount; ++shape) {
            lua_getglobal(state, Bind::NameOf(static_cast<Bind::Shape>(shape)));
            m_Core->ShapeTables[shape] = lua_topointer(state, -1);
            lua_rawgeti(state, LUA_REGISTRYINDEX, m_Core->Values);
            lua_pushvalue(state, -2);
            lua_setfield(state, -2, Bind::NameOf(static_cast<Bind::Shape>(shape)));
            lua_pop(state, 1);
            m_Core->Shapes[shape] = luaL_ref(state, LUA_REGISTRYINDEX);
        }
    });
}

void ScriptState::Protected(const std::function<void(lua_State*)>& code) {
    if (!IsOpen())
        throw ScriptError("the scripts' state is closed");
    Bind::Calling call(*m_Core, [](lua_State* state) {
        return Bind::Guarded(state, [](lua_State* state) -> int {
            const auto& code = *static_cast<const std::function<void(lua_State*)>*>(lua_touserdata(state, 1));
            lua_settop(state, 0);
            code(state);
            return 0;
        });
    });
    lua_pushlightuserdata(call.State(), const_cast<std::function<void(lua_State*)>*>(&code));
    call.Run(1, 0);
}

std::optional<std::vector<ScriptValue>> Scripts::CallWith(std::string_view function, const std::vector<ScriptValue>& arguments) {
    ScriptState* const state = ScriptState::Current();
    if (!state)
        return std::nullopt;
    const ScriptValue found = state->Find(function);
    if (found.GetKind() != ScriptValue::Kind::Function)
        return std::nullopt;
    try {
        return found.As<ScriptFunction>().CallWith(arguments);
    } catch (const ScriptError& error) {
        LogException(error);
        return std::nullopt;
    }
}
