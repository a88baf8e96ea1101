/*
 * Checks rotations mostly by their effect: a quaternion turns a vector, and the result is compared
 * with the expected one. Angles are in degrees, with x to the right, y up and z forward. EXPECT_EQ
 * compares quaternions by their own ==, which accepts small differences, as the last test shows.
 * The tests share no state.
 */
#include "engine/math/Quaternion.h"
#include "tests/math/Near.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

TEST(Quaternion, AnglesTurnAboutFixedAxesRollFirstYawLast) {
    const struct {
        Vector3 Angles, Vector, Turned;
    } cases[] = {
        {{0, 90, 0}, {0, 0, 1}, {1, 0, 0}},    // positive yaw turns forward to the right
        {{90, 0, 0}, {0, 0, 1}, {0, -1, 0}},   // positive pitch looks down
        {{0, 0, 90}, {1, 0, 0}, {0, 1, 0}},
        {{90, 90, 0}, {0, 0, 1}, {0, -1, 0}},  // pitch before yaw
        {{90, 0, 90}, {1, 0, 0}, {0, 0, 1}},   // roll before pitch
        {{-147.02f, 13.7f, 0}, {0, 0, 1}, {-0.19867f, 0.54435f, -0.81499f}},
    };
    // In the last case the pitch alone gives y = -sin(-147.02) = 0.544 and z = cos(-147.02) =
    // -0.839. The yaw of 13.7 then splits that z into x = -0.199 and z = -0.815.
    for (const auto& c : cases)
        ExpectNear(Quaternion::Euler(c.Angles) * c.Vector, c.Turned);
}

TEST(Quaternion, AnglesReadBackWithPitchInTheQuartersInFront) {
    const struct {
        Vector3 Written, Read;
    } cases[] = {
        {{30, 40, 50}, {30, 40, 50}},   {{-10, -20, -30}, {350, 340, 330}}, {{0, 90, 0}, {0, 90, 0}}, {{0, 810, 0}, {0, 90, 0}},
        {{147, 13, 0}, {33, 193, 180}}, {{90, 30, 10}, {90, 20, 0}},    // gimbal lock, looking straight down: the roll counts as yaw
        {{-90, 30, 10}, {270, 40, 0}},
    };
    // Different angles can describe the same rotation, so a pitch of 147 reads back as 180 - 147 =
    // 33, with yaw and roll half a turn further. In gimbal lock only one combination of yaw and
    // roll is left: 30 - 10 = 20 looking down, 30 + 10 = 40 looking up.
    for (const auto& c : cases)
        ExpectNear(Quaternion::Euler(c.Written).EulerAngles(), c.Read, 1e-3f);

    // Angles just below zero must not be rounded up to 360 degrees.
    const Vector3 almostZero = Quaternion::Euler(-1e-6f, -1e-6f, -1e-6f).EulerAngles();
    // Adding 360 to -1e-6 in float gives exactly 360, because neighbouring floats there are about
    // 3e-5 apart.
    EXPECT_LT(almostZero.x, 360);
    EXPECT_LT(almostZero.y, 360);
    EXPECT_LT(almostZero.z, 360);
}

TEST(Quaternion, AProductAppliesItsRightSideFirst) {
    const Quaternion yaw = Quaternion::Euler(0, 90, 0), pitch = Quaternion::Euler(90, 0, 0);
    // Pitch takes up to forward, and yaw then takes forward to the right. In the other order yaw
    // leaves up as it is, and pitch takes it to forward.
    ExpectNear((yaw * pitch) * Vector3(0, 1, 0), {1, 0, 0});
    ExpectNear((pitch * yaw) * Vector3(0, 1, 0), {0, 0, 1});
    ExpectNear((yaw * yaw.Inverse()) * Vector3(1, 2, 3), {1, 2, 3});
}

