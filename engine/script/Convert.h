#pragma once

#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Plane.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Ray.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

struct lua_State;
class ClassInfo;
template <class T> class Class;

// How values are passed between scripts and native code. Here, each C++ type is only described. All that is the same
// for several types is in Convert.cpp and ReadArgument.cpp.
namespace Bind {

enum class ValueKind : std::uint8_t {
    Bool,
    Integer,   // also enumerations
    Real,
    Text,
    Floats,    // vectors, rotations, colours, areas, rays: plain values of a few floats
    Object,    // classes derived from Object, by reference
    Record,    // any other registered class; scripts share it with native code, or get a copy
    Type,      // a registered class itself
    Table,
    Function,
    List,
    Any,
    Rest,      // all arguments from here on
    Output,    // an output parameter: scripts pass anything there, and get the value as a further result
};

// Plain values that scripts have as tables, each an instance of the Lua class with the same name.
enum class Shape : std::uint8_t { None, Vector2, Vector3, Vector4, Quaternion, Color, Rect, Ray, Bounds, Plane };

const char* NameOf(Shape shape);

// Whether all fields are floats. Such values can be passed as separate numbers: see ComesAsNumbers in ShapeFields.h.
constexpr bool IsPlain(Shape shape) { return shape >= Shape::Vector2 && shape <= Shape::Rect; }

// One argument on its way into native code, checked and converted as far as its kind allows.
struct Argument {
    union {
        bool Truth;
        std::int64_t Integer;
        double Real;
        float Floats[6];
        struct {
            const char* Data;  // null when the text is missing
            std::size_t Size;
        } Text;
        struct {
            void* Target;      // the Object, or the record as the class that was asked for
            const std::shared_ptr<void>* Owner;
        } Instance;
        const ClassInfo* Type;
    };
    lua_State* State;  // with Index: the value's place on the Lua stack, for the kinds that are read from there
    int Index;
    bool IsMissing;    // nil or a destroyed object, where the type allows it
};

// Functions for a std::vector whose element type the caller doesn't know.
struct ListAccess {
    std::shared_ptr<void> (*Make)();
    std::size_t (*Count)(const void* list);
    void (*Resize)(void* list, std::size_t count);
    void* (*At)(void* list, std::size_t index);
};

struct ValueType {
    ValueKind Kind;
    std::uint8_t Size = 0;            // of an integer, in bytes
    Shape Form = Shape::None;
    bool MayBeMissing = false;        // nil is fine
    const ClassInfo& (*GetClass)() = nullptr;
    const ValueType* Element = nullptr;  // of a list's elements, or of an output parameter's value
    const ListAccess* List = nullptr;
    void (*Push)(lua_State*, const void* value) = nullptr;
    void (*Assign)(void* value, const Argument& argument) = nullptr;
};

// To scripts: each pushes one value on the Lua stack; only PushNumbers pushes several.
void PushNil(lua_State* state);
void PushBool(lua_State* state, bool value);
void PushNumber(lua_State* state, double value);
void PushText(lua_State* state, std::string_view text);
void PushFloats(lua_State* state, Shape shape, const float* floats);
int PushNumbers(lua_State* state, const float* floats, int count);  // returns the count
void PushObject(lua_State* state, const Object* object);
void PushRecord(lua_State* state, const ClassInfo& type, std::shared_ptr<void> record);
// Pushes a record as its actual class, `whole`, if that is registered and derived from `type`. `start` is where the
// whole record begins.
void PushWhole(lua_State* state, const ClassInfo& type, const std::shared_ptr<void>& record, const std::type_info& whole, void* start);
void PushType(lua_State* state, const ClassInfo* type);

// Says what one C++ type is to scripts: a constant `Type`, `Take` from an argument and `Push` to a script.
template <class T> struct Convert;

template <class T> void PushValue(lua_State* state, const void* value) { Convert<T>::Push(state, *static_cast<const T*>(value)); }
template <class T> void AssignValue(void* value, const Argument& argument) { *static_cast<T*>(value) = Convert<T>::Take(argument); }

template <class T> void Push(lua_State* state, const T& value) { Convert<T>::Push(state, value); }
inline void Push(lua_State* state, const char* text) { text ? PushText(state, text) : PushNil(state); }
inline void Push(lua_State* state, std::string_view text) { PushText(state, text); }
inline void Push(lua_State* state, std::nullptr_t) { PushNil(state); }

template <> struct Convert<bool> {
    static constexpr ValueType Type{.Kind = ValueKind::Bool, .Push = PushValue<bool>, .Assign = AssignValue<bool>};
    static bool Take(const Argument& argument) { return argument.Truth; }
    static void Push(lua_State* state, bool value) { PushBool(state, value); }
};

template <class T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>)
struct Convert<T> {
    static constexpr ValueType Type{.Kind = ValueKind::Integer, .Size = sizeof(T), .Push = PushValue<T>, .Assign = AssignValue<T>};
    static T Take(const Argument& argument) { return static_cast<T>(argument.Integer); }
    static void Push(lua_State* state, T value) { PushNumber(state, static_cast<double>(value)); }
};

