#pragma once

#include "engine/base/OrderedMap.h"

#include <string_view>

// What arithmetic expressions are made of, such as "x^2+1.5".
class ExpressionCalc {
public:
    static constexpr std::string_view Operators = "+-*/%^";
    static const OrderedMap<char, int> Precedences;  // the higher, the sooner applied; "#" is no operator, and has the lowest

    // Whether there is nothing but small letters, digits, points and operators, in whatever order.
    static bool IsExpression(std::string_view text);
};
