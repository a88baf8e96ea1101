#pragma once

#include "engine/base/Json.h"
#include "engine/object/Class.h"

#include <type_traits>

// The stored fields of any registered class or record as JSON: an object whose members are named after the fields, in
// the order of registration. The BeforeWrite and AfterRead hooks of the instance and of the records in it run.
//
// Vectors are objects with members x, y, z, w, colours with r, g, b, a; an enumeration is its number, a reference the
// Id of the object that it refers to, which is valid only until the program ends.
namespace FieldJson {

Json Write(const ClassInfo& type, void* instance);
// Fields that the JSON doesn't name keep their value, members that are no field are passed over. Throws a TypeError,
// FormatError or OverflowError, with the field's name, for a value that its field can't take.
void Read(const Json& json, const ClassInfo& type, void* instance);

template <class T> void* InstanceOf(T& value) {
    if constexpr (std::is_base_of_v<Object, T>)
        return static_cast<Object*>(&value);
    else
        return &value;
}
template <class T> Json Write(T& value) { return Write(Class<T>::Info(), InstanceOf(value)); }
template <class T> void Read(const Json& json, T& value) { Read(json, Class<T>::Info(), InstanceOf(value)); }

}  // namespace FieldJson
