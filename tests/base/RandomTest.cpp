/*
 * Checks the random numbers in two ways: exact values after a known seed, and counts and averages
 * over many draws. The generator is shared by all callers, so each test calls Seed first; this
 * makes even the statistical checks give the same result on each run.
 */
#include "engine/base/Random.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <climits>

TEST(Random, TheSameSeedGivesTheSameNumbersEverywhere) {
    // The expected numbers come from the reference code of the generator, seeded from 7 by its authors' own method.
    Random::Seed(7);
    for (const int expected : {700, 278, 839, 981, 990, 872})
        EXPECT_EQ(Random::Integer(0, 1000), expected);

    Random::Seed(7);
    const Vector3 first = Random::InsideUnitSphere();
    // This draw moves the generator on, so equal points below show that Seed resets it completely.
    Random::Integer(0, 5);
    Random::Seed(7);
    EXPECT_TRUE(Exactly(Random::InsideUnitSphere(), first));
}

TEST(Random, RangesAreKeptAndUsedEvenly) {
    Random::Seed(1);
    std::array<int, 5> counts{};
    float low = 9, high = -9;
    for (int i = 0; i < 50'000; ++i) {
        // The upper end is excluded: -2 to 2 fill the places 0 to 4, and a 3 would make at()
        // throw.
        ++counts.at(std::size_t(Random::Integer(-2, 3) + 2));
        const float value = Random::Float(-0.3f, 0.1f);
        low = std::min(low, value);
        high = std::max(high, value);
    }
    for (const int count : counts)
        EXPECT_NEAR(count, 10'000, 500);
    EXPECT_GE(low, -0.3f);
    EXPECT_LE(high, 0.1f);
    EXPECT_NEAR(low, -0.3f, 1e-4f);
    EXPECT_NEAR(high, 0.1f, 1e-4f);

    EXPECT_EQ(Random::Integer(4, 4), 4);
    EXPECT_EQ(Random::Float(4, 4), 4);
    // The width of this range, 4294967295, doesn't fit into an int.
    Random::Integer(INT_MIN, INT_MAX);
}

TEST(Random, PointsFillTheirShapes) {
    Random::Seed(2);
    Vector3 sum, surfaceSum;
    int innerHalf = 0;
    for (int i = 0; i < 20'000; ++i) {
        const Vector2 flat = Random::InsideUnitCircle();
        EXPECT_LE(flat.Length(), 1);
        // A squared length below 0.5 marks the inner circle with half the area. Points spread
        // evenly over the radius would land there about 14,142 times.
        innerHalf += flat.SquaredLength() < 0.5f;
        const Vector3 inside = Random::InsideUnitSphere(), surface = Random::OnUnitSphere();
        EXPECT_LE(inside.Length(), 1);
        EXPECT_NEAR(surface.Length(), 1, 1e-6f);
        sum += inside;
        surfaceSum += surface;
    }
    EXPECT_NEAR(innerHalf, 10'000, 500);  // the points are spread evenly over the area, not over the radius
    // With no favoured direction, the points cancel out and their average lies near the centre.
    EXPECT_LT((sum / 20'000).Length(), 0.02f);
    EXPECT_LT((surfaceSum / 20'000).Length(), 0.02f);
}
