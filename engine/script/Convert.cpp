#include "engine/script/Convert.h"

#include "engine/base/Errors.h"
#include "engine/base/Text.h"
#include "engine/log/ScriptError.h"
#include "engine/object/Class.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ScriptReference.h"
#include "engine/script/ScriptValue.h"

#include <lua.hpp>

#include <cmath>
#include <cstring>
#include <new>
#include <stdexcept>

const void* const ScriptBox::Mark = nullptr;

ScriptBox* ScriptBox::At(lua_State* state, int index) { return Of(lua_touserdata(state, index)); }

ScriptBox* ScriptBox::Of(void* memory) {
    // Modules have userdata of their own, and a mark tells ours. Even an empty userdata has room for one, as its memory
    // comes in pieces of 16 bytes.
    auto* const box = static_cast<ScriptBox*>(memory);
    return box && box->Magic == &Mark ? box : nullptr;
}

namespace Bind {

namespace {

struct ShapeField {
    const char* Name;
    Shape Inner = Shape::None;
};
struct ShapeDescription {
    const char* Name;
    int Count;
    ShapeField Fields[4];
};
constexpr ShapeDescription Shapes[] = {
    {"", 0, {}},
    {"Vector2", 2, {{"x"}, {"y"}}},
    {"Vector3", 3, {{"x"}, {"y"}, {"z"}}},
    {"Vector4", 4, {{"x"}, {"y"}, {"z"}, {"w"}}},
    {"Quaternion", 4, {{"x"}, {"y"}, {"z"}, {"w"}}},
    {"Color", 4, {{"r"}, {"g"}, {"b"}, {"a"}}},
    {"Rect", 4, {{"x"}, {"y"}, {"width"}, {"height"}}},
    {"Ray", 2, {{"Origin", Shape::Vector3}, {"Direction", Shape::Vector3}}},
    {"Bounds", 2, {{"Center", Shape::Vector3}, {"Extents", Shape::Vector3}}},
    {"Plane", 2, {{"Normal", Shape::Vector3}, {"Distance"}}},
};
static_assert(std::size(Shapes) == ScriptCore::ShapeCount);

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
    lua_setmetatable(state, -2);
    return floats;
}

bool IsShape(lua_State* state, int index, Shape shape) {
    if (!lua_getmetatable(state, index))
        return false;
    const void* const table = lua_topointer(state, -1);
    lua_pop(state, 1);
    return table == ScriptCore::Active->ShapeTables[static_cast<int>(shape)];
}

// The place behind the floats that were read; none when something is no number.
float* ReadShape(lua_State* state, int index, Shape shape, float* floats) {
    if (!IsShape(state, index, shape))
        return nullptr;
    const ShapeDescription& description = Shapes[static_cast<int>(shape)];
    for (int i = 0; floats && i < description.Count; ++i) {
        const ShapeField& field = description.Fields[i];
        lua_pushstring(state, field.Name);
        lua_rawget(state, index);
        if (field.Inner != Shape::None)
            floats = ReadShape(state, lua_gettop(state), field.Inner, floats);
        else if (lua_type(state, -1) == LUA_TNUMBER)
            *floats++ = static_cast<float>(lua_tonumber(state, -1));
        else
            floats = nullptr;
        lua_pop(state, 1);
    }
    return floats;
}

}  // namespace

// Truncated toward zero. Signed and unsigned kinds both take what either can hold, since scripts' bit operations give
// signed results.
bool ReadInteger(double number, int size, std::int64_t& value) {
    constexpr double Ends[] = {0, 0x1p8, 0x1p16, 0, 0x1p32, 0, 0, 0, 0x1p64};
    const double end = Ends[size], lowest = end / -2;
    if (!((number >= lowest || number > lowest - 1) && number < end))
        return false;
    value = number >= 0x1p63 ? static_cast<std::int64_t>(static_cast<std::uint64_t>(number))
                             : static_cast<std::int64_t>(number);
    return true;
}

