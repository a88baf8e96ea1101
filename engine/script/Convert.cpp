/*
 * Puts native values on the Lua stack and turns script lists into native ones. Plain shapes become
 * new tables, while objects, records and lists become boxes: userdata that refer to the native
 * value. The boxes are also stored in registry tables, objects by Id and the others by address, so
 * that pushing the same thing again can give scripts the same userdata. TakeList goes the other
 * way and copies a table or string, but shares a list that is already in a box.
 */
#include "engine/script/Convert.h"

#include "engine/base/Errors.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptLibraries.h"
#include "engine/script/ShapeFields.h"

#include <lua.hpp>

#include <cstring>
#include <new>
#include <stdexcept>

namespace Bind {

namespace {

// Returns the place after the last float it used, which is how nested shapes share one array. For
// a shape made of two Vector3, the first inner call uses floats 0 to 2 and returns the address of
// float 3, where the second begins.
const float* PushShape(lua_State* state, Shape shape, const float* floats) {
    const ShapeDescription& description = Shapes[static_cast<int>(shape)];
    lua_createtable(state, 0, description.Count);
    for (int i = 0; i < description.Count; ++i) {
        const ShapeField& field = description.Fields[i];
        if (field.Inner == Shape::None)
            lua_pushnumber(state, *floats++);
        else
            floats = PushShape(state, field.Inner, floats);
        lua_setfield(state, -2, field.Name);
    }
    lua_rawgeti(state, LUA_REGISTRYINDEX, ScriptCore::Active->Shapes[static_cast<int>(shape)]);
    if (!lua_istable(state, -1)) {  // a hostile base script may have put anything here, and lua_setmetatable doesn't check it
        lua_pop(state, 1);
        lua_pushnil(state);
    }
    // Takes the metatable or nil off the stack, so that the new table is on top again, where the
    // caller's lua_setfield expects it.
    lua_setmetatable(state, -2);
    return floats;
}

// The class must be registered in this state, as the result of find is used unchecked: callers
// pass what KnownClass gave them, or null for a list.
ScriptBox* PushBox(lua_State* state, const ClassInfo* type) {
    void* const memory = lua_newuserdata(state, sizeof(ScriptBox));
    auto* const box = new (memory) ScriptBox{.Magic = &ScriptBox::Mark, .Type = type};
    // The metatable comes last: from then on, its __gc may be called, which reads the box.
    const auto part = ScriptCore::Active->Classes.find(type);
    lua_rawgeti(state, LUA_REGISTRYINDEX, part->second.Metatable);
    lua_setmetatable(state, -2);
    return box;
}

// The class itself, or else its nearest base that is registered in this state.
const ClassInfo& KnownClass(const ClassInfo& type) {
    for (const ClassInfo* known = &type; known; known = known->Base)
        if (ScriptCore::Active->Classes.contains(known))
            return *known;
    throw std::logic_error("Class " + type.Name + " is not known to scripts.");
}

}  // namespace

const char* NameOf(Shape shape) { return Shapes[static_cast<int>(shape)].Name; }

void PushNil(lua_State* state) { lua_pushnil(state); }
void PushBool(lua_State* state, bool value) { lua_pushboolean(state, value); }
void PushNumber(lua_State* state, double value) { lua_pushnumber(state, value); }
void PushText(lua_State* state, std::string_view text) {
    // Lua's own error for such a text would only say that there is not enough memory.
    if (text.size() > LongestBlock - 100)
        throw ScriptError("a text of " + std::to_string(text.size()) + " bytes is too long for scripts");
    // Passes the length along, so zero bytes in the text are kept. PushCallback needs this for its
    // binary keys.
    lua_pushlstring(state, text.data(), text.size());
}
void PushFloats(lua_State* state, Shape shape, const float* floats) { PushShape(state, shape, floats); }
int PushNumbers(lua_State* state, const float* floats, int count) {
    for (int i = 0; i < count; ++i)
        lua_pushnumber(state, floats[i]);
    return count;
}

void PushObject(lua_State* state, const Object* constObject) {
    auto* const object = const_cast<Object*>(constObject);
    if (!object || object->IsDestroyed())
        return lua_pushnil(state);
    ScriptCore& core = *ScriptCore::Active;
    lua_rawgeti(state, LUA_REGISTRYINDEX, core.Objects);
    lua_rawgeti(state, -1, object->Id());
    // A stored box is used again. Its type is compared with the exact class first, which spares
    // the search in KnownClass if they match. The second comparison is for an object of an
    // unregistered class: its box bears the nearest registered base, and that doesn't count as a
    // change.
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        ScriptBox* const box = PushBox(state, &KnownClass(object->GetClass()));
        box->Slot = ObjectTable::SlotOf(*object);
        box->Id = object->Id();
        ++ObjectTable::Slots[box->Slot].Uses;  // so that an asset that scripts hold isn't unloaded as unused
        ObjectTable::TellScripts(*object);
        if (!ObjectTable::IsOwned(*object)) {
            ObjectTable::Keep(*object);
            box->Kept = object;
        }
        lua_pushvalue(state, -1);
        lua_rawseti(state, -3, object->Id());
    } else if (auto* const box = static_cast<ScriptBox*>(lua_touserdata(state, -1));
               box->Type != &object->GetClass() && box->Type != &KnownClass(object->GetClass())) {
        // The object that had this Id was replaced by one of another class: see ObjectTable::TakeOver.
        box->Type = &KnownClass(object->GetClass());
        // Scripts may already hold this userdata, so the same box gets the new class's metatable
        // instead of being replaced by another box.
        lua_rawgeti(state, LUA_REGISTRYINDEX, core.Classes.find(box->Type)->second.Metatable);
        lua_setmetatable(state, -2);
    }
    lua_remove(state, -2);
}