template <class T>
    requires std::is_floating_point_v<T>
struct Convert<T> {
    static constexpr ValueType Type{.Kind = ValueKind::Real, .Push = PushValue<T>, .Assign = AssignValue<T>};
    static T Take(const Argument& argument) { return static_cast<T>(argument.Real); }
    static void Push(lua_State* state, T value) { PushNumber(state, static_cast<double>(value)); }
};

// Texts and byte strings alike: every byte is kept. For a parameter that may be nil, use std::optional<std::string>.
template <> struct Convert<std::string> {
    static constexpr ValueType Type{.Kind = ValueKind::Text, .Push = PushValue<std::string>, .Assign = AssignValue<std::string>};
    static std::string Take(const Argument& argument) { return {argument.Text.Data, argument.Text.Size}; }
    static void Push(lua_State* state, const std::string& value) { PushText(state, value); }
};
template <> struct Convert<std::string_view> {
    static constexpr ValueType Type{.Kind = ValueKind::Text, .Push = PushValue<std::string_view>};
    static std::string_view Take(const Argument& argument) { return {argument.Text.Data, argument.Text.Size}; }
    static void Push(lua_State* state, std::string_view value) { PushText(state, value); }
};

template <class T> inline constexpr Shape ShapeOf = Shape::None;
template <> inline constexpr Shape ShapeOf<Vector2> = Shape::Vector2;
template <> inline constexpr Shape ShapeOf<Vector3> = Shape::Vector3;
template <> inline constexpr Shape ShapeOf<Vector4> = Shape::Vector4;
template <> inline constexpr Shape ShapeOf<Quaternion> = Shape::Quaternion;
template <> inline constexpr Shape ShapeOf<Color> = Shape::Color;
template <> inline constexpr Shape ShapeOf<Rect> = Shape::Rect;
template <> inline constexpr Shape ShapeOf<Ray> = Shape::Ray;
template <> inline constexpr Shape ShapeOf<Bounds> = Shape::Bounds;
template <> inline constexpr Shape ShapeOf<Plane> = Shape::Plane;

template <class T>
    requires(ShapeOf<T> != Shape::None)
struct Convert<T> {
    static constexpr ValueType Type{.Kind = ValueKind::Floats, .Form = ShapeOf<T>, .Push = PushValue<T>, .Assign = AssignValue<T>};
    static T Take(const Argument& argument) {
        T value;
        static_assert(sizeof(T) <= sizeof argument.Floats && std::is_trivially_copyable_v<T>);
        __builtin_memcpy(static_cast<void*>(&value), argument.Floats, sizeof value);
        return value;
    }
    static void Push(lua_State* state, const T& value) { PushFloats(state, ShapeOf<T>, reinterpret_cast<const float*>(&value)); }
};

template <> struct Convert<const ClassInfo*> {
    static constexpr ValueType Type{.Kind = ValueKind::Type, .MayBeMissing = true, .Push = PushValue<const ClassInfo*>};
    static const ClassInfo* Take(const Argument& argument) { return argument.Type; }
    static void Push(lua_State* state, const ClassInfo* type) { PushType(state, type); }
};
template <> struct Convert<ClassInfo> {
    static constexpr ValueType Type{.Kind = ValueKind::Type};
    static const ClassInfo& Take(const Argument& argument) { return *argument.Type; }
    static void Push(lua_State* state, const ClassInfo& type) { PushType(state, &type); }
};

