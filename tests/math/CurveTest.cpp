/*
 * Checks the value of keyed curves between their keys, beyond both ends and with damaged input. A
 * key holds time, value, and the slopes before and after it.
 */
#include "engine/math/Curve.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

constexpr float Infinity = std::numeric_limits<float>::infinity();

}  // namespace

TEST(Curve, ANewOneIsTheStraightLineToTheLastBit) {
    const Curve line;
    for (const float time : {0.0f, 0.1f, 0.3f, 0.7f, 0.9999999f, 1.0f})
        EXPECT_EQ(line.Evaluate(time), time);
}

TEST(Curve, IsCubicBetweenItsKeysAndFlatBeyondThem) {
    const Curve curve({{2, 1, -1, 0}, {0, 0, 0, 2}});  // the keys can be given in any order
    // At time 1, halfway, the values give 0.5 and the slopes add 0.125 * 2 * (2 + 1) = 0.75,
    // together 1.25.
    const struct {
        float Time, Value;
    } cases[] = {{-5, 0}, {0, 0}, {0.5f, 0.8125f}, {1, 1.25f}, {1.5f, 1.3125f}, {2, 1}, {5, 1}};
    for (const auto& c : cases)
        EXPECT_FLOAT_EQ(curve.Evaluate(c.Time), c.Value) << c.Time;
}

TEST(Curve, WrapsOutsideItsTimeAsTold) {
    Curve curve({{1, 0, 0, 1}, {3, 2, 1, 0}});
    curve.Before = WrapMode::PingPong;
    curve.After = WrapMode::Loop;
    // Here the value is the time minus 1. Ping-pong mirrors 0.5 at the first key to 1.5; the loop
    // takes 3.5 back to 1.5.
    EXPECT_FLOAT_EQ(curve.Evaluate(0.5f), 0.5f);
    EXPECT_FLOAT_EQ(curve.Evaluate(-1.5f), 1.5f);
    EXPECT_FLOAT_EQ(curve.Evaluate(3), 2);
    EXPECT_FLOAT_EQ(curve.Evaluate(3.5f), 0.5f);
    EXPECT_FLOAT_EQ(curve.Evaluate(6), 1);
}

TEST(Curve, StepsAndDamagedKeysDoNoHarm) {
    // An infinite slope holds the value until the next key. Of two keys at one time the later
    // wins, and one at infinity is ignored.
    const Curve steps({{0, 1, 0, Infinity}, {1, 5, 0, 0}, {1, 7, 0, 0}, {2, 7, 0, 0}, {Infinity, 9}});
    EXPECT_EQ(steps.Evaluate(0.99f), 1);
    EXPECT_EQ(steps.Evaluate(1), 7);
    EXPECT_EQ(steps.Evaluate(99), 7);

    EXPECT_EQ(Curve(std::vector<CurveKey>()).Evaluate(1), 0);
    Curve point({{1, 4}});
    point.Before = point.After = WrapMode::Loop;
    EXPECT_EQ(point.Evaluate(0), 4);
    EXPECT_EQ(point.Evaluate(std::numeric_limits<float>::quiet_NaN()), 4);
}
