#include "engine/script/ReadArgument.h"

#include "engine/object/Class.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCore.h"
#include "engine/script/ShapeFields.h"

#include <lua.hpp>

namespace Bind {

// Truncated toward zero. Signed and unsigned kinds both take what either can hold, since scripts' bit operations give
// signed results.
bool ReadInteger(double number, int size, std::int64_t& value) {
    constexpr double Ends[] = {0, 0x1p8, 0x1p16, 0, 0x1p32, 0, 0, 0, 0x1p64};
    const double end = Ends[size], lowest = end / -2;
    if (!((number >= lowest || number > lowest - 1) && number < end))
        return false;
    value = number >= 0x1p63 ? static_cast<std::int64_t>(static_cast<std::uint64_t>(number)) : static_cast<std::int64_t>(number);
    return true;
}

namespace {

bool IsShape(lua_State* state, int index, Shape shape) {
    // Only tables count. A hostile base script could set Vector3 to the metatable of strings: then a string would pass
    // for a vector, and ReadShape would take its memory for a table.
    if (!lua_istable(state, index) || !lua_getmetatable(state, index))
        return false;
    const void* const table = lua_topointer(state, -1);
    lua_pop(state, 1);
    return table == ScriptCore::Active->ShapeTables[static_cast<int>(shape)];
}

// Returns the place behind the floats that were read; null when the value is of another class, or a field is no number.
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

bool HoldsBytes(const ValueType& list) { return list.Element->Kind == ValueKind::Integer && list.Element->Size == 1; }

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
    argument.Instance.Target = box->Record;  // right for a base class, too: it lies at offset 0 in a record
    argument.Instance.Owner = &box->Owner;
    return true;
}

// The class that a script's class table stands for; null for all other values.
const ClassInfo* ReadType(lua_State* state, int index) {
    if (lua_type(state, index) != LUA_TTABLE || !lua_getmetatable(state, index))
        return nullptr;
    lua_pushlightuserdata(state, const_cast<const void**>(&ScriptBox::Mark));
    lua_rawget(state, -2);
    const auto* const type = static_cast<const ClassInfo*>(lua_touserdata(state, -1));
    lua_pop(state, 2);
    // A script that got hold of Mark could make such a metatable itself, with any pointer in it.
    return ScriptCore::Active->Classes.contains(type) ? type : nullptr;
}

// Checks and converts the values for which `Read` has no fast path.
[[gnu::noinline]] bool ReadByType(lua_State* state, int index, const ValueType& type, Argument& argument) {
    argument.State = state;
    argument.Index = index;
    argument.IsMissing = false;
    const int given = lua_type(state, index);
    if (given <= LUA_TNIL && type.MayBeMissing) {
        argument.IsMissing = true;
        argument.Text = {nullptr, 0};  // in this union, also a null pointer for objects, records and classes
        return true;
    }
    switch (type.Kind) {
    case ValueKind::Bool: argument.Truth = lua_toboolean(state, index); return given == LUA_TBOOLEAN;
    case ValueKind::Integer:
    case ValueKind::Real: return ReadNumber(state, index, given, type, argument);
    case ValueKind::Text: return false;  // strings were read by Read
    case ValueKind::Floats: return ReadShape(state, index, type.Form, argument.Floats);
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

bool Read(lua_State* state, int index, const ValueType& type, Argument& argument) {
    argument.IsMissing = false;
    if (type.Kind == ValueKind::Object) {
        const ScriptBox* const box = ScriptBox::At(state, index);
        if (Object* const target = box ? box->Target() : nullptr) {
            argument.Instance.Target = target;
            return target->GetClass().IsA(type.GetClass());
        }
    } else if (type.Kind == ValueKind::Real) {
        // A 0 may also stand for a value that is no number: ReadByType checks that.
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
    case ValueKind::Floats: return exactlyIf(IsShape(state, index, type.Form));
    case ValueKind::Table: return exactlyIf(given == LUA_TTABLE);
    case ValueKind::Function: return exactlyIf(given == LUA_TFUNCTION || given == LUA_TNIL);
    case ValueKind::Type: return exactlyIf(given == LUA_TTABLE);
    case ValueKind::List: {
        const ScriptBox* const box = ScriptBox::At(state, index);
        if (given == LUA_TSTRING && HoldsBytes(type))
            return Fit::Anything;  // an overload that takes a text fits better
        return exactlyIf(given == LUA_TTABLE || (box && box->ListType));
    }
    case ValueKind::Object:
    case ValueKind::Record: {
        if (given <= LUA_TNIL && type.MayBeMissing)
            return Fit::Anything;
        const ScriptBox* const box = ScriptBox::At(state, index);
        return exactlyIf(box && box->Type && box->Type->IsA(type.GetClass()));
    }
    case ValueKind::Output:
        // Scripts may pass a value for an output parameter just to choose the overload by its type.
        return given > LUA_TNIL && FitOf(state, index, *type.Element) == Fit::Exactly ? Fit::Exactly : Fit::Anything;
    case ValueKind::Any:
    case ValueKind::Rest: break;
    }
    return Fit::Anything;
}

std::string KindOf(const ValueType& type) {
    switch (type.Kind) {
    case ValueKind::Bool: return "boolean";
    case ValueKind::Integer: return "whole number";
    case ValueKind::Real: return "number";
    case ValueKind::Text: return "string";
    case ValueKind::Floats: return Shapes[static_cast<int>(type.Form)].Name;
    case ValueKind::Object:
    case ValueKind::Record: return type.GetClass().Name;
    case ValueKind::Type: return "class";
    case ValueKind::Table: return "table";
    case ValueKind::Function: return "function";
    case ValueKind::List: return "table or list";
    case ValueKind::Rest: return "...";
    default: return "value";
    }
}

std::string Expected(const ValueType& type) { return "a " + KindOf(type) + (type.Kind == ValueKind::Integer ? " in range" : ""); }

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
