/*
 * Carries values between the Lua stack and native code. A value read from the stack becomes one
 * alternative of a variant, which can be compared, turned into an AnyValue or a text, and pushed
 * again later. To pass such a value to a native parameter, an argument object first matches the
 * variant against the parameter's type and fills in the argument directly. Where that doesn't
 * work, it pushes the value into the active state and converts it from there. The stack slots used
 * for this stay taken until the argument object is destroyed.
 */
#include "engine/script/ScriptValue.h"

#include "engine/base/Chain.h"
#include "engine/base/Errors.h"
#include "engine/object/Class.h"
#include "engine/script/ReadArgument.h"
#include "engine/script/ScriptBox.h"
#include "engine/script/ScriptCore.h"

#include <lua.hpp>

#include <cmath>

ScriptValue::ScriptValue(const ScriptValue&) = default;
ScriptValue::ScriptValue(ScriptValue&&) noexcept = default;
ScriptValue& ScriptValue::operator=(const ScriptValue&) = default;
ScriptValue& ScriptValue::operator=(ScriptValue&&) noexcept = default;
ScriptValue::~ScriptValue() {
    if (Record* const record = std::get_if<Record>(&m_Value))
        Chain::Free(std::move(record->Value));
    else if (List* const list = std::get_if<List>(&m_Value))
        Chain::Free(std::move(list->Value));
}

// Doesn't make Floats: a vector that a script holds as a table is read as Table. A missing
// argument and a nil both give Nil.
ScriptValue ScriptValue::Read(lua_State* state, int index) {
    ScriptValue value;
    switch (lua_type(state, index)) {
    case LUA_TNONE:
    case LUA_TNIL: break;
    case LUA_TBOOLEAN: value.m_Value = static_cast<bool>(lua_toboolean(state, index)); break;
    case LUA_TNUMBER: value.m_Value = lua_tonumber(state, index); break;
    case LUA_TSTRING: {
        std::size_t length;
        // The explicit length keeps a text with zero bytes in it whole.
        const char* const text = lua_tolstring(state, index, &length);
        value.m_Value = std::string(text, length);
        break;
    }
    case LUA_TTABLE: value.m_Value = ScriptTable(state, index); break;
    case LUA_TFUNCTION: value.m_Value = ScriptFunction(state, index); break;
    default:
        // A box that is neither a list nor a record and whose Target() is null matches no branch,
        // so the value stays Nil.
        if (const ScriptBox* box = ScriptBox::At(state, index)) {
            if (box->ListType)
                value.m_Value = List{box->ListType, box->Owner};
            else if (box->Record)
                value.m_Value = Record{box->Type, box->Owner};
            else if (Object* target = box->Target())
                value.m_Value = Instance{target};
        } else {
            value.m_Value = ScriptReference(state, index);
        }
    }
    return value;
}

// Each case has to leave one value on top of the stack, because ScriptArgument looks for it in the
// slot right above the old top.
void ScriptValue::Push(lua_State* state) const {
    // GetKind() is the index in the variant, so the order of Kind must match the order of the
    // alternatives: double is at index 2, as is Number.
    switch (GetKind()) {
    case Kind::Nil: lua_pushnil(state); break;
    case Kind::Bool: lua_pushboolean(state, std::get<bool>(m_Value)); break;
    case Kind::Number: lua_pushnumber(state, std::get<double>(m_Value)); break;
    case Kind::Text: Bind::PushText(state, std::get<std::string>(m_Value)); break;
    case Kind::Object: Bind::PushObject(state, std::get<Instance>(m_Value).Target.Get()); break;
    case Kind::Table: std::get<ScriptTable>(m_Value).Push(state); break;
    case Kind::Function: std::get<ScriptFunction>(m_Value).Push(state); break;
    case Kind::Floats: {
        const Floats& floats = std::get<Floats>(m_Value);
        Bind::PushFloats(state, floats.Form, floats.Values);
        break;
    }
    case Kind::Record: {
        const Record& record = std::get<Record>(m_Value);
        Bind::PushRecord(state, *record.Type, record.Value);
        break;
    }
    case Kind::List: {
        const List& list = std::get<List>(m_Value);
        Bind::PushList(state, *list.Type, list.Value);
        break;
    }
    case Kind::Other: std::get<ScriptReference>(m_Value).Push(state); break;
    }
}

bool ScriptValue::IsRecordOf(const ClassInfo& type) const {
    const Record* const record = std::get_if<Record>(&m_Value);
    return record && record->Type->IsA(type);
}

// Values of different kinds are never equal, so the number 1 differs from the text "1", and a
// vector kept as Floats differs from a table with the same numbers.
bool ScriptValue::operator==(const ScriptValue& other) const { return m_Value == other.m_Value; }

AnyValue ScriptValue::AsAny() const {
    switch (GetKind()) {
    case Kind::Nil: return {};
    case Kind::Bool: return std::get<bool>(m_Value);
    case Kind::Text: return std::get<std::string>(m_Value);
    case Kind::Number: {
        // 3.0 becomes the integer 3, while 0.5 stays a double. Infinity equals its own trunc() but
        // fails the range check, and NaN fails the first comparison, so neither reaches the cast.
        const double number = std::get<double>(m_Value);
        // Within this range every whole number is exact.
        if (std::trunc(number) == number && std::abs(number) <= 0x1p53)
            return static_cast<std::int64_t>(number);
        return number;
    }
    case Kind::Object: return std::get<Instance>(m_Value);
    case Kind::Table: return std::get<ScriptTable>(m_Value);
    case Kind::Function: return std::get<ScriptFunction>(m_Value);
    case Kind::Floats: return std::get<Floats>(m_Value);
    case Kind::Record: return std::get<Record>(m_Value);
    case Kind::List: return std::get<List>(m_Value);
    case Kind::Other: return std::get<ScriptReference>(m_Value);
    }
    return {};
}

