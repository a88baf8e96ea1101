#pragma once

#include "engine/base/AnyValue.h"

#include <cstddef>
#include <string>
#include <string_view>

// Fills the places in a pattern with the text forms of the arguments:
//
//     {0}        the first argument
//     {0,8}      at least 8 characters wide, to the right; {0,-8} to the left
//     {0:0.00}   a number with two decimals; halves are rounded away from zero
//     {0:00}     at least two digits; # is a digit that is left out when it isn't needed
//     {0:X}      hexadecimal; X4 with at least 4 digits; x in small letters
//     {0:F}      two decimals, F3 three; N the same with commas between thousands; D4 at least 4 digits
//     {0:yyyy-MM-dd HH:mm:ss}   parts of a date
//     {{ and }}  one brace
//
// Throws FormatError when the pattern has a stray brace or a malformed placeholder, names an argument that isn't there, or wants a form
// that a number doesn't have. The same function serves logs and the texts for players, so patterns may come from outside.
std::string FormatList(std::string_view pattern, const AnyValue* arguments, std::size_t count);

template <class... A> std::string Format(std::string_view pattern, const A&... arguments) {
    const AnyValue list[] = {AnyValue(arguments)..., AnyValue()};
    return FormatList(pattern, list, sizeof...(A));
}

// One number in one of the forms above, without braces: FormatNumber(0.5, "0.00"). Other values keep their text form.
std::string FormatNumber(const AnyValue& number, std::string_view form);