template <class T> const ClassInfo& ClassOf() { return Class<std::remove_const_t<T>>::Info(); }

// Engine objects, by pointer or checked reference. Scripts may pass nil.
template <class T>
    requires std::is_base_of_v<Object, T>
struct Convert<T*> {
    static constexpr ValueType Type{.Kind = ValueKind::Object, .MayBeMissing = true, .GetClass = ClassOf<T>, .Push = PushValue<T*>};
    static T* Take(const Argument& argument) { return static_cast<T*>(static_cast<Object*>(argument.Instance.Target)); }
    static void Push(lua_State* state, const Object* object) { PushObject(state, object); }
};
template <class R, class T> struct ConvertReference {
    static constexpr ValueType Type{
        .Kind = ValueKind::Object, .MayBeMissing = true, .GetClass = ClassOf<T>, .Push = PushValue<R>, .Assign = AssignValue<R>};
    static R Take(const Argument& argument) { return R(static_cast<T*>(static_cast<Object*>(argument.Instance.Target))); }
    static void Push(lua_State* state, const R& reference) { PushObject(state, reference.Get()); }
};
template <class T> struct Convert<Ref<T>> : ConvertReference<Ref<T>, T> {};
template <class T> struct Convert<Use<T>> : ConvertReference<Use<T>, T> {};
template <class T> struct Convert<Keep<T>> : ConvertReference<Keep<T>, T> {};

template <class T> void PushShared(lua_State* state, const std::shared_ptr<T>& record) {
    if constexpr (std::is_polymorphic_v<T>) {
        if (record)
            return PushWhole(state, ClassOf<T>(), record, typeid(*record), dynamic_cast<void*>(record.get()));
    }
    PushRecord(state, ClassOf<T>(), record);
}

// Other registered classes. Scripts may hold a record longer than the call lasts, so they share it with native code or get a copy.
template <class T> struct ConvertShared {
    static constexpr ValueType Type{
        .Kind = ValueKind::Record,
        .MayBeMissing = true,
        .GetClass = ClassOf<T>,
        .Push = PushValue<std::shared_ptr<T>>,
        .Assign = AssignValue<std::shared_ptr<T>>};
    static std::shared_ptr<T> Take(const Argument& argument) {
        if (!argument.Instance.Target)
            return nullptr;
        return {*argument.Instance.Owner, static_cast<T*>(argument.Instance.Target)};
    }
    static void Push(lua_State* state, const std::shared_ptr<T>& record) {
        PushShared(state, std::const_pointer_cast<std::remove_const_t<T>>(record));
    }
};
template <class T> struct Convert<std::shared_ptr<T>> : ConvertShared<T> {};

template <class T>
    requires(std::is_class_v<T> && !std::is_base_of_v<Object, T>)
struct Convert<T*> {
    static constexpr ValueType Type{.Kind = ValueKind::Record, .MayBeMissing = true, .GetClass = ClassOf<T>, .Push = PushValue<T*>};
    static T* Take(const Argument& argument) { return static_cast<T*>(argument.Instance.Target); }
    static void Push(lua_State* state, T* record) {
        static_assert(
            requires { record->weak_from_this(); },
            "Scripts may hold it longer than it lives: return a std::shared_ptr, or derive it from "
            "std::enable_shared_from_this.");
        using Shared = std::remove_const_t<T>;
        if (record)
            PushShared(state, std::shared_ptr<Shared>(const_cast<Shared*>(record)->shared_from_this(), const_cast<Shared*>(record)));
        else
            PushNil(state);
    }
};

struct RecordByValue {};
template <class T>
    requires(std::is_class_v<T> && ShapeOf<T> == Shape::None)
struct Convert<T> : RecordByValue {
    static constexpr ValueType Type{.Kind = ValueKind::Record, .GetClass = ClassOf<T>, .Push = PushValue<T>, .Assign = AssignValue<T>};
    static const T& Take(const Argument& argument) { return *static_cast<const T*>(argument.Instance.Target); }
    static void Push(lua_State* state, const T& record) { PushRecord(state, ClassOf<T>(), std::make_shared<T>(record)); }
};