std::string ScriptValue::TextForm() const { return AsAny().TextForm(); }

std::string ScriptValue::Instance::Text() const { return ToText(Target.Get()); }
// Form tells how many of the six floats count. A shape without a case here, such as Plane, gives
// only its name.
std::string ScriptValue::Floats::Text() const {
    switch (Form) {
    case Bind::Shape::Vector2: return ToText(As<Vector2>());
    case Bind::Shape::Vector3: return ToText(As<Vector3>());
    case Bind::Shape::Vector4: return ToText(As<Vector4>());
    case Bind::Shape::Quaternion: return ToText(As<Quaternion>());
    case Bind::Shape::Color: return ToText(As<Color>());
    case Bind::Shape::Rect: return ToText(As<Rect>());
    case Bind::Shape::Ray: return ToText(As<Ray>());
    case Bind::Shape::Bounds: return ToText(As<Bounds>());
    default: return Bind::NameOf(Form);
    }
}
std::string ScriptValue::Record::Text() const { return Type->Name; }

std::string ToText(const ScriptReference& reference) { return reference ? reference.TextForm() : std::string(); }

// With Index 2 and four values on the stack, this takes three. If Index is above the top, the
// result is empty. A nil in between stays as a Nil element, so positions are kept.
OpenArguments Bind::Convert<OpenArguments>::Take(const Argument& argument) {
    OpenArguments values;
    for (int i = argument.Index; i <= lua_gettop(argument.State); ++i)
        values.push_back(Convert<ScriptValue>::Take({.State = argument.State, .Index = i}));
    return values;
}

// Most values are converted here. Only the others need the Lua stack, and so an open state.
ScriptArgument::ScriptArgument(const ScriptValue& value, const Bind::ValueType& type) {
    using Kind = ScriptValue::Kind;
    using Bind::ValueKind;
    const Kind kind = value.GetKind();
    if (type.Kind == ValueKind::Output)
        return;
    // Any is left out although it may be missing, too: its Take() reads from the stack, so even a
    // Nil must be pushed to give it a State and an Index.
    if (kind == Kind::Nil && type.MayBeMissing && type.Kind != ValueKind::Any) {
        m_Argument.IsMissing = true;
        return;
    }
    if (kind == Kind::Bool && type.Kind == ValueKind::Bool) {
        m_Argument.Truth = std::get<bool>(value.m_Value);
        return;
    }
    if (kind == Kind::Number && type.Kind == ValueKind::Real) {
        m_Argument.Real = std::get<double>(value.m_Value);
        return;
    }
    if (kind == Kind::Number && type.Kind == ValueKind::Integer &&
        Bind::ReadInteger(std::get<double>(value.m_Value), type.Size, m_Argument.Integer))
        return;
    if (kind == Kind::Text && type.Kind == ValueKind::Text) {
        const std::string& text = std::get<std::string>(value.m_Value);
        // Points into the string inside the value, without a copy. This is why the value must
        // outlive the argument, and why the constructor for temporaries is deleted.
        m_Argument.Text = {text.data(), text.size()};
        return;
    }
    if (kind == Kind::Object && type.Kind == ValueKind::Object) {
        Object* const target = std::get<ScriptValue::Instance>(value.m_Value).Target.Get();
        // An object reference that has become null counts as a missing argument where the
        // parameter allows that. Otherwise the stack conversion below decides.
        if (!target && type.MayBeMissing) {
            m_Argument.IsMissing = true;
            return;
        }
        if (target && target->GetClass().IsA(type.GetClass())) {
            m_Argument.Instance.Target = target;
            return;
        }
    }
    if (const auto* const record = std::get_if<ScriptValue::Record>(&value.m_Value);
        record && type.Kind == ValueKind::Record && record->Type->IsA(type.GetClass())) {
        m_Argument.Instance.Target = record->Value.get();  // right for a base class, too: it lies at offset 0 in a record
        // This is the address of the value's own shared_ptr, so the argument doesn't keep the
        // record alive by itself.
        m_Argument.Instance.Owner = &record->Value;
        return;
    }
    if (ScriptCore::Active) {
        m_State = ScriptCore::Active->Thread;
        // Remembers the height before the push. The converted value then lies at m_Bottom + 1 and
        // stays there, since the argument may refer to it.
        m_Bottom = lua_gettop(m_State);
        lua_checkstack(m_State, 8);
        value.Push(m_State);
        if (Bind::Read(m_State, m_Bottom + 1, type, m_Argument))
            return;
        // The constructor is about to throw, and then the destructor doesn't run, so the stack has
        // to be restored here.
        lua_settop(m_State, m_Bottom);
    }
    throw TypeError("expected " + Bind::Expected(type) + ", not " + value.TextForm());
}

// Say two arguments have the bottoms 5 and 6. If the first is destroyed first, the top falls to 5,
// and the second must do nothing: lua_settop to 6 would add a nil. After Leave(), m_State is null
// and the slots stay for the running call.
ScriptArgument::~ScriptArgument() {
    // The call may have closed the state. And of several arguments, the one that is lowest on the stack may have been
    // destroyed first.
    if (m_State && ScriptCore::Active && ScriptCore::Active->Thread == m_State && lua_gettop(m_State) > m_Bottom)
        lua_settop(m_State, m_Bottom);
}
