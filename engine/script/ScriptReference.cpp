/*
 * Lets native code keep Lua values and call into scripts. Copies of a ScriptReference share one
 * Hold, which owns a place in the Lua registry until it is released or the last copy goes. Calls
 * pass through Bind::Calling: its constructor pushes the error handler and what to call, Run makes
 * the protected call, Result reads what came back, and the destructor restores the stack and the
 * active core. The functions and tables below are built on these two.
 */
#include "engine/script/ScriptReference.h"

#include "engine/base/FreedLater.h"
#include "engine/base/Stack.h"
#include "engine/log/ScriptError.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptValue.h"

#include <lua.hpp>

#include <stdexcept>

// Shared by all copies of a reference, so releasing through one of them empties the others, too.
struct ScriptReference::Hold {
    ScriptCore* Core;
    int Place;  // in the state's registry; LUA_NOREF once released
    int Holders;

    bool IsLive() const { return Place != LUA_NOREF && Core->Open; }
    void Release() {
        // Once freed, the registry can give the same place to another value. That is why Place is
        // forgotten at once, which also makes a second release do nothing.
        if (Place != LUA_NOREF && Core->Main)
            luaL_unref(Core->Main, LUA_REGISTRYINDEX, Place);
        Place = LUA_NOREF;
    }
};

ScriptReference::ScriptReference(lua_State* state, int index) {
    // Nil gets no Hold, so a reference to nil and an empty one are the same.
    if (lua_isnoneornil(state, index))
        return;
    lua_pushvalue(state, index);
    m_Hold = new Hold{ScriptCore::Active, luaL_ref(state, LUA_REGISTRYINDEX), 1};
    m_Hold->Core->AddUse();
}

ScriptReference::ScriptReference(const ScriptReference& other) : m_Hold(other.m_Hold) {
    if (m_Hold)
        ++m_Hold->Holders;
}

ScriptReference::~ScriptReference() {
    if (!m_Hold || --m_Hold->Holders > 0)
        return;
    // The order matters: releasing still needs the core, and EndUse gives up this Hold's claim to
    // it.
    m_Hold->Release();
    m_Hold->Core->EndUse();
    delete m_Hold;
}

ScriptReference::operator bool() const { return m_Hold && m_Hold->IsLive(); }

void ScriptReference::Release() {
    if (m_Hold)
        m_Hold->Release();
}

// Gives this reference a place of its own for the same value, so that releasing the former copies
// no longer affects it.
void ScriptReference::HoldAnew() {
    if (!*this)
        return;
    ScriptCore& core = *m_Hold->Core;
    lua_checkstack(core.Thread, 1);
    Push(core.Thread);
    // The new use begins before the old Hold is given up below. Otherwise, the core's last use
    // could end in between.
    core.AddUse();
    auto* const hold = new Hold{&core, luaL_ref(core.Thread, LUA_REGISTRYINDEX), 1};
    *this = {};
    m_Hold = hold;
}

void ScriptReference::Push(lua_State* state) const {
    // `state` may belong to a closed state whose scripts still run. In its registry, Place stands for something else.
    const auto registryOf = [](lua_State* any) { return lua_topointer(any, LUA_REGISTRYINDEX); };
    // Coroutines have stacks of their own but share their state's registry, so comparing the
    // registries tells whether both belong to the same state.
    if (*this && registryOf(state) == registryOf(m_Hold->Core->Main))
        lua_rawgeti(state, LUA_REGISTRYINDEX, m_Hold->Place);
    else
        lua_pushnil(state);
}

// References that are empty, released or of a closed state all equal each other. Two Holds can
// stand for the same value, so live ones are compared by value, without calling __eq.
bool ScriptReference::operator==(const ScriptReference& other) const {
    if (!*this || !other)
        return !*this && !other;
    if (m_Hold == other.m_Hold)
        return true;
    if (m_Hold->Core != other.m_Hold->Core)
        return false;
    lua_State* state = m_Hold->Core->Thread;
    lua_checkstack(state, 2);
    Push(state);
    other.Push(state);
    const bool same = lua_rawequal(state, -1, -2);
    lua_pop(state, 2);
    return same;
}

