#pragma once

#include "engine/base/AnyValue.h"
#include "engine/script/ScriptReference.h"

#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

// Any value that scripts can have, kept and given back unchanged.
class ScriptValue {
public:
    enum class Kind : std::uint8_t { Nil, Bool, Number, Text, Object, Table, Function, Floats, Record, List, Other };

    ScriptValue() = default;
    // Defined in the source file: inline, they would be compiled in every file that has a ScriptValue.
    ScriptValue(const ScriptValue& other);
    ScriptValue(ScriptValue&& other) noexcept;
    ScriptValue& operator=(const ScriptValue& other);
    ScriptValue& operator=(ScriptValue&& other) noexcept;
    ~ScriptValue();
    template <class T>
        requires(!std::is_same_v<std::remove_cvref_t<T>, ScriptValue>)
    ScriptValue(const T& value);

    Kind GetKind() const { return static_cast<Kind>(m_Value.index()); }
    bool IsNil() const { return GetKind() == Kind::Nil; }

    // Converts the value to a T, as for a parameter of a registered function. Throws TypeError when it doesn't fit.
    template <class T> T As() const;

    // Whether it is a shared record of this class.
    template <class T> bool Holds() const { return IsRecordOf(Bind::ClassOf<T>()); }

    // Returns the value as an AnyValue, in which whole numbers up to 2^53 are integers.
    AnyValue AsAny() const;
    std::string TextForm() const;

    // Whether both are the same value. Tables, functions, records and lists are compared by identity.
    bool operator==(const ScriptValue& other) const;

private:
    friend struct Bind::Convert<ScriptValue>;
    friend class ScriptArgument;

    struct Instance {
        Ref<Object> Target;
        std::string Text() const;
        bool operator==(const Instance& other) const { return Target == other.Target; }
    };
    struct Floats {
        Bind::Shape Form;
        float Values[6];
        template <class T> T As() const {
            T value;
            __builtin_memcpy(static_cast<void*>(&value), Values, sizeof value);
            return value;
        }
        std::string Text() const;
        bool operator==(const Floats&) const = default;
    };
    struct Record {
        const ClassInfo* Type;
        std::shared_ptr<void> Value;
        std::string Text() const;
        bool operator==(const Record& other) const { return Value == other.Value; }
    };
    struct List {
        const Bind::ValueType* Type;
        std::shared_ptr<void> Value;
        std::string Text() const { return "list"; }
        bool operator==(const List& other) const { return Value == other.Value; }
    };
    template <class T>
        requires requires(const T& value) { value.Text(); }
    friend std::string ToText(const T& value) {
        return value.Text();
    }

    bool IsRecordOf(const ClassInfo& type) const;
    static ScriptValue Read(lua_State* state, int index);
    void Push(lua_State* state) const;

    std::variant<std::monostate, bool, double, std::string, Instance, ScriptTable, ScriptFunction, Floats, Record, List, ScriptReference>
        m_Value;
};

std::string ToText(const std::same_as<ScriptValue> auto& value) { return value.TextForm(); }
std::string ToText(const ScriptReference& reference);

// All further arguments of a call. A registered function whose last parameter is of this type takes any number of arguments.
class OpenArguments : public std::vector<ScriptValue> {
public:
    using vector::vector;
};

// Converts a ScriptValue, such as the default value of a parameter, to an argument of a given type. The argument is valid
// as long as both this object and the value exist.
class ScriptArgument {
public:
    ScriptArgument(const ScriptValue& value, const Bind::ValueType& type);  // TypeError when it doesn't fit
    ScriptArgument(const ScriptValue&&, const Bind::ValueType&) = delete;
    ~ScriptArgument();
    ScriptArgument(const ScriptArgument&) = delete;
    ScriptArgument& operator=(const ScriptArgument&) = delete;

    const Bind::Argument& Get() const { return m_Argument; }
    // Returns the argument for a native function that a script is calling. Until that function returns, the argument stays
    // valid without this object, as long as the value exists.
    Bind::Argument Leave() {
        m_State = nullptr;
        return m_Argument;
    }

private:
    Bind::Argument m_Argument{};
    lua_State* m_State = nullptr;
    int m_Bottom = 0;
};

template <> struct Bind::Convert<ScriptValue> {
    static constexpr ValueType Type{
        .Kind = ValueKind::Any, .MayBeMissing = true, .Push = PushValue<ScriptValue>, .Assign = AssignValue<ScriptValue>};
    static ScriptValue Take(const Argument& argument) { return ScriptValue::Read(argument.State, argument.Index); }
    static void Push(lua_State* state, const ScriptValue& value) { value.Push(state); }
};
template <> struct Bind::Convert<OpenArguments> {
    static constexpr ValueType Type{.Kind = ValueKind::Rest};
    static OpenArguments Take(const Argument& argument);
};

template <class T>
    requires(!std::is_same_v<std::remove_cvref_t<T>, ScriptValue>)
ScriptValue::ScriptValue(const T& value) {
    if constexpr (std::is_same_v<T, std::nullptr_t>) {
    } else if constexpr (std::is_same_v<T, bool>) {
        m_Value = value;
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
        m_Value = static_cast<double>(value);
    } else if constexpr (std::is_convertible_v<const T&, const char*>) {
        if (const char* text = value)
            m_Value = std::string(text);
    } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
        m_Value = std::string(std::string_view(value));
    } else if constexpr (std::is_convertible_v<const T&, Object*>) {
        if (Object* object = value)
            m_Value = Instance{object};
    } else if constexpr (Bind::ShapeOf<T> != Bind::Shape::None) {
        Floats floats{Bind::ShapeOf<T>, {}};
        static_assert(sizeof value <= sizeof floats.Values);
        __builtin_memcpy(floats.Values, &value, sizeof value);
        m_Value = floats;
    } else if constexpr (std::is_base_of_v<RefBase, T>) {
        if (Object* object = value.GetObject())
            m_Value = Instance{object};
    } else if constexpr (std::is_same_v<T, ScriptTable> || std::is_same_v<T, ScriptFunction>) {
        if (value)
            m_Value = value;
    } else if constexpr (Bind::Convert<T>::Type.Kind == Bind::ValueKind::Record) {
        if (value)
            m_Value = Record{&Bind::Convert<T>::Type.GetClass(), value};
    } else {
        static_assert(Bind::Convert<T>::Type.Kind == Bind::ValueKind::List, "Not a value that scripts can have.");
        m_Value = List{&Bind::Convert<T>::Type, std::make_shared<T>(value)};
    }
}

template <class T> T ScriptValue::As() const {
    if constexpr (std::is_base_of_v<ScriptReference, T>)
        if (const T* const own = std::get_if<T>(&m_Value)) {
            T value = *own;
            value.HoldAnew();  // in its own state, which may not be the one whose scripts run now
            return value;
        }
    const ScriptArgument argument(*this, Bind::Convert<T>::Type);
    return Bind::Convert<T>::Take(argument.Get());
}
