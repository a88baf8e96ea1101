/*
 * Runs short Lua scripts and compares the resulting text, covering arithmetic, vector scaling and
 * quaternion rotation.
 */
#include "tests/script/ScriptFixture.h"

TEST_F(ScriptFixture, Starts) {
    EXPECT_EQ(Run("return 1 + 1"), "2");
    EXPECT_EQ(Run("return tostring(Vector3(1, 2, 3) * 2)"), "(2.0, 4.0, 6.0)");
    EXPECT_EQ(Run("return tostring(Quaternion.Euler(-147.02, 13.7, 0) * Vector3.forward)"), "(-0.2, 0.5, -0.8)");
}
