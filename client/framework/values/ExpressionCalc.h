#pragma once

#include "engine/base/OrderedMap.h"

#include <string_view>

// What arithmetic expressions are made of, such as "x.5^2+1".
class ExpressionCalc {
public:
    static constexpr std::string_view Operators = "+-*/%^";
    static const OrderedMap<char, int> Precedences;  // "#" stands below all operators

    // Whether there is nothing but small letters, digits, points and operators, in whatever order.
    static bool IsExpression(std::string_view text);
};
