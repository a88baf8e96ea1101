/*
 * Ranks the operators and checks a text one character at a time, so empty text passes, but spaces,
 * capitals and brackets don't.
 */
#include "client/framework/values/ExpressionCalc.h"

#include <algorithm>

const OrderedMap<char, int> ExpressionCalc::Precedences{{'#', -1}, {'+', 0}, {'-', 0}, {'*', 1}, {'/', 1}, {'%', 1}, {'^', 2}};

bool ExpressionCalc::IsExpression(std::string_view text) {
    return std::ranges::all_of(
        text, [](char c) { return Operators.find(c) != Operators.npos || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '.'; });
}