namespace {

bool HoldsBytes(const ValueType& list) { return list.Element->Kind == ValueKind::Integer && list.Element->Size == 1; }

ScriptBox* PushBox(lua_State* state, const ClassInfo* type) {
    void* const memory = lua_newuserdata(state, sizeof(ScriptBox));
    auto* const box = new (memory) ScriptBox{.Magic = &ScriptBox::Mark, .Type = type};
    // Only now may the state free it.
    const auto part = ScriptCore::Active->Classes.find(type);
    lua_rawgeti(state, LUA_REGISTRYINDEX, part->second.Metatable);
    lua_setmetatable(state, -2);
    return box;
}

// The nearest class, upwards, that the state has registered.
const ClassInfo& KnownClass(const ClassInfo& type) {
    for (const ClassInfo* known = &type; known; known = known->Base)
        if (ScriptCore::Active->Classes.contains(known))
            return *known;
    throw std::logic_error("Class " + type.Name + " is not known to scripts.");
}

}  // namespace

const char* NameOf(Shape shape) { return Shapes[static_cast<int>(shape)].Name; }
int CountOf(Shape shape) { return Shapes[static_cast<int>(shape)].Count; }
const char* FieldName(Shape shape, int index) { return Shapes[static_cast<int>(shape)].Fields[index].Name; }

void PushNil(lua_State* state) { lua_pushnil(state); }
void PushBool(lua_State* state, bool value) { lua_pushboolean(state, value); }
void PushNumber(lua_State* state, double value) { lua_pushnumber(state, value); }
void PushText(lua_State* state, std::string_view text) { lua_pushlstring(state, text.data(), text.size()); }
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
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        ScriptBox* const box = PushBox(state, &KnownClass(object->GetClass()));
        box->Slot = ObjectTable::SlotOf(*object);
        box->Id = object->Id();
        ++ObjectTable::Slots[box->Slot].Uses;  // an asset that scripts hold is not unused
        ObjectTable::TellScripts(*object);
        if (!ObjectTable::IsOwned(*object)) {
            ObjectTable::Keep(*object);
            box->Kept = object;
        }
        lua_pushvalue(state, -1);
        lua_rawseti(state, -3, object->Id());
    } else if (auto* const box = static_cast<ScriptBox*>(lua_touserdata(state, -1));
               box->Type != &object->GetClass() && box->Type != &KnownClass(object->GetClass())) {
        // A successor of another class has taken the identity over.
        box->Type = &KnownClass(object->GetClass());
        lua_rawgeti(state, LUA_REGISTRYINDEX, core.Classes.find(box->Type)->second.Metatable);
        lua_setmetatable(state, -2);
    }
    lua_remove(state, -2);
}

void PushRecord(lua_State* state, const ClassInfo& type, std::shared_ptr<void> record) {
    if (!record)
        return lua_pushnil(state);
    lua_rawgeti(state, LUA_REGISTRYINDEX, ScriptCore::Active->Records);
    lua_pushlightuserdata(state, record.get());
    lua_rawget(state, -2);
    // A record may begin with another one, so the address alone doesn't tell.
    const ScriptBox* const known = ScriptBox::At(state, -1);
    if (!known || !known->Type || !known->Type->IsA(type)) {
        lua_pop(state, 1);
        ScriptBox* const box = PushBox(state, &KnownClass(type));
        box->Record = record.get();
        box->Owner = std::move(record);
        lua_pushlightuserdata(state, box->Record);
        lua_pushvalue(state, -2);
        lua_rawset(state, -4);
    }
    lua_remove(state, -2);
}

void PushWhole(lua_State* state, const ClassInfo& type, const std::shared_ptr<void>& record,
               const std::type_info& whole, void* start) {
    const ClassInfo* const actual = ClassInfo::Find(whole);
    if (actual && actual != &type && actual->IsA(type))
        PushRecord(state, *actual, {record, start});
    else
        PushRecord(state, type, record);
}

void PushType(lua_State* state, const ClassInfo* type) {
    const ScriptCore& core = *ScriptCore::Active;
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
        box->ListType = &type;
        box->Record = list.get();
        box->Owner = std::move(list);
        lua_pushlightuserdata(state, box->Record);
        lua_pushvalue(state, -2);
        lua_rawset(state, -4);
    }
    lua_remove(state, -2);
}

