#pragma once

#include "engine/base/Errors.h"
#include "engine/base/Json.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"

#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

// Converts the client's types to and from JSON: numbers, texts, lists, maps with texts as keys, and registered classes,
// whose stored fields are the members of an object.
namespace JsonValue {

// ElementsOf throws TypeError for anything but an array, MembersOf for anything but an object.
std::span<const Json> ElementsOf(const Json& array);
std::span<const JsonMember> MembersOf(const Json& object);
// Sets the stored fields of an instance to the members with their names, which may differ in letter case. A field
// without a member keeps its value.
void ReadRecord(const Json& object, const ClassInfo& type, void* instance);

template <class T> inline constexpr bool IsList = false;
template <class E> inline constexpr bool IsList<std::vector<E>> = true;
template <class T> inline constexpr bool IsMap = false;
template <class V> inline constexpr bool IsMap<OrderedMap<std::string, V>> = true;

// Throws TypeError, FormatError or OverflowError when the JSON can't be a T. JSON null gives an empty T.
template <class T> T Read(const Json& json) {
    if (json.IsNull())
        return T();
    if constexpr (std::is_same_v<T, Json>) {
        return json;
    } else if constexpr (std::is_same_v<T, bool>) {
        return ToInt32(json) != 0;
    } else if constexpr (std::is_enum_v<T>) {
        return static_cast<T>(ToInt32(json));
    } else if constexpr (std::is_integral_v<T>) {
        const std::int64_t number = ToInt64(json);
        if (!std::in_range<T>(number))
            throw OverflowError("The number " + ToText(number) + " is too large.");
        return static_cast<T>(number);
    } else if constexpr (std::is_floating_point_v<T>) {
        return static_cast<T>(ToDouble(json));
    } else if constexpr (std::is_same_v<T, std::string>) {
        return std::string(json.IsArray() || json.IsObject() ? json.Text() : json.TextForm());
    } else if constexpr (IsList<T>) {
        T list;
        for (const Json& element : ElementsOf(json))
            list.push_back(Read<typename T::value_type>(element));
        return list;
    } else if constexpr (IsMap<T>) {
        T map;
        for (const JsonMember& member : MembersOf(json))
            map.insert_or_assign(member.Name, Read<typename T::value_type::second_type>(member.Value));
        return map;
    } else {
        T record;
        ReadRecord(json, Class<T>::Info(), FieldJson::InstanceOf(record));
        return record;
    }
}

template <class T> Json Write(const T& value) {
    if constexpr (std::is_enum_v<T>) {
        return static_cast<std::int64_t>(value);
    } else if constexpr (std::is_convertible_v<const T&, Json>) {
        return value;
    } else if constexpr (IsList<T>) {
        Json list = Json::Array();
        for (const auto& element : value)
            list.Add(Write(element));
        return list;
    } else if constexpr (IsMap<T>) {
        Json map = Json::Object();
        for (const auto& [name, member] : value)
            map.Set(name, Write(member));
        return map;
    } else {
        return FieldJson::Write(const_cast<T&>(value));
    }
}

}  // namespace JsonValue
