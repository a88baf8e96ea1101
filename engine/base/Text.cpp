/*
 * Turns values into text and back, and cuts, compares and changes texts. Numbers go through Real
 * or Whole, which use std::to_chars and so ignore the locale; vectors, colors and the like go
 * through Tuple. The Parse functions strip the text with NumberText and then demand that
 * std::from_chars reads all of it. Nothing here keeps state, and texts are handled byte by byte.
 */
#include "engine/base/Text.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Format.h"
#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Ray.h"
#include "engine/math/Rect.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <initializer_list>
#include <utility>

namespace {

// `digits` counts significant digits. Trailing zeros are dropped, and large or tiny values get an
// exponent: with 7 digits, 0.1f gives "0.1" and 12345678 gives "1.234568E+07".
std::string Real(double value, int digits) {
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return value > 0 ? "Infinity" : "-Infinity";
    if (value == 0)
        return "0";  // also for -0
    char text[32];
    // The error isn't looked at, because 15 digits with sign, point and exponent fit into 32
    // characters.
    const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits).ptr;
    std::replace(text, end, 'e', 'E');
    return {text, end};
}

template <class T> std::string Whole(T value) {
    // The longest 64-bit numbers take 20 characters, sign included.
    char text[24];
    return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

std::string Tuple(std::initializer_list<float> values, std::string_view form = "0.0") {
    std::string text = "(";
    for (const float value : values) {
        // More than the bracket means that a value went before.
        if (text.size() > 1)
            text += ", ";
        text += FormatNumber(value, form);
    }
    return text + ")";
}

// Bytes of characters outside ASCII lie outside both ranges, so UTF-8 sequences pass through
// unchanged.
constexpr char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }
constexpr char Upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - ('a' - 'A')) : c; }

constexpr std::string_view WhiteSpace = " \t\n\v\f\r";

// Returns the text without white space around it, and without a plus sign, which std::from_chars doesn't accept.
std::string_view NumberText(std::string_view text) {
    text = Trim(text);
    // "+5" becomes "5", but "+-5" keeps its plus, so that std::from_chars rejects it instead of
    // reading -5.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-')
        text.remove_prefix(1);
    return text;
}

}  // namespace

std::string ToText(float value) { return Real(value, 7); }
std::string ToText(double value) { return Real(value, 15); }
// With an overload for each of these types, std::int64_t and std::size_t match exactly, whichever
// type they stand for. Smaller types are promoted to int, so a char gives its number.
std::string ToText(int value) { return Whole(value); }
std::string ToText(unsigned value) { return Whole(value); }
std::string ToText(long value) { return Whole(value); }
std::string ToText(unsigned long value) { return Whole(value); }
std::string ToText(long long value) { return Whole(value); }
std::string ToText(unsigned long long value) { return Whole(value); }

std::string ToText(const Vector2& v) { return Tuple({v.x, v.y}); }
std::string ToText(const Vector3& v) { return Tuple({v.x, v.y, v.z}); }
std::string ToText(const Vector4& v) { return Tuple({v.x, v.y, v.z, v.w}); }
std::string ToText(const Quaternion& q) { return Tuple({q.x, q.y, q.z, q.w}); }
std::string ToText(const Color& c) { return Tuple({c.r, c.g, c.b, c.a}, "0.000"); }
std::string ToText(const Rect& r) { return Tuple({r.x, r.y, r.width, r.height}); }
std::string ToText(const Ray& ray) { return ToText(ray.Origin) + " " + ToText(ray.Direction); }
std::string ToText(const Bounds& box) { return ToText(box.Center) + " " + ToText(box.Extents); }

std::string detail::EnumText(const std::type_info& type, std::int64_t value) {
    const std::string_view name = EnumNames::Find(type, value);
    return name.empty() ? Whole(value) : std::string(name);
}

std::optional<std::int64_t> ParseInteger(std::string_view text) {
    text = NumberText(text);
    std::int64_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Reading stops without an error at the first character that doesn't fit, so "12x" is caught
    // only by comparing the end. Empty text and overflow do set the error.
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

std::optional<std::int32_t> ParseInt32(std::string_view text) {
    const auto number = ParseInteger(text);
    // "3000000000" fits into 64 bits and is turned down here rather than cut off.
    if (!number || !std::in_range<std::int32_t>(*number))
        return std::nullopt;
    return static_cast<std::int32_t>(*number);
}

std::optional<double> ParseNumber(std::string_view text) {
    text = NumberText(text);
    // std::from_chars would also accept words such as "inf".
    if (text.find_first_not_of("+-.0123456789eE") != text.npos)
        return std::nullopt;
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The characters alone don't make a number: "1-2" passes the check above but stops at the
    // minus. "1e999" is out of range.
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

std::vector<std::string> Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    // Cuts off one part per round. "a,,b" gives "a", "" and "b"; "a," ends with an empty part, and
    // an empty text gives one empty part.
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        parts.emplace_back(text.substr(0, end));
    parts.emplace_back(text);
    return parts;
}

std::string_view Trim(std::string_view text) {
    const std::size_t begin = text.find_first_not_of(WhiteSpace);
    // The result is a view of the argument and mustn't outlive its characters. Once a first
    // character is found, the last is sure to exist.
    return begin == text.npos ? std::string_view() : text.substr(begin, text.find_last_not_of(WhiteSpace) + 1 - begin);
}

std::string ToLower(std::string_view text) {
    std::string changed(text);
    std::transform(changed.begin(), changed.end(), changed.begin(), Lower);
    return changed;
}

std::string ToUpper(std::string_view text) {
    std::string changed(text);
    std::transform(changed.begin(), changed.end(), changed.begin(), Upper);
    return changed;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    // Given both ends, std::equal returns false for different lengths instead of reading too far.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}

std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
    // An empty text would be found at 0 again and again, and the loop would never end.
    if (what.empty())
        return std::string(text);
    std::string replaced;
    // Goes on behind the part found, so inserted text isn't searched: "aaa" with "aa" replaced by
    // "a" gives "aa".
    for (std::size_t found; (found = text.find(what)) != text.npos; text.remove_prefix(found + what.size()))
        replaced.append(text.substr(0, found)).append(with);
    return replaced.append(text);
}
