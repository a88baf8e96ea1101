#pragma once

#include "engine/script/Bind.h"

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

struct FunctionSet;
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
    int Values = 0;               // by name: the tables that vectors and their like have as metatables
    int Common = 0;               // what all instances can do, and the metatable of destroyed ones
    int Destroyed = 0;
    static constexpr int ShapeCount = static_cast<int>(Bind::Shape::Plane) + 1;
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
    static const void* const Mark;  // as long as a mark, so that it may be mistaken for a box and read

    const void* Magic;
    const ClassInfo* Type;       // none: a list
    std::uint32_t Slot;
    int Id;                      // of an engine object, else 0
    Object* Kept;                // one that nobody else answers for
    void* Record;
    std::shared_ptr<void> Owner;
    const Bind::ValueType* ListType;

    // None when the value there is anything else, or the memory is another userdata's.
    static ScriptBox* At(lua_State* state, int index);
    static ScriptBox* Of(void* memory);
    Object* Target() const { return ObjectTable::Find(Slot, Id); }
};

namespace Bind {

// How error texts name the class.
const std::string& LabelOf(const ClassInfo& type);

// Reads one argument. False when it doesn't fit.
bool Read(lua_State* state, int index, const ValueType& type, Argument& argument);
// An integer of so many bytes, and an object or record that is there, the same way.
bool ReadInteger(double number, int size, std::int64_t& value);
bool ReadInstance(const ScriptBox* box, const ValueType& type, Argument& argument);
// For choosing among several functions: by the kind of value alone.
enum class Fit { No, Anything, Exactly };
Fit FitOf(lua_State* state, int index, const ValueType& type);
std::string Expected(const ValueType& type);
std::string Received(lua_State* state, int index);

// Vectors and their like, which script code takes apart before a direct call and puts together after it: native code
// would need several times as long.
inline bool ComesAsNumbers(const ValueType& type) { return IsPlain(type.Form) && !type.MayBeMissing; }
int CountOf(Shape shape);                    // of its fields
const char* FieldName(Shape shape, int index);

// What scripts call for all that is native; the upvalue is a FunctionSet. The first one takes whatever a script gives it.
// The others are for a set with one form, or for a plain field: all arguments are there, vectors as their numbers, and a
// vector is left as its numbers too.
int CallNative(lua_State* state);
int CallDirect(lua_State* state);
int ReadField(lua_State* state);
int WriteField(lua_State* state);
// Where a plain field is. None when the object has none.
void* FieldOf(const FunctionSet& set, const ScriptBox* object);

// Runs native code for a script and turns what it throws into a script error with the same text.
int Guarded(lua_State* state, int (*function)(lua_State*));

}  // namespace Bind

// All forms of one function of a class, or one way to a variable.
struct FunctionSet {
    const ClassInfo* Class = nullptr;
    std::string Name;
    std::vector<const Bind::Form*> Forms;
    const Bind::Form* Only = nullptr;        // the one form, when it takes exactly one number of arguments
    const ScriptMember* Variable = nullptr;  // a plain field
    bool OneErrorText = false;
    bool IsConstructor = false;
    bool OfObject = false;
};
