#pragma once

#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

#include <cstddef>
#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

class ClassInfo;
class Curve;
class SceneObject;
template <class T> class Class;

// What a stored field can hold. Code that reads, writes, copies or lists fields only has to know these kinds, not the classes.
enum class FieldKind : std::uint8_t {
    Bool,
    Int,
    Int64,
    Float,
    Double,
    Text,
    Enum,
    Vector2,
    Vector3,
    Vector4,
    Quaternion,
    Color,
    Rect,
    Curve,
    Reference,  // Ref<T> or Use<T>: an object or component of the same scene or template, or an asset
    List,       // std::vector<T>, or the stored listeners of an Event
    Record,     // a registered class that doesn't derive from Object, by value
};

// Describes one C++ type of a stored field. Plain data, one constant for each type.
struct FieldType {
    FieldKind Kind;
    std::uint32_t Size;

    // Enum, Reference and Record: the registered type. That of an enumeration has the names of its values.
    const ClassInfo& (*GetClass)() = nullptr;

    // List
    const FieldType* Element = nullptr;
    std::size_t (*Count)(const void* list) = nullptr;
    const void* (*First)(const void* list) = nullptr;
    void* (*Resize)(void* list, std::size_t count) = nullptr;  // returns the first element
    bool CountsUse = false;                                    // Reference: it is a Use<T>
};

// Whether values of this kind can be copied with memcpy.
constexpr bool IsPlain(FieldKind kind) { return kind != FieldKind::Text && kind < FieldKind::Curve; }

template <class T> constexpr FieldType FieldTypeOf();

namespace detail {

// Event has a specialisation, too: it is saved as the list of its stored listeners.
template <class T> struct IsList : std::false_type {};
template <class T> struct IsList<std::vector<T>> : std::true_type {
    using Element = T;
    static std::vector<T>& In(std::vector<T>& list) { return list; }
};
template <class T> auto& ListIn(const void* list) { return IsList<T>::In(*const_cast<T*>(static_cast<const T*>(list))); }
template <class T> struct IsReference : std::false_type {};
template <class T> struct IsReference<Ref<T>> : std::true_type {
    using Target = T;
    static constexpr bool Uses = false;
};
template <class T> struct IsReference<Use<T>> : std::true_type {
    using Target = T;
    static constexpr bool Uses = true;
};

template <class T> constexpr FieldKind KindOf() {
    if constexpr (std::is_same_v<T, bool>)
        return FieldKind::Bool;
    else if constexpr (std::is_enum_v<T>)
        return FieldKind::Enum;
    else if constexpr (std::is_integral_v<T> && sizeof(T) == 4)
        return FieldKind::Int;
    else if constexpr (std::is_integral_v<T> && sizeof(T) == 8)
        return FieldKind::Int64;
    else if constexpr (std::is_same_v<T, float>)
        return FieldKind::Float;
    else if constexpr (std::is_same_v<T, double>)
        return FieldKind::Double;
    else if constexpr (std::is_same_v<T, std::string>)
        return FieldKind::Text;
    else if constexpr (std::is_same_v<T, ::Vector2>)
        return FieldKind::Vector2;
    else if constexpr (std::is_same_v<T, ::Vector3>)
        return FieldKind::Vector3;
    else if constexpr (std::is_same_v<T, ::Vector4>)
        return FieldKind::Vector4;
    else if constexpr (std::is_same_v<T, ::Quaternion>)
        return FieldKind::Quaternion;
    else if constexpr (std::is_same_v<T, ::Color>)
        return FieldKind::Color;
    else if constexpr (std::is_same_v<T, ::Rect>)
        return FieldKind::Rect;
    else if constexpr (std::is_same_v<T, ::Curve>)
        return FieldKind::Curve;
    else if constexpr (IsReference<T>::value)
        return FieldKind::Reference;
    else if constexpr (IsList<T>::value)
        return FieldKind::List;
    else
        return FieldKind::Record;
}

template <class T> inline constexpr FieldType TypeConstant = FieldTypeOf<T>();

}  // namespace detail

template <class T> constexpr FieldType FieldTypeOf() {
    FieldType type{detail::KindOf<T>(), sizeof(T)};
    if constexpr (detail::KindOf<T>() == FieldKind::Enum || detail::KindOf<T>() == FieldKind::Record) {
        static_assert(!std::is_enum_v<T> || sizeof(T) == 4, "Stored enumerations are 32 bits wide.");
        type.GetClass = []() -> const ClassInfo& { return Class<T>::Info(); };
    } else if constexpr (detail::KindOf<T>() == FieldKind::Reference) {
        type.GetClass = []() -> const ClassInfo& { return Class<typename detail::IsReference<T>::Target>::Info(); };
        type.CountsUse = detail::IsReference<T>::Uses;
    } else if constexpr (detail::KindOf<T>() == FieldKind::List) {
        static_assert(!std::is_same_v<T, std::vector<bool>>, "Use a list of integers.");
        type.Element = &detail::TypeConstant<typename detail::IsList<T>::Element>;
        type.Count = [](const void* list) { return detail::ListIn<T>(list).size(); };
        type.First = [](const void* list) -> const void* { return detail::ListIn<T>(list).data(); };
        type.Resize = [](void* list, std::size_t count) -> void* {
            detail::ListIn<T>(list).resize(count);
            return detail::ListIn<T>(list).data();
        };
    }
    return type;
}