std::shared_ptr<void> TakeList(const Argument& argument, const ValueType& type) {
    lua_State* const state = argument.State;
    if (const ScriptBox* box = ScriptBox::At(state, argument.Index))
        return box->Owner;
    const std::size_t count = lua_objlen(state, argument.Index);
    std::shared_ptr<void> list = type.List->Make();
    type.List->Resize(list.get(), count);
    if (lua_type(state, argument.Index) == LUA_TSTRING) {
        if (count)
            std::memcpy(type.List->At(list.get(), 0), lua_tostring(state, argument.Index), count);
        return list;
    }
    luaL_checkstack(state, 4, "list");
    for (std::size_t i = 0; i < count; ++i) {
        lua_rawgeti(state, argument.Index, static_cast<int>(i) + 1);
        Argument element;
        if (!Read(state, lua_gettop(state), *type.Element, element))
            throw TypeError("element " + std::to_string(i + 1) + " of a list must be " + Expected(*type.Element) +
                            ", not " + Received(state, -1));
        type.Element->Assign(type.List->At(list.get(), i), element);
        lua_pop(state, 1);
    }
    return list;
}

namespace {

bool ReadNumber(lua_State* state, int index, int given, const ValueType& type, Argument& argument) {
    const double number = lua_tonumber(state, index);
    if (given != LUA_TNUMBER && !(given == LUA_TSTRING && lua_isnumber(state, index)))
        return false;
    if (type.Kind == ValueKind::Integer)
        return ReadInteger(number, type.Size, argument.Integer);
    argument.Real = number;
    return true;
}

bool ReadObject(const ScriptBox* box, const ValueType& type, Argument& argument) {
    if (!box || !box->Id)
        return false;
    Object* const target = box->Target();
    argument.Instance.Target = target;
    argument.IsMissing = !target;
    return target ? target->GetClass().IsA(type.GetClass()) : type.MayBeMissing && box->Type->IsA(type.GetClass());
}

bool ReadRecord(const ScriptBox* box, const ValueType& type, Argument& argument) {
    if (!box || !box->Record || !box->Type || !box->Type->IsA(type.GetClass()))
        return false;
    argument.Instance.Target = box->Record;  // a record's base stands first in it
    argument.Instance.Owner = &box->Owner;
    return true;
}

// The class that a script's class table stands for; none for other tables.
const ClassInfo* ReadType(lua_State* state, int index) {
    if (lua_type(state, index) != LUA_TTABLE || !lua_getmetatable(state, index))
        return nullptr;
    lua_pushlightuserdata(state, const_cast<const void**>(&ScriptBox::Mark));
    lua_rawget(state, -2);
    const auto* const type = static_cast<const ClassInfo*>(lua_touserdata(state, -1));
    lua_pop(state, 2);
    return type;
}

}  // namespace

namespace {

// What `Read` has no quick way for.
[[gnu::noinline]] bool ReadByType(lua_State* state, int index, const ValueType& type, Argument& argument) {
    argument.State = state;
    argument.Index = index;
    argument.IsMissing = false;
    const int given = lua_type(state, index);
    if (given <= LUA_TNIL && type.MayBeMissing) {
        argument.IsMissing = true;
        argument.Text = {nullptr, 0};  // reads as none for the kinds that are pointers too
        return true;
    }
    switch (type.Kind) {
    case ValueKind::Bool:
        argument.Truth = lua_toboolean(state, index);
        return given == LUA_TBOOLEAN;
    case ValueKind::Integer:
    case ValueKind::Real: return ReadNumber(state, index, given, type, argument);
    case ValueKind::Text: return false;  // a string has been read
    case ValueKind::Floats: return given == LUA_TTABLE && ReadShape(state, index, type.Form, argument.Floats);
    case ValueKind::Object: return ReadObject(ScriptBox::At(state, index), type, argument);
    case ValueKind::Record: return ReadRecord(ScriptBox::At(state, index), type, argument);
    case ValueKind::Type: return (argument.Type = ReadType(state, index));
    case ValueKind::Table: return given == LUA_TTABLE;
    case ValueKind::Function: return given == LUA_TFUNCTION;
    case ValueKind::List:
        if (const ScriptBox* const box = ScriptBox::At(state, index))
            return box->ListType && box->ListType->List == type.List;
        return given == LUA_TTABLE || (given == LUA_TSTRING && HoldsBytes(type));
    case ValueKind::Any:
    case ValueKind::Rest:
    case ValueKind::Output: return true;
    }
    return false;
}

}  // namespace

bool ReadInstance(const ScriptBox* box, const ValueType& type, Argument& argument) {
    return type.Kind == ValueKind::Object ? ReadObject(box, type, argument) && argument.Instance.Target : ReadRecord(box, type, argument);
}

