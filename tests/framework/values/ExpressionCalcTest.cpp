/*
 * Checks that an expression is judged by its characters alone, so that empty and malformed ones
 * pass too, and that each listed operator has a higher precedence than '#'.
 */
#include "client/framework/values/ExpressionCalc.h"

#include <gtest/gtest.h>

TEST(ExpressionCalc, LooksOnlyAtTheCharacters) {
    for (const char* const expression : {"", "1+2*3", "x.5^2", "a%b-c/d", "+-"})
        EXPECT_TRUE(ExpressionCalc::IsExpression(expression)) << expression;
    for (const char* const other : {"1 + 2", "(1)", "X", "1,5", "#", "é", "１", "a`", "z{"})
        EXPECT_FALSE(ExpressionCalc::IsExpression(other)) << other;
    for (const char sign : ExpressionCalc::Operators)
        EXPECT_GT(ExpressionCalc::Precedences.at(sign), ExpressionCalc::Precedences.at('#')) << sign;
}