// The object itself, never missing: a parameter `T&`.
template <class T> struct Instance {
    static constexpr bool IsObject = std::is_base_of_v<Object, T>;
    static constexpr ValueType Type{.Kind = IsObject ? ValueKind::Object : ValueKind::Record, .GetClass = ClassOf<T>};
    static T& Take(const Argument& argument) {
        if constexpr (IsObject)
            return *static_cast<T*>(static_cast<Object*>(argument.Instance.Target));
        else
            return *static_cast<T*>(argument.Instance.Target);
    }
};

// Lists. For a list of bytes, scripts may also pass a string. A script's table is copied into a new list; a list that
// came from native code is passed on as it is, so that whoever takes a std::shared_ptr sees later changes.
void PushList(lua_State* state, const ValueType& type, std::shared_ptr<void> list);
std::shared_ptr<void> TakeList(const Argument& argument, const ValueType& type);

template <class T> inline constexpr ListAccess ListAccessOf{
    .Make = []() -> std::shared_ptr<void> { return std::make_shared<std::vector<T>>(); },
    .Count = [](const void* list) { return static_cast<const std::vector<T>*>(list)->size(); },
    .Resize = [](void* list, std::size_t count) { static_cast<std::vector<T>*>(list)->resize(count); },
    .At = [](void* list, std::size_t index) -> void* { return &(*static_cast<std::vector<T>*>(list))[index]; }};

template <class T> struct Convert<std::vector<T>> {
    using List = std::vector<T>;
    static constexpr ValueType Type{
        .Kind = ValueKind::List,
        .Element = &Convert<T>::Type,
        .List = &ListAccessOf<T>,
        .Push = PushValue<List>,
        .Assign = AssignValue<List>};
    static List Take(const Argument& argument) { return *static_cast<const List*>(TakeList(argument, Type).get()); }
    static void Push(lua_State* state, const List& list) { PushList(state, Type, std::make_shared<List>(list)); }
};
// Scripts may keep a list longer than its objects live, so what they get holds checked references.
template <class T>
    requires std::is_base_of_v<Object, T>
struct Convert<std::vector<T*>> {
    using Checked = std::vector<Ref<T>>;
    static constexpr ValueType Type = [] {
        ValueType type = Convert<Checked>::Type;
        type.Push = PushValue<std::vector<T*>>;
        type.Assign = AssignValue<std::vector<T*>>;
        return type;
    }();
    static std::vector<T*> Take(const Argument& argument) {
        std::vector<T*> objects;
        for (const Ref<T>& reference : Convert<Checked>::Take(argument))
            objects.push_back(reference.Get());
        return objects;
    }
    static void Push(lua_State* state, const std::vector<T*>& objects) {
        Convert<Checked>::Push(state, Checked(objects.begin(), objects.end()));
    }
};
template <class T> struct Convert<std::shared_ptr<std::vector<T>>> {
    using List = std::shared_ptr<std::vector<T>>;
    static constexpr ValueType Type{
        .Kind = ValueKind::List,
        .MayBeMissing = true,
        .Element = &Convert<T>::Type,
        .List = &ListAccessOf<T>,
        .Push = PushValue<List>,
        .Assign = AssignValue<List>};
    static List Take(const Argument& argument) {
        return argument.IsMissing ? nullptr : std::static_pointer_cast<std::vector<T>>(TakeList(argument, Type));
    }
    static void Push(lua_State* state, const List& list) { PushList(state, Type, list); }
};

// Returns the type with nil allowed, too. Push and Assign are left to the caller, since they depend on the C++ type.
constexpr ValueType OrMissing(ValueType type) {
    type.MayBeMissing = true;
    type.Push = nullptr;
    type.Assign = nullptr;
    return type;
}
template <class T> struct Convert<std::optional<T>> {
    static constexpr ValueType Type = [] {
        ValueType type = OrMissing(Convert<T>::Type);
        type.Push = PushValue<std::optional<T>>;
        type.Assign = AssignValue<std::optional<T>>;
        return type;
    }();
    static std::optional<T> Take(const Argument& argument) {
        if (argument.IsMissing)
            return std::nullopt;
        return Convert<T>::Take(argument);
    }
    static void Push(lua_State* state, const std::optional<T>& value) { value ? Convert<T>::Push(state, *value) : PushNil(state); }
};

}  // namespace Bind