namespace Bind {

namespace {

// This and the next three run inside Run's lua_pcall, because metamethods may raise errors. The
// target is argument 1 in each of them.
int GetField(lua_State* state) {
    lua_gettable(state, 1);
    return 1;
}
int SetField(lua_State* state) {
    lua_settable(state, 1);
    return 0;
}
int GetText(lua_State* state) {
    // Falls back to the type's name, such as "table", if there is no __tostring or if it returns
    // neither a string nor a number.
    if (!luaL_callmeta(state, 1, "__tostring") || !lua_tostring(state, -1))
        lua_pushstring(state, luaL_typename(state, 1));
    return 1;
}
int GetLength(lua_State* state) {
    lua_pushnumber(state, static_cast<double>(lua_objlen(state, 1)));
    return 1;
}

}  // namespace

void Calling::Begin(ScriptCore& core) {
    lua_State* const state = core.Thread;
    // Native code that catches the ScriptError of a stack overflow goes on to its next callback. If each level of an endless
    // recursion makes two calls, their number doubles with each level. So after this many overflows, all calls fail until the
    // outermost one is over.
    constexpr int MostOverflows = 100;
    if (core.Depth == 0)
        core.Overflows = 0;
    // Checked before m_State is set. If this throws, the destructor finds no state and undoes
    // nothing.
    if (core.Overflows >= MostOverflows || !lua_checkstack(state, 40) || !HasStack()) {
        ++core.Overflows;
        throw ScriptError("stack overflow: scripts and native code call each other without end");
    }
    m_Core = &core;
    m_State = state;
    m_Outer = ScriptCore::Running();
    ScriptCore::Active = &core;
    m_Bottom = lua_gettop(state);
    core.AddUse();
    ++core.Depth;
    // The handler lies at m_Bottom + 1, where Run expects it. The function and its arguments go on
    // top of it.
    lua_rawgeti(state, LUA_REGISTRYINDEX, core.ErrorHandler);
}

// Lua may have no memory left for what these two constructors push. They delegate to another one, so that the object
// counts as complete then, and its destructor ends the call.
Calling::Calling(const ScriptReference& target, What what) : Calling() {
    if (!target)
        return;
    Begin(*target.m_Hold->Core);
    // In the order of What, whose value is the index. For Function there is no helper, since the
    // target itself is called.
    constexpr lua_CFunction Accesses[] = {nullptr, GetField, SetField, GetLength, GetText};
    // The helper goes below the target, which thereby becomes its first argument. Length and Text
    // therefore run with one argument.
    if (what != What::Function)
        lua_pushcfunction(m_State, Accesses[static_cast<int>(what)]);
    target.Push(m_State);
}

Calling::Calling(ScriptCore& core, int (*function)(lua_State*)) : Calling() {
    Begin(core);
    lua_pushcfunction(m_State, function);
}

Calling::~Calling() {
    if (!m_State)
        return;
    lua_settop(m_State, m_Bottom);
    // Only the end of the outermost call may tear down a core that was closed meanwhile, since the
    // outer levels still use its Lua state.
    if (--m_Core->Depth == 0) {
        m_Core->FreeDropped();
        if (!m_Core->Open)
            m_Core->TearDown();
    }
    ScriptCore::Active = m_Outer ? m_Outer : ScriptCore::Current;
    // Comes last, because m_Core is needed up to here.
    m_Core->EndUse();
}

void Calling::Run(int arguments, int results) {
    const FreedLater freedLater;
    lua_State* const thread = m_Core->Thread;
    const int status = lua_pcall(m_State, arguments, results, m_Bottom + 1);
    // Scripts may have switched to another thread during the call, and an error may have kept them
    // from switching back.
    m_Core->Thread = thread;
    if (status == 0)
        return;
    std::size_t length = 0;
    const char* text = lua_tolstring(m_State, -1, &length);
    // An error value can be any Lua value. One that is neither a string nor a number has no text
    // here. The stored stack is moved out, so that a later error doesn't show it again.
    throw ScriptError(text ? std::string(text, length) : "unknown error", std::exchange(m_Core->ErrorStack, {}));
}

// The error handler takes up one slot. With m_Bottom at 5, it lies at 6. Two results lie at 7 and
// 8, and 8 - 5 - 1 gives 2.
int Calling::ResultCount() const { return lua_gettop(m_State) - m_Bottom - 1; }

Argument Calling::Result(int number, const ValueType& type) const {
    Argument argument;
    const int index = m_Bottom + 1 + number;
    // A missing result is no error: it is marked as such, and the conversion decides what it
    // becomes.
    if (lua_isnoneornil(m_State, index)) {
        argument.State = m_State;
        argument.Index = index;
        argument.IsMissing = true;
    } else if (!Read(m_State, index, type, argument)) {
        throw ScriptError("a script function returned " + Received(m_State, index) + " in place of " + Expected(type));
    }
    return argument;
}

}  // namespace Bind

