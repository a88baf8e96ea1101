#include "engine/math/Vector.h"
#include "tests/math/Near.h"

#include <gtest/gtest.h>

TEST(Vector, ShortOnesHaveNoDirectionAndCountAsZero) {
    EXPECT_TRUE(Exactly(Vector3(1e-5f, 0, 0).Normalized(), Vector3::Zero));
    EXPECT_TRUE(Exactly(Vector3(1.1e-5f, 0, 0).Normalized(), Vector3::Right));
    EXPECT_TRUE(Vector3(0, 0.9e-5f, 0) == Vector3::Zero);
    EXPECT_FALSE(Vector3(0, 1.1e-5f, 0) == Vector3::Zero);
    EXPECT_FALSE(Exactly(Vector3(0, 1e-20f, 0), Vector3::Zero));
}

TEST(Vector, AnglesAreUnsignedDegrees) {
    EXPECT_FLOAT_EQ(Angle(Vector3(1, 0, 0), Vector3(0, -5, 0)), 90);
    EXPECT_FLOAT_EQ(Angle(Vector2{1, 0}, Vector2{-3, 0}), 180);
    EXPECT_FLOAT_EQ(Angle(Vector2{1, 1}, Vector2{0, 2}), 45);
    EXPECT_EQ(Angle(Vector3::Zero, Vector3::Up), 0);
}

TEST(Vector, SlerpTurnsTheDirectionAndStretchesTheLength) {
    // Half way from a vector of length 2 to one of length 4 lies a vector of length 3, in the direction between the two.
    ExpectNear(Slerp({0, 0, 2}, {4, 0, 0}, 0.5f), {2.1213203f, 0, 2.1213203f});
    ExpectNear(Slerp({0, 0, 2}, {4, 0, 0}, 9), {4, 0, 0});
    ExpectNear(Slerp({0, 0, 0}, {4, 0, 0}, 0.25f), {1, 0, 0});
    ExpectNear(Slerp({1, 1, 0}, {3, 3, 0}, 0.5f), {2, 2, 0});
    // From a vector to its opposite, Slerp turns instead of going through zero.
    EXPECT_NEAR(Slerp({0, 0, 2}, {0, 0, -2}, 0.5f).Length(), 2, 1e-5f);
}

TEST(Vector, SmoothDampMovesLikeASpringThatNeverSwingsBack) {
    Vector3 velocity(1, 0, 0);
    const Vector3 next = SmoothDamp(Vector3(3, 4, 0), Vector3::Zero, velocity, 0.3f, 0.02f);
    ExpectNear(next, {2.9936354f, 3.9681716f, 0});
    ExpectNear(velocity, {-1.5755976f, -3.1122915f, 0});

    // The velocity is too high for the distance: the value stops at the target instead of passing it.
    Vector2 fast{-100, 0};
    EXPECT_TRUE(Exactly(SmoothDamp(Vector2{0.1f, 0}, Vector2{}, fast, 0.3f, 0.02f), Vector2{}));
    EXPECT_TRUE(Exactly(fast, Vector2{}));
}
