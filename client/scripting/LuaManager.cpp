/*
 * Runs the life of the game's script state. InitStart closes what is running, prepares a new state
 * and runs its Main, and only then lets ScriptBeat begin. Close takes this down again and may be
 * called at any time, also by a script that is running. Calls into the scripts therefore hold a
 * shared pointer to the state until they return.
 */
#include "client/scripting/LuaManager.h"

#include "client/framework/AppFacade.h"
#include "client/scripting/ClientConstBuilder.h"
#include "client/scripting/LuaLoader.h"
#include "client/scripting/Util.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/script/ScriptBeat.h"

LuaManager* LuaManager::Instance() { return AppFacade::Instance().GetManager<LuaManager>("LuaManager"); }

void LuaManager::InitStart() {
    Close();
    // The local pointer keeps this state alive to the end of the method, even if Main calls Close
    // or InitStart and m_State changes.
    const auto state = m_State = std::make_shared<ScriptState>();
    // The loader's constructor makes it the current one, so it has to exist before the first
    // script file is read.
    m_Loader = std::make_unique<LuaLoader>();
    for (const char* module : {"pb", "lpeg", "bit", "socket.core", "protobuf.c", "cjson", "cjson.safe"})
        state->OpenModule(module);
    state->RegisterClasses();
    state->RegisterWaits(*this);
    state->AddSearchPath(Util::DataPath() + "lua");
    state->Start();
    // The flags have to be set first, since "Main.lua" may already check them while it loads.
    state->DoString(ClientConstBuilder::SetClientConst());
    state->DoFile("Main.lua");
    state->Globals().Get<ScriptFunction>("Main")();
    // After a restart, the component that is already on the object is used again.
    m_Beat = GetSceneObject().GetOrAddComponent<ScriptBeat>();
    m_Beat->Begin();
}

void LuaManager::Close() {
    if (m_Beat)
        m_Beat->End();
    m_Beat = nullptr;
    // m_State is emptied before the state closes, so a Close called meanwhile finds nothing left
    // to close. The loader goes last, after the state has closed.
    if (const auto state = std::exchange(m_State, nullptr))
        state->Close();
    m_Loader = nullptr;
}

void LuaManager::OnDestroyed() { Close(); }

// The caller has to hold the result while it uses the state: scripts may call Close meanwhile.
std::shared_ptr<ScriptState> LuaManager::State() const {
    if (!m_State)
        throw ScriptError("The scripts have not been started.");
    return m_State;
}

// The temporary pointer from State lives until the end of the whole statement, so the state
// outlasts a Close called by the file.
void LuaManager::DoFile(std::string_view file) { State()->DoFile(file); }
void LuaManager::Require(std::string_view module) { State()->Require(module); }

void LuaManager::DoString(std::string_view text) {
    if (m_State)
        State()->DoString(text);
}

std::optional<std::vector<ScriptValue>> LuaManager::CallFunction(std::string_view function, const std::vector<ScriptValue>& arguments) {
    return Scripts::CallWith(function, arguments);
}

void LuaManager::LuaGC() {
    // Uses the current state instead of State(), so that without one nothing happens and nothing
    // is thrown.
    if (ScriptState* const state = ScriptState::Current())
        state->CollectGarbage();
}

void LuaManager::AttachProfiler() {
    if (m_Profiler)
        return;
    // The table also marks that a measurement is running: a second call returns early, and
    // DetachProfiler releases it so that a new one can begin.
    m_Profiler = State()->Require("VantorEngine.Profiler").As<ScriptTable>();
    m_Profiler.Call("start");
}

void LuaManager::DetachProfiler() {
    if (!m_Profiler)
        return;
    m_Profiler.Call("stop");
    m_Profiler.Release();
}

const Class<LuaManager> LuaManager::s_Class("VantorFramework.LuaManager", [](Builder<LuaManager>& c) {
    c.Base<Manager>();
    c.Function("InitStart", &LuaManager::InitStart);
    c.Function("DoFile", &LuaManager::DoFile);
    c.Function("Require", &LuaManager::Require);
    c.Function("DoString", &LuaManager::DoString);
    c.Function("CallFunction", &LuaManager::CallFunction, Defaults(std::vector<ScriptValue>()));
    c.Function("LuaGC", &LuaManager::LuaGC);
    c.Function("AttachProfiler", &LuaManager::AttachProfiler);
    c.Function("DetachProfiler", &LuaManager::DetachProfiler);
    c.Function("Close", &LuaManager::Close);
});
