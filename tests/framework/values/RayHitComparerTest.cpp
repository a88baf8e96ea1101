/*
 * Checks the order of sorted hits: NaN first, then rising distances, with infinity last.
 */
#include "client/framework/values/RayHitComparer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <vector>

TEST(RayHitComparer, PutsTheNearestHitFirstAfterThoseWithoutADistance) {
    std::vector<RayHit> hits(4);
    hits[0].Distance = 3;
    hits[1].Distance = std::numeric_limits<float>::infinity();
    // NaN is neither less nor greater than a number, so a comparer built on < alone would break
    // the strict weak ordering that sort needs.
    hits[2].Distance = std::numeric_limits<float>::quiet_NaN();
    hits[3].Distance = -0.0f;
    std::ranges::sort(hits, RayHitComparer::Comparer);
    EXPECT_TRUE(std::isnan(hits[0].Distance));
    EXPECT_EQ(hits[1].Distance, 0);
    EXPECT_EQ(hits[2].Distance, 3);
    EXPECT_EQ(RayHitComparer::Comparer.Compare(hits[0], hits[0]), 0);
    EXPECT_GT(RayHitComparer::Comparer.Compare(hits[3], hits[2]), 0);
}
