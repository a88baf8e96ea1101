/*
 * Gives each test a started Lua state and records the log from before that state exists until
 * after it is gone. Run wraps a chunk in a global Lua function and calls it.
 */
#include "tests/script/ScriptFixture.h"

#include "engine/base/Text.h"
#include "engine/object/Class.h"
#include "tests/Folders.h"

ScriptFixture::ScriptFixture() {
    m_Listener = Log::AddListener([this](const Log::Entry& entry) { Logged.push_back(entry); });
    ClassInfo::DescribeAll();
    State = std::make_unique<ScriptState>();
    State->AddSearchPath(SourceFolder + "/engine/script/lua");
    for (const char* module : {"pb", "lpeg", "bit", "socket.core", "protobuf.c", "cjson", "cjson.safe"})
        State->OpenModule(module);
    State->RegisterClasses();
    State->Start();
}

ScriptFixture::~ScriptFixture() {
    State = nullptr;
    Log::RemoveListener(m_Listener);
}

std::string ScriptFixture::Run(const std::string& chunk) {
    try {
        // The line break keeps a Lua comment at the end of the chunk from swallowing `end`.
        State->DoString("function Chunk() " + chunk + "\nend", "test");
        return ToText(State->Find("Chunk").As<ScriptFunction>().Call<ScriptValue>());
    } catch (const ScriptError& error) {
        return error.what();
    }
}
