#pragma once

#include "engine/script/ScriptCalls.h"

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct lua_State;
class ScriptLoader;

// What the files of this folder share: one script state from the inside. Lives until nobody refers to it, while the
// state itself may be closed long before.
struct ScriptCore {
    // One class as scripts see it; numbers are places in the state's registry.
    struct ClassPart {
        int Metatable = 0;   // of its instances
        int ClassTable = 0;  // the class itself, which also is its type value
    };

    lua_State* Main = nullptr;
    lua_State* Thread = nullptr;  // where scripts run now, or would run next
    bool Open = true;             // false from Close on, even if scripts are still running
    int Depth = 0;                // calls into the scripts under way
    int Overflows = 0;            // of the stack, during these
    int Uses = 1;

    // Registry places of weak tables: instances by identity, records by address, functions that stand for callbacks.
    int Objects = 0;
    int Records = 0;
    int Callbacks = 0;
    int ErrorHandler = 0;
    int DescribeClass = 0;
    int DescribeEnumeration = 0;
    int Values = 0;               // by name: the tables that vectors and their like have as metatables
    int Common = 0;               // what all instances can do, and the metatable of destroyed ones
    int Destroyed = 0;
    static constexpr int ShapeCount = static_cast<int>(Bind::Shape::Plane) + 1;
    const void* ShapeTables[ShapeCount] = {};
    int Shapes[ShapeCount] = {};
    std::unordered_map<const ClassInfo*, ClassPart> Classes;
    std::vector<std::unique_ptr<FunctionSet>> Functions;

    std::string ErrorStack;       // of the latest error that reached native code
    std::string InnerStack;       // of the latest error that went through native code, and its text
    std::string InnerText;

    // What scripts no longer hold. Freed only between calls, since destructors may call scripts.
    std::vector<std::shared_ptr<void>> DroppedRecords;
    std::vector<Object*> DroppedObjects;

    // The state whose scripts run now, else the open one. They differ when a script closes its state and native code
    // makes a new one before it returns.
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
