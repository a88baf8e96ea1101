#pragma once

#include "engine/base/AnyValue.h"

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

// A text is no JSON, or a value has more than 200 levels.
class JsonError : public std::runtime_error {
public:
    JsonError(const std::string& text, int line, int column) : std::runtime_error(text), Line(line), Column(column) {}
    int Line, Column;  // where the text is no JSON, from 1, the column in bytes; 0 for too many levels
};

struct JsonMember;

// One JSON value with everything below it. Integers and reals are kept apart, members keep their order, and are found
// by name in constant time. Copies are cheap: they share their content until one of them is changed.
class Json {
public:
    enum class Kind : std::uint8_t { Null, Bool, Integer, Real, Text, Array, Object };

    Json() = default;
    Json(std::nullptr_t) {}
    Json(std::same_as<bool> auto value) : Json(Kind::Bool, static_cast<std::int64_t>(value)) {}
    template <class T>
        requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
    Json(T value) : Json(Kind::Integer, static_cast<std::int64_t>(value)) {
        if constexpr (std::is_unsigned_v<T> && sizeof(T) == 8)
            if (value > INT64_MAX)
                *this = static_cast<double>(value);
    }
    Json(double value) : Json(Kind::Real, value) {}
    Json(float value);  // by its shortest decimal form, so that 0.1f is written as 0.1
    Json(std::string_view text);
    Json(const std::string& text) : Json(std::string_view(text)) {}
    Json(const char* text) : Json(text ? Json(std::string_view(text)) : Json()) {}
    static Json Array();
    static Json Array(std::span<Json> elements);  // takes them over
    static Json Object();

    Json(const Json& other) noexcept;
    Json(Json&& other) noexcept : m(other.m) { other.m = Content(); }
    Json& operator=(Json other) noexcept {
        std::swap(m, other.m);
        return *this;
    }
    ~Json() {
        if (m.Length == InNode)
            Release();
    }

    // Reads one value, at most 200 levels deep. Bytes are decoded by their byte-order mark, else as UTF-8. A text that
    // is empty or only white space reads as null. An integer that doesn't fit 64 bits with sign becomes a real. Throws JsonError.
    static Json Parse(std::string_view bytes);
    // The same, but such an integer becomes a text: order numbers and the like need all their digits.
    static Json ParseWithDigits(std::string_view bytes);
    // Replaces the escapes of unpaired UTF-16 surrogates by "\ufffd": servers cut names in the middle of a character.
    static std::string WithoutHalves(std::string_view text);
    // Return the value as JSON: without white space between its parts, or over several lines, for people.
    std::string Write() const;
    std::string WriteIndented() const;
    std::string TextForm() const;  // as ToText gives it
    double NumberForm() const;     // as ToDouble gives it

    Kind GetKind() const { return m.Type; }
    bool IsNull() const { return m.Type == Kind::Null; }
    bool IsText() const { return m.Type == Kind::Text; }
    bool IsArray() const { return m.Type == Kind::Array; }
    bool IsObject() const { return m.Type == Kind::Object; }

    // Return the value. Throw TypeError when it is of another kind, but Real also takes an integer. For a value whose kind
    // isn't certain, use ToInt32, ToInt64, ToDouble and ToText, which convert.
    bool Bool() const;
    std::int64_t Integer() const;
    double Real() const;
    std::string_view Text() const;  // valid until this Json is changed, moved or destroyed

    // The elements of an array and the members of an object, in their order, and how many there are. None for all other kinds.
    std::size_t Count() const;
    std::span<const Json> Elements() const;
    std::span<const JsonMember> Members() const;

    // An element or a member; null when there is none, so a path can be followed without a test at each step.
    const Json& operator[](std::size_t index) const;
    const Json& operator[](std::string_view name) const;
    const Json& operator[](int index) const { return (*this)[static_cast<std::size_t>(index)]; }
    const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    const Json* Find(std::string_view name) const;  // tells a missing member from one that is null

    // Add appends an element to an array, and Set sets a member of an object. A null value first becomes an array or an object. Both return
    // *this. They throw TypeError for all other kinds, and JsonError when the value would be more than 200 levels deep.
    Json& Add(Json value);
    Json& Set(std::string_view name, Json value);  // a name that is there keeps its place
    bool Remove(std::string_view name);

    bool operator==(const Json& other) const;  // members in any order; 1 and 1.0 differ

    AnyValue AsAny() const;

private:
    struct Node;
    struct TextNode;
    struct ArrayNode;
    struct ObjectNode;

    // A short text stands in the value itself, a number or boolean in its last eight bytes. Longer texts, arrays and objects are in
    // a node, which all copies share.
    static constexpr std::uint8_t InNode = 0xff;
    struct alignas(8) Content {
        Kind Type = Kind::Null;
        std::uint8_t Length = 0;  // of a short text, or InNode
        char Bytes[14] = {};
    };

    template <class T> Json(Kind kind, T number) {
        static_assert(sizeof number == 8);
        m.Type = kind;
        std::memcpy(m.Bytes + 6, &number, 8);
    }
    template <class T> T Get() const {
        T number;
        std::memcpy(&number, m.Bytes + 6, 8);
        return number;
    }

    enum class LongIntegers : std::uint8_t { Reals, Texts };
    static Json Parse(std::string_view bytes, LongIntegers as);
    static Json Own(Kind kind, Node* node);
    void Release() noexcept;
    void Expect(Kind kind) const;
    int Depth() const;
    ArrayNode& OwnArray();  // not shared, with room for one more
    ObjectNode& OwnObject();

    Content m;
};

struct JsonMember {
    std::string Name;
    Json Value;
};

// Texts as they are, arrays and objects as JSON.
std::string ToText(const std::same_as<Json> auto& value) { return value.TextForm(); }
// Converts like ToDouble of an AnyValue, and also reads the texts "Infinity", "-Infinity" and "NaN", as which Write stores these numbers.
double ToDouble(const std::same_as<Json> auto& value) { return value.NumberForm(); }