bool Read(lua_State* state, int index, const ValueType& type, Argument& argument) {
    argument.IsMissing = false;
    if (type.Kind == ValueKind::Object) {
        const ScriptBox* const box = ScriptBox::At(state, index);
        if (Object* const target = box ? box->Target() : nullptr) {
            argument.Instance.Target = target;
            return target->GetClass().IsA(type.GetClass());
        }
    } else if (type.Kind == ValueKind::Real) {
        // What is no number reads as 0.
        if ((argument.Real = lua_tonumber(state, index)))
            return true;
    } else if (type.Kind == ValueKind::Integer) {
        if (const double number = lua_tonumber(state, index))
            return ReadInteger(number, type.Size, argument.Integer);
    } else if (type.Kind == ValueKind::Text && lua_type(state, index) == LUA_TSTRING) {
        argument.Text.Data = lua_tolstring(state, index, &argument.Text.Size);
        return true;
    }
    return ReadByType(state, index, type, argument);
}

Fit FitOf(lua_State* state, int index, const ValueType& type) {
    const auto exactlyIf = [](bool fits) { return fits ? Fit::Exactly : Fit::No; };
    const int given = lua_type(state, index);
    switch (type.Kind) {
    case ValueKind::Bool: return exactlyIf(given == LUA_TBOOLEAN);
    case ValueKind::Integer:
    case ValueKind::Real: return exactlyIf(given == LUA_TNUMBER);
    case ValueKind::Text: return exactlyIf(given == LUA_TSTRING);
    case ValueKind::Floats: return exactlyIf(given == LUA_TTABLE && IsShape(state, index, type.Form));
    case ValueKind::Table: return exactlyIf(given == LUA_TTABLE);
    case ValueKind::Function: return exactlyIf(given == LUA_TFUNCTION || given == LUA_TNIL);
    case ValueKind::Type: return exactlyIf(given == LUA_TTABLE);
    case ValueKind::List: {
        const ScriptBox* const box = ScriptBox::At(state, index);
        if (given == LUA_TSTRING && HoldsBytes(type))
            return Fit::Anything;  // unless another form wants a text
        return exactlyIf(given == LUA_TTABLE || (box && box->ListType));
    }
    case ValueKind::Object:
    case ValueKind::Record: {
        const ScriptBox* const box = ScriptBox::At(state, index);
        return exactlyIf(box && box->Type && box->Type->IsA(type.GetClass()));
    }
    case ValueKind::Output:
        // The value there may only be a mark for the kind of result.
        return given > LUA_TNIL && FitOf(state, index, *type.Element) == Fit::Exactly ? Fit::Exactly : Fit::Anything;
    case ValueKind::Any:
    case ValueKind::Rest: break;
    }
    return Fit::Anything;
}

std::string Expected(const ValueType& type) {
    switch (type.Kind) {
    case ValueKind::Bool: return "a boolean";
    case ValueKind::Integer: return "a whole number in range";
    case ValueKind::Real: return "a number";
    case ValueKind::Text: return "a string";
    case ValueKind::Floats: return std::string("a ") + Shapes[static_cast<int>(type.Form)].Name;
    case ValueKind::Object:
    case ValueKind::Record: return "a " + type.GetClass().Name;
    case ValueKind::Type: return "a class";
    case ValueKind::Table: return "a table";
    case ValueKind::Function: return "a function";
    case ValueKind::List: return "a table or list";
    default: return "a value";
    }
}

std::string Received(lua_State* state, int index) {
    if (const ScriptBox* box = ScriptBox::At(state, index)) {
        if (box->Id && !box->Target())
            return "a destroyed " + box->Type->Name;
        return "a " + (box->Type ? box->Type->Name : std::string("list"));
    }
    const int given = lua_type(state, index);
    if (given <= LUA_TNIL)
        return "nil";
    if (given == LUA_TNUMBER || (given == LUA_TSTRING && lua_isnumber(state, index))) {
        lua_pushvalue(state, index);
        const std::string text = lua_tostring(state, -1);
        lua_pop(state, 1);
        return text;
    }
    if (luaL_getmetafield(state, index, "__name")) {  // a vector, a colour ...
        const std::string name = lua_isstring(state, -1) ? lua_tostring(state, -1) : "table";
        lua_pop(state, 1);
        return "a " + name;
    }
    return std::string("a ") + lua_typename(state, given);
}

}  // namespace Bind
