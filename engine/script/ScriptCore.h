#pragma once

#include "engine/script/ScriptCalls.h"

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct lua_State;
class ScriptLoader;

// The inner data of one ScriptState, for the files of this folder. Its references are counted (AddUse), so it may exist
// long after the Lua state was closed.
struct ScriptCore {
    // A registered class in Lua. Both numbers are references into the Lua registry.
    struct ClassPart {
        int Metatable = 0;   // of its instances
        int ClassTable = 0;  // the global table that stands for the class; scripts also pass it as a type
    };

    lua_State* Main = nullptr;
    lua_State* Thread = nullptr;  // the Lua thread (coroutine) in which scripts run now, or would be called next
    bool Open = true;             // false from Close on, even if scripts are still running
    int Depth = 0;                // how many calls from native code into scripts are under way, one inside the other
    int Overflows = 0;            // how often the stack has overflowed since the outermost of these calls began
    int Uses = 1;

    // References into the Lua registry. The first three are tables with weak values: objects by Id, records and lists
    // by address, and the functions that stand for native callbacks.
    int Objects = 0;
    int Records = 0;
    int Callbacks = 0;
    int ErrorHandler = 0;
    int DescribeClass = 0;
    int DescribeEnumeration = 0;
    int Values = 0;               // a table with the metatables of Vector3 and the like, by class name
    int Common = 0;               // a table with the functions that all instances have
    int Destroyed = 0;            // the metatable of destroyed objects
    static constexpr int ShapeCount = static_cast<int>(Bind::Shape::Plane) + 1;
    const void* ShapeTables[ShapeCount] = {};
    int Shapes[ShapeCount] = {};
    std::unordered_map<const ClassInfo*, ClassPart> Classes;
    std::vector<std::unique_ptr<FunctionSet>> Functions;

    std::string ErrorStack;       // the stack trace of the latest error that reached native code
    std::string InnerStack;       // the stack trace of the latest error that passed through native code to a script
    std::string InnerText;        // the text of the error of InnerStack

    // Records and objects that a ScriptBox no longer holds. They are released when no call into scripts is under way, since
    // their destructors may call scripts.
    std::vector<std::shared_ptr<void>> DroppedRecords;
    std::vector<Object*> DroppedObjects;

    // Active is the state whose scripts run now or, if none do, the open one, which is Current. They can differ
    // when a script closes its own state, until the outermost call into that state has returned: Current is then null, or a
    // new state.
    static ScriptCore* Active;
    static ScriptCore* Current;
    static ScriptCore* Running() { return Active && Active->Depth > 0 ? Active : nullptr; }

    void AddUse() { ++Uses; }
    void EndUse() {
        if (--Uses == 0)
            delete this;
    }
    void FreeDropped();
    void TearDown();
};
