#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

struct Bounds;
struct Color;
struct Quaternion;
struct Ray;
struct Rect;
struct Vector2;
struct Vector3;
struct Vector4;

// ToText returns the text form of a value. It is the same in logs, texts for players and scripts, and on every machine: the
// decimal point is always a dot. Other classes have a ToText of their own, declared beside the class.

std::string ToText(float value);   // up to 7 significant digits
std::string ToText(double value);  // up to 15
std::string ToText(int value);
std::string ToText(unsigned value);
std::string ToText(long value);
std::string ToText(unsigned long value);
std::string ToText(long long value);
std::string ToText(unsigned long long value);

std::string ToText(std::same_as<bool> auto value) { return value ? "True" : "False"; }

inline std::string ToText(std::string_view text) { return std::string(text); }
inline std::string ToText(const std::string& text) { return text; }
inline std::string ToText(const char* text) { return text ? text : ""; }
inline std::string ToText(std::nullptr_t) { return {}; }

std::string ToText(const Vector2& value);  // "(1334.0, 751.0)"
std::string ToText(const Vector3& value);
std::string ToText(const Vector4& value);
std::string ToText(const Quaternion& value);
std::string ToText(const Color& value);
std::string ToText(const Rect& value);
std::string ToText(const Ray& value);
std::string ToText(const Bounds& value);

namespace detail {
std::string EnumText(const std::type_info& type, std::int64_t value);
}

// Returns the name that is registered for this value of the enumeration, or its number if there is none.
template <class E>
    requires std::is_enum_v<E>
std::string ToText(E value) {
    return detail::EnumText(typeid(E), static_cast<std::int64_t>(value));
}

// Read a text that is one number. A sign and white space around it are allowed. No value for any other text, or if the number
// doesn't fit the type.
std::optional<std::int64_t> ParseInteger(std::string_view text);
std::optional<std::int32_t> ParseInt32(std::string_view text);
std::optional<double> ParseNumber(std::string_view text);  // with fraction and exponent

// The parts between the separators, empty ones included; one part when there is no separator.
std::vector<std::string> Split(std::string_view text, char separator);
std::string_view Trim(std::string_view text);
// For the next three functions, only the letters A to Z have an upper and a lower case.
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);
std::string Replace(std::string_view text, std::string_view what, std::string_view with);