std::vector<ScriptValue> ScriptFunction::CallWith(const std::vector<ScriptValue>& arguments) const {
    std::vector<ScriptValue> results;
    Bind::Calling call(*this);
    // A released function or one of a closed state isn't called and gives no results.
    if (!call)
        return results;
    if (!lua_checkstack(call.State(), static_cast<int>(arguments.size()) + 8))
        throw ScriptError("too many arguments");
    for (const ScriptValue& argument : arguments)
        Bind::Push(call.State(), argument);
    call.Run(static_cast<int>(arguments.size()), LUA_MULTRET);
    for (int i = 1; i <= call.ResultCount(); ++i)
        results.push_back(Bind::Convert<ScriptValue>::Take(call.Result(i, Bind::Convert<ScriptValue>::Type)));
    return results;
}

// References to the same table give the same pointer, even if their Holds differ. It doesn't keep
// the value alive.
const void* ScriptReference::Identity() const {
    if (!*this)
        return nullptr;
    lua_State* const state = m_Hold->Core->Thread;
    lua_checkstack(state, 1);
    Push(state);
    const void* const identity = lua_topointer(state, -1);
    lua_pop(state, 1);
    return identity;
}

std::string ScriptReference::TextForm() const {
    Bind::Calling access(*this, Bind::Calling::What::Text);
    if (!access)
        return "nil";
    access.Run(1, 1);
    return Bind::Convert<std::string>::Take(access.Result(1, Bind::Convert<std::string>::Type));
}

ScriptTable ScriptTable::Create() {
    if (!ScriptCore::Active)
        return {};
    lua_State* const state = ScriptCore::Active->Thread;
    lua_newtable(state);
    // The reference must take hold of the table before the stack lets go of it, or Lua could
    // collect it.
    const ScriptTable table(state, -1);
    lua_pop(state, 1);
    return table;
}

int ScriptTable::Length() const {
    Bind::Calling access(*this, Bind::Calling::What::Length);
    if (!access)
        return 0;
    access.Run(1, 1);
    return static_cast<int>(access.Result(1, Bind::Convert<int>::Type).Integer);
}

// Copies the pairs in Lua's order, which isn't fixed, without calling metamethods. The caller can
// then change the table while going through the result.
std::vector<std::pair<ScriptValue, ScriptValue>> ScriptTable::Entries() const {
    std::vector<std::pair<ScriptValue, ScriptValue>> entries;
    if (!*this)
        return entries;
    lua_State* const state = m_Hold->Core->Thread;
    lua_checkstack(state, 4);
    Push(state);
    const int table = lua_gettop(state);
    const auto valueAt = [state](int index) { return Bind::Convert<ScriptValue>::Take({.State = state, .Index = index}); };
    // The key stays on the stack for lua_next, with the value above it. The pop removes just the
    // value.
    for (lua_pushnil(state); lua_next(state, table); lua_pop(state, 1))
        entries.emplace_back(valueAt(table + 1), valueAt(table + 2));
    lua_pop(state, 1);
    return entries;
}
