/*
 * Checks rounding, angles, repeating ranges and smooth movement at the values where simple
 * formulas go wrong: halves, overflow, NaN, negative input and time steps of zero.
 */
#include "engine/math/Math.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(Math, WholeNumbersRoundAsTheRulesOfTheGameExpect) {
    const struct {
        float Value;
        // Nearest takes halves to the even number: 1.5 and 2.5 both give 2. Values too large for
        // an int stop at its limits, and NaN gives 0.
        int Truncated, Nearest, Floor, Ceil;
    } cases[] = {
        {0.05f * 30, 1, 2, 1, 2},  // 1.5
        {0.15f * 30, 4, 4, 4, 5},  // 4.5
        {-2.5f, -2, -2, -3, -2},
        {-0.6f, 0, -1, -1, 0},
        {1e20f, 2147483647, 2147483647, 2147483647, 2147483647},
        {-INFINITY, -2147483647 - 1, -2147483647 - 1, -2147483647 - 1, -2147483647 - 1},
        {NAN, 0, 0, 0, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Math::TruncateToInt(c.Value), c.Truncated) << c.Value;
        EXPECT_EQ(Math::RoundToInt(c.Value), c.Nearest) << c.Value;
        EXPECT_EQ(Math::FloorToInt(c.Value), c.Floor) << c.Value;
        EXPECT_EQ(Math::CeilToInt(c.Value), c.Ceil) << c.Value;
    }
}

TEST(Math, AnglesDifferByTheShorterWay) {
    const struct {
        float From, To, Difference;
    } cases[] = {{350, 10, 20}, {10, 350, -20}, {0, 180, 180}, {180, 0, 180}, {0, 181, -179}, {0, 1080, 0}, {-90, 720, 90}};
    for (const auto& c : cases)
        EXPECT_FLOAT_EQ(Math::AngleDifference(c.From, c.To), c.Difference) << c.From << " to " << c.To;
}

TEST(Math, RepeatAndPingPongStayInTheirRange) {
    EXPECT_FLOAT_EQ(Math::Repeat(7.5f, 3), 1.5f);
    EXPECT_FLOAT_EQ(Math::Repeat(-0.5f, 3), 2.5f);
    EXPECT_EQ(Math::Repeat(3, 3), 0);
    // In float, 3 - 1e-9 rounds to 3 itself, which must not be returned because the range excludes
    // its end.
    EXPECT_LT(Math::Repeat(-1e-9f, 3), 3);
    EXPECT_FLOAT_EQ(Math::PingPong(4, 3), 2);
    EXPECT_FLOAT_EQ(Math::PingPong(-1, 3), 1);
}

TEST(Math, SmoothDampGlidesToItsTarget) {
    // Values on the way from 0 to 1 in steps of 1/60 s, computed with a higher precision.
    const float expected[] = {0.0444592f, 0.1440079f, 0.2638582f, 0.3845131f, 0.4958947f, 0.5935714f};
    // The velocity is passed by reference and carries over from step to step, so each expected
    // value depends on all the steps before it.
    float value = 0, velocity = 0;
    for (const float next : expected)
        EXPECT_NEAR(value = Math::SmoothDamp(value, 1, velocity, 0.1f, 1 / 60.0f), next, 1e-6f);
    EXPECT_NEAR(velocity, 5.419048f, 1e-5f);

    // Time that stands still changes nothing.
    EXPECT_EQ(Math::SmoothDamp(0.3f, 1, velocity, 0.1f, 0), 0.3f);
    EXPECT_NEAR(velocity, 5.419048f, 1e-5f);

    // The speed is too high for the distance: the value stops at the target instead of passing it, and no speed is left.
    velocity = 100;
    EXPECT_EQ(Math::SmoothDamp(0.9f, 1, velocity, 0.1f, 0.1f), 1);
    EXPECT_EQ(velocity, 0);
    // The same from the other side: coming down from 1.1, it must stop at 1 too.
    velocity = -100;
    EXPECT_EQ(Math::SmoothDamp(1.1f, 1, velocity, 0.1f, 0.1f), 1);
    EXPECT_EQ(velocity, 0);

    // From 350 to 10 the short way leads up through 360, so the angle grows instead of falling by
    // 340.
    velocity = 0;
    EXPECT_NEAR(Math::SmoothDampAngle(350, 10, velocity, 0.2f, 0.02f), 350.34527f, 1e-4f);
}
