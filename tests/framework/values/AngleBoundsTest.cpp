/*
 * Checks that setting one end shifts the other by the same amount, while setting the size changes
 * centre and extents but neither end.
 */
#include "client/framework/values/AngleBounds.h"

#include <gtest/gtest.h>

TEST(AngleBounds, MovesAsAWholeAndKeepsItsEndsWhenItsWidthIsSet) {
    AngleBounds bounds(10, 50);
    EXPECT_EQ(bounds.ToString(), "AngleBounds: center[30],extents[20],min[10],max[50]");
    bounds.SetMin(0);
    EXPECT_EQ(bounds.max(), 40);
    bounds.SetMax(45);
    EXPECT_EQ(bounds.min(), 5);
    bounds.SetSize(10);
    EXPECT_EQ(bounds.ToString(), "AngleBounds: center[10],extents[5],min[5],max[45]");
}