// The box shares ownership, so the record's address can't pass to another record while the box
// holds it. If the stored box is of a class that doesn't fit, a new one takes over the entry: for
// an outer record and its first field, the one pushed last has it.
void PushRecord(lua_State* state, const ClassInfo& type, std::shared_ptr<void> record) {
    if (!record)
        return lua_pushnil(state);
    lua_rawgeti(state, LUA_REGISTRYINDEX, ScriptCore::Active->Records);
    lua_pushlightuserdata(state, record.get());
    lua_rawget(state, -2);
    // The first field of a record may be a record, too, with the same address: so the class has to fit, as well.
    const ScriptBox* const known = ScriptBox::At(state, -1);
    if (!known || !known->Type || !known->Type->IsA(type)) {
        lua_pop(state, 1);
        ScriptBox* const box = PushBox(state, &KnownClass(type));
        box->Record = record.get();
        box->Owner = std::move(record);
        // The address comes from the box because the parameter is empty after the move.
        lua_pushlightuserdata(state, box->Record);
        lua_pushvalue(state, -2);
        lua_rawset(state, -4);
    }
    lua_remove(state, -2);
}

// The pointer made from `record` and `start` shares ownership with the record but points to the
// whole. Under multiple inheritance the two addresses can differ: with a base 16 bytes into the
// whole, the record points to start + 16, which would be wrong for the derived class.
void PushWhole(lua_State* state, const ClassInfo& type, const std::shared_ptr<void>& record, const std::type_info& whole, void* start) {
    const ClassInfo* const actual = ClassInfo::Find(whole);
    if (actual && actual != &type && actual->IsA(type))
        PushRecord(state, *actual, {record, start});
    else
        PushRecord(state, type, record);
}

void PushType(lua_State* state, const ClassInfo* type) {
    const ScriptCore& core = *ScriptCore::Active;
    // Null has to be tested as well as a failed search, because Classes has an entry for null,
    // whose metatable the boxes of lists use.
    const auto part = core.Classes.find(type);
    if (!type || part == core.Classes.end())
        lua_pushnil(state);
    else
        lua_rawgeti(state, LUA_REGISTRYINDEX, part->second.ClassTable);
}

void PushList(lua_State* state, const ValueType& type, std::shared_ptr<void> list) {
    if (!list)
        return lua_pushnil(state);
    lua_rawgeti(state, LUA_REGISTRYINDEX, ScriptCore::Active->Records);
    lua_pushlightuserdata(state, list.get());
    lua_rawget(state, -2);
    const ScriptBox* const known = ScriptBox::At(state, -1);
    if (!known || !known->ListType) {
        lua_pop(state, 1);
        ScriptBox* const box = PushBox(state, nullptr);
        // The box keeps only the address of the type, so the type has to outlive it; those in
        // Convert are static constants.
        box->ListType = &type;
        box->Record = list.get();
        box->Owner = std::move(list);
        lua_pushlightuserdata(state, box->Record);
        lua_pushvalue(state, -2);
        lua_rawset(state, -4);
    }
    lua_remove(state, -2);
}

// Expects an argument that Read has accepted. Elements are copied one by one, and each one that is
// refused ends the whole conversion with an error.
std::shared_ptr<void> TakeList(const Argument& argument, const ValueType& type) {
    lua_State* const state = argument.State;
    if (const ScriptBox* box = ScriptBox::At(state, argument.Index))
        return box->Owner;
    const std::size_t count = lua_objlen(state, argument.Index);
    std::shared_ptr<void> list = type.List->Make();
    if (lua_type(state, argument.Index) == LUA_TSTRING) {
        type.List->Resize(list.get(), count);
        // An empty list has no element 0 to take the address of. The copy counts in bytes, so it
        // relies on elements of one byte.
        if (count)
            std::memcpy(type.List->At(list.get(), 0), lua_tostring(state, argument.Index), count);
        return list;
    }
    luaL_checkstack(state, 4, "list");
    constexpr int MostMissing = 1000;
    int missing = 0;
    for (std::size_t i = 0; i < count; ++i) {
        lua_rawgeti(state, argument.Index, static_cast<int>(i) + 1);
        // A hostile script can make a table with a few elements and a length of hundreds of millions: a list of that
        // length would take all memory.
        if (lua_isnil(state, -1) && ++missing > MostMissing)
            throw TypeError("more than " + std::to_string(MostMissing) + " elements of a list are missing");
        // Grows the list along with the elements read, not to `count` at once, so that the limit
        // above takes effect before much memory is used. The limit counts all nils, not just those
        // in a row: the 1001st ends it.
        type.List->Resize(list.get(), i + 1);
        Argument element;
        // The element's place is given from the bottom of the stack, since for a list of lists,
        // Assign calls TakeList again, which pushes more values. For the same reason the element
        // is popped only after Assign.
        if (!Read(state, lua_gettop(state), *type.Element, element))
            throw TypeError(
                "element " + std::to_string(i + 1) + " of a list must be " + Expected(*type.Element) + ", not " + Received(state, -1));
        type.Element->Assign(type.List->At(list.get(), i), element);
        lua_pop(state, 1);
    }
    return list;
}

}  // namespace Bind