TEST(Quaternion, WhatIsNoRotationCountsAsNone) {
    const Quaternion zero{0, 0, 0, 0}, yaw = Quaternion::Euler(0, 90, 0);
    const float nan = std::numeric_limits<float>::quiet_NaN();
    ExpectNear(zero * Vector3(1, 2, 3), {1, 2, 3});
    EXPECT_EQ(zero * yaw, yaw);
    EXPECT_EQ(yaw * zero, yaw);
    EXPECT_EQ(Slerp(zero, yaw, 1), yaw);
    EXPECT_EQ(zero.Normalized(), Quaternion::Identity);
    EXPECT_EQ((Quaternion{nan, 0, 0, 1}).Normalized(), Quaternion::Identity);
    // The square of 1e30 overflows a float, so the length can't simply be computed from squares in
    // float. Equal y and w make a yaw of 90.
    EXPECT_EQ((Quaternion{0, 1e30f, 0, 1e30f}).Normalized(), yaw);
    EXPECT_EQ(Quaternion::Look({0, 0, 0}), Quaternion::Identity);
    EXPECT_EQ(Quaternion::FromTo({0, 0, 0}, {1, 0, 0}), Quaternion::Identity);
}

TEST(Quaternion, FromToTakesTheShortestTurn) {
    const Vector3 directions[] = {{0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}, {1, 0, 0}, {-1, 0, 0}, {1, 2, 3}, {-1, -2, -3}};
    for (const Vector3& from : directions) {
        for (const Vector3& to : directions) {
            const Quaternion turn = Quaternion::FromTo(from, to);
            ExpectNear(turn * from.Normalized(), to.Normalized());
            // A turn with an additional twist about the target direction would pass the check
            // above, but its angle would be larger.
            EXPECT_NEAR(Angle(turn, Quaternion::Identity), Angle(from, to), 1e-3f);
        }
    }
    // Half a turn is made about the vertical axis if possible: a character who turns back stays upright.
    ExpectNear(Quaternion::FromTo({0, 0, 1}, {0, 0, -1}) * Vector3::Up, Vector3::Up);
}

TEST(Quaternion, LookKeepsUpAsUprightAsItCan) {
    const Quaternion look = Quaternion::Look({1, 1, 0});
    ExpectNear(look * Vector3::Forward, {std::sqrt(0.5f), std::sqrt(0.5f), 0});
    ExpectNear(look * Vector3::Right, {0, 0, -1});
    ExpectNear(Quaternion::Look({0, 0, 2}, {1, 0, 0}) * Vector3::Up, {1, 0, 0});
    ExpectNear(Quaternion::Look({0, -3, 0}) * Vector3::Forward, {0, -1, 0});
    for (const Vector3& backward : {Vector3(0, 0, -1), Vector3(-1, 0, -1), Vector3(-1, -1, -1), Vector3(1, -5, 0)})
        ExpectNear(Quaternion::Look(backward) * Vector3::Forward, backward.Normalized());
}

TEST(Quaternion, BlendsTheShorterWayRoundAndNoFurther) {
    const Quaternion left = Quaternion::Euler(0, 170, 0), right = Quaternion::Euler(0, -170, 0);
    // The shorter way from 170 to -170 leads through 180 and is 20 degrees long; a quarter of it
    // is 5.
    EXPECT_NEAR(Slerp(left, right, 0.25f).EulerAngles().y, 175, 1e-3f);
    EXPECT_NEAR(Lerp(left, right, 0.5f).EulerAngles().y, 180, 1e-3f);

    const Quaternion start, quarter = Quaternion::Euler(0, 90, 0);
    EXPECT_NEAR(Slerp(start, quarter, 0.25f).EulerAngles().y, 22.5f, 1e-3f);
    EXPECT_NEAR(Lerp(start, quarter, 0.25f).EulerAngles().y, 21.598f, 1e-3f);  // Lerp turns more slowly near its ends
    // Amounts outside 0 to 1 stop at the nearer end.
    EXPECT_EQ(Slerp(start, quarter, 7), quarter);
    EXPECT_EQ(Lerp(start, quarter, -7), start);
}

TEST(Quaternion, EqualMeansNearlyTheSame) {
    EXPECT_TRUE(Quaternion::Euler(0, 0.1f, 0) == Quaternion::Identity);   // dot product 0.9999996
    EXPECT_FALSE(Quaternion::Euler(0, 0.2f, 0) == Quaternion::Identity);  // 0.9999985
    // Here one float step in the dot product shifts its arc cosine by about 0.004 degrees, far
    // more than this tolerance.
    EXPECT_NEAR(Angle(Quaternion::Euler(0, 0.2f, 0), Quaternion::Identity), 0.2f, 1e-4f);
}
