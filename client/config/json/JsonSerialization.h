/*
 * Gives collections the shape of records with registered fields, so that they can be stored as
 * JSON. A list is itself the saved field, whereas a dictionary or bit array is a working form,
 * copied into saved fields before writing and rebuilt from them after reading. The To methods
 * return references to the working form, so changes made through them reach the saved fields at
 * the next write.
 */
#pragma once

#include "engine/base/Errors.h"
#include "engine/base/OrderedMap.h"
#include "engine/object/Class.h"

#include <algorithm>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

// Wrap collections for FieldJson, which only reads and writes records:
//
//     JsonSerialization<int> list({1, 2});                 {"list":[1,2]}
//     JsonSerialization<std::string, int> map({{"a", 1}}); {"keys":["a"],"values":[1]}
//     JsonSerializationBitArray bits({true, false});       {"flags":"01"}
template <class... T> class JsonSerialization;

namespace detail {
// Returns the name under which a specialization is registered. Each one that the program uses is a class of its own.
template <class T> const char* NameOfSerialization() {
    // Being static, the string keeps the returned pointer valid, and there is one for each T. It
    // is made at the first call, so the initializers of the s_Class objects can use it.
    static const std::string name = std::string("JsonSerialization ") + typeid(T).name();
    return name.c_str();
}
}  // namespace detail

template <class T>
class JsonSerialization<T> {
public:
    // Using s_Class here makes its definition be instantiated. A static member of a template that
    // nothing uses isn't created, and the class would then not be registered.
    JsonSerialization() { static_cast<void>(&s_Class); }
    explicit JsonSerialization(std::vector<T> list) : JsonSerialization() { m_List = std::move(list); }
    std::vector<T>& ToList() { return m_List; }

private:
    static const Class<JsonSerialization> s_Class;

    std::vector<T> m_List;
};

template <class Key, class Value>
class JsonSerialization<Key, Value> {
public:
    using Dictionary = OrderedMap<Key, Value>;

    JsonSerialization() { static_cast<void>(&s_Class); }
    explicit JsonSerialization(Dictionary dictionary) : JsonSerialization() { m_Dictionary = std::move(dictionary); }
    Dictionary& ToDictionary() { return m_Dictionary; }

private:
    static const Class<JsonSerialization> s_Class;

    void FillLists() {
        // Without clearing, a second write would repeat the entries of the first.
        m_Keys.clear();
        m_Values.clear();
        for (const auto& [key, value] : m_Dictionary) {
            m_Keys.push_back(key);
            m_Values.push_back(value);
        }
    }
    // Drops keys without a value, and values without a key.
    void FillDictionary() {
        m_Dictionary.clear();
        // Pairs by position up to the end of the shorter list: keys ["a", "b"] with values [1]
        // give only "a": 1. A repeated key makes try_emplace return false, as it doesn't replace
        // an entry.
        for (std::size_t i = 0; i < std::min(m_Keys.size(), m_Values.size()); ++i)
            if (!m_Dictionary.try_emplace(m_Keys[i], m_Values[i]).second)
                throw KeyError("The same key stands twice in a stored dictionary.");
    }

    std::vector<Key> m_Keys;
    std::vector<Value> m_Values;
    Dictionary m_Dictionary;
};

class JsonSerializationBitArray {
public:
    JsonSerializationBitArray() = default;
    explicit JsonSerializationBitArray(std::vector<bool> bits) : m_Bits(std::move(bits)) {}
    std::vector<bool>& ToBitArray() { return m_Bits; }

private:
    static const Class<JsonSerializationBitArray> s_Class;

    void FillFlags();
    void FillBits();

    std::string m_Flags;  // one character a bit, the highest first
    std::vector<bool> m_Bits;
};

template <class T>
const Class<JsonSerialization<T>> JsonSerialization<T>::s_Class(
    detail::NameOfSerialization<JsonSerialization>(), [](Builder<JsonSerialization>& c) { c.Saved("list", &JsonSerialization::m_List); });

template <class Key, class Value>
const Class<JsonSerialization<Key, Value>> JsonSerialization<Key, Value>::s_Class(
    detail::NameOfSerialization<JsonSerialization>(), [](Builder<JsonSerialization>& c) {
        // m_Dictionary isn't saved itself; the two lists stand for it.
        c.Saved("keys", &JsonSerialization::m_Keys);
        c.Saved("values", &JsonSerialization::m_Values);
        c.template BeforeWrite<&JsonSerialization::FillLists>();
        c.template AfterRead<&JsonSerialization::FillDictionary>();
    });
