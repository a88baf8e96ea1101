#pragma once

#include "engine/script/Bind.h"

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
    int Uses = 1;

    // Registry places of weak tables: instances by identity, records by address, functions that stand for callbacks.
    int Objects = 0;
    int Records = 0;
    int Callbacks = 0;
    int ErrorHandler = 0;
    int DescribeClass = 0;
    int DescribeEnumeration = 0;
    int Common = 0;               // what all instances can do, and the metatable of destroyed ones
    int Destroyed = 0;
    static constexpr int ShapeCount = static_cast<int>(Bind::Shape::LayerMask) + 1;
    const void* ShapeTables[ShapeCount] = {};
    int Shapes[ShapeCount] = {};
    std::unordered_map<const ClassInfo*, ClassPart> Classes;
    std::vector<std::unique_ptr<struct FunctionSet>> Functions;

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

// What stands behind a script's object: a reference to an engine object, a shared record, or a list.
struct ScriptBox {
    static const char Mark;

    const void* Magic;
    const ClassInfo* Type;       // none: a list
    std::uint32_t Slot;
    int Id;                      // of an engine object, else 0
    Object* Kept;                // one that nobody else answers for
    void* Record;
    std::shared_ptr<void> Owner;
    const Bind::ValueType* ListType;

    // None when the value there is anything else.
    static ScriptBox* At(lua_State* state, int index);
    Object* Target() const { return ObjectTable::Find(Slot, Id); }
};

namespace Bind {

// How error texts name the class.
const std::string& LabelOf(const ClassInfo& type);

// Reads one argument. False when it doesn't fit.
bool Read(lua_State* state, int index, const ValueType& type, Argument& argument);
// An integer of so many bytes, the same way.
bool ReadInteger(double number, int size, std::int64_t& value);
// For choosing among several functions: by the kind of value alone.
enum class Fit { No, Anything, Exactly };
Fit FitOf(lua_State* state, int index, const ValueType& type);
std::string Expected(const ValueType& type);
std::string Received(lua_State* state, int index);

// The function that scripts call for all native ones. Its upvalue is a FunctionSet, as that of those below.
int CallNative(lua_State* state);
// What reads or writes a variable; none when it can't be done.
int (*GetterOf(const ScriptMember& member))(lua_State*);
int (*SetterOf(const ScriptMember& member))(lua_State*);

// Runs native code for a script and turns what it throws into a script error with the same text.
int Guarded(lua_State* state, int (*function)(lua_State*));

}  // namespace Bind

// All forms of one function of a class, or one variable.
struct FunctionSet {
    const ClassInfo* Class = nullptr;
    std::vector<const ScriptMember*> Forms;
    const ScriptMember* Only = nullptr;  // the one form, when it takes exactly one number of arguments
    bool OneErrorText = false;
    bool IsConstructor = false;
    bool OfObject = false;

    const std::string& Name() const { return Forms.front()->Name; }
};
