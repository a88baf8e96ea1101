/*
 * Compares two vectors component by component, so that a failure names the one that differs.
 */
#pragma once

#include "engine/math/Vector.h"

#include <gtest/gtest.h>

inline void ExpectNear(const Vector3& actual, const Vector3& expected, float tolerance = 2e-5f) {
    EXPECT_NEAR(actual.x, expected.x, tolerance);
    EXPECT_NEAR(actual.y, expected.y, tolerance);
    EXPECT_NEAR(actual.z, expected.z, tolerance);
}
