/*
 * Checks planes, boxes and rectangles, mostly with values that can be worked out by hand,
 * including rays that miss and edges that just touch.
 */
#include "engine/math/Bounds.h"
#include "engine/math/Matrix.h"
#include "engine/math/Plane.h"
#include "engine/math/Rect.h"
#include "tests/math/Near.h"

#include <gtest/gtest.h>

TEST(Plane, FacesTheSideFromWhichItsPointsRunClockwise) {
    const Plane floor({0, 2, 0}, {0, 2, 1}, {1, 2, 0});
    ExpectNear(floor.Normal, {0, 1, 0});
    EXPECT_FLOAT_EQ(floor.DistanceTo({7, 5, 7}), 3);
    EXPECT_FLOAT_EQ(floor.DistanceTo({7, -1, 7}), -3);
    EXPECT_TRUE(floor.OnSameSide({0, 3, 0}, {9, 9, 9}));
    EXPECT_FALSE(floor.OnSameSide({0, 3, 0}, {0, 1, 0}));
}

TEST(Plane, IsHitByRaysTowardsItFromEitherSide) {
    const Plane floor({0, 3, 0}, {0, 2, 0});
    // The ray's direction is scaled to length 1, so it falls 0.6 per unit. From 6 down to 2 takes
    // 4 / 0.6 = 20 / 3.
    const Ray falling({0, 6, 0}, {0, -3, 4});
    ASSERT_TRUE(floor.Hit(falling));
    EXPECT_FLOAT_EQ(*floor.Hit(falling), 20 / 3.0f);
    ExpectNear(falling.At(*floor.Hit(falling)), {0, 2, 16 / 3.0f});
    EXPECT_TRUE(floor.Hit(Ray({0, 0, 0}, {0, 1, 0})));
    EXPECT_FALSE(floor.Hit(Ray({0, 6, 0}, {0, 1, 0})));
    EXPECT_FALSE(floor.Hit(Ray({0, 6, 0}, {1, 0, 0})));
}

TEST(Bounds, GrowTurnAndAreHit) {
    Bounds box{{0, 0, 0}, {1, 1, 1}};
    // The box reached from -1 to 1 and now ends at 3, so its middle moves to 1.
    box.Include(Vector3(3, 0, 0));
    ExpectNear(box.Center, {1, 0, 0});
    ExpectNear(box.Extents, {2, 1, 1});
    box.Include(Bounds{{0, 5, 0}, {1, 1, 1}});
    ExpectNear(box.Max(), {3, 6, 1});

    const Bounds beam{{0, 0, 0}, {3, 1, 1}};
    // Scaling makes the extents 6, 1, 1, positive despite the -2; the quarter turn then swaps x
    // and z.
    ExpectNear(beam.Transformed(Matrix::Placement({5, 0, 0}, Quaternion::Euler(0, 90, 0), {-2, 1, 1})).Extents, {1, 1, 6});

    EXPECT_FLOAT_EQ(*beam.Hit(Ray({-5, 0, 0}, {1, 0, 0})), 2);
    // A ray that starts inside hits at once.
    EXPECT_FLOAT_EQ(*beam.Hit(Ray({0, 0, 0}, {1, 0, 0})), 0);
    EXPECT_FALSE(beam.Hit(Ray({-5, 0, 0}, {-1, 0, 0})));
    EXPECT_FALSE(beam.Hit(Ray({-5, 2, 0}, {1, 0, 0})));
    EXPECT_FALSE(beam.Hit(Ray({-5, 0, 0}, {1, 1, 0})));
}

TEST(Rect, ContainsItsLowerEdgesOnly) {
    // Reaches from 10, 20 up to, but not including, 40, 60. Rectangles that only share an edge
    // don't overlap.
    const Rect area{10, 20, 30, 40};
    EXPECT_TRUE(area.Contains({10, 20}));
    EXPECT_FALSE(area.Contains({40, 30}));
    EXPECT_FALSE(area.Contains({20, 60}));
    EXPECT_FALSE(area.Overlaps({40, 20, 5, 5}));
    EXPECT_TRUE(area.Overlaps({39, 59, 5, 5}));
}
