/*
 * Evaluates Lua expressions on vectors, rotations, colours, shapes and the Math functions, and
 * compares their text with the expected one. Each case is independent, and the edge cases pin down
 * limits and tolerances that scripts can come to rely on.
 */
#include "tests/script/ScriptFixture.h"

class ScriptVectors : public ScriptFixture {};

TEST_F(ScriptVectors, HaveTheUsualOperations) {
    // Lerp stops at its end, so 2 acts as 1. A vector of length 1e-6 normalizes to zero, and a
    // difference of 0.000001 still counts as equal while 0.0001 doesn't. A Rect leaves out its
    // right edge, x = 10, but Bounds of size 2 include their corner at 1. Ray normalizes its
    // direction, so At(2) is 2 units away. An unknown layer adds nothing to the mask: 33 is 32 +
    // 1.
    const std::pair<const char*, const char*> cases[] = {
        {"Vector3(1, 2, 3) + Vector3(1, 1, 1) * 2 - Vector3(0, 0, 1) / 2", "(3.0, 4.0, 4.5)"},
        {"-Vector3.Up", "(0.0, -1.0, 0.0)"},
        {"Vector3(0, 3, 4).Normalized", "(0.0, 0.6, 0.8)"},
        {"Vector3(0, 0, 1e-6).Normalized", "(0.0, 0.0, 0.0)"},
        {"Vector3(0, 3, 4).Length", "5"},
        {"Vector3.Lerp(Vector3.Zero, Vector3.One, 2)", "(1.0, 1.0, 1.0)"},
        {"Vector3.Slerp(Vector3.Right, Vector3.Up, 0.5)", "(0.7, 0.7, 0.0)"},
        {"Vector3.Cross(Vector3.Right, Vector3.Up)", "(0.0, 0.0, 1.0)"},
        {"Vector3.Angle(Vector3.Right, Vector3.Up)", "90"},
        {"Vector3.MoveTowards(Vector3.Zero, Vector3(0, 10, 0), 4)", "(0.0, 4.0, 0.0)"},
        {"Vector3(1, 2, 3) == Vector3(1, 2, 3.000001)", "true"},
        {"Vector3(1, 2, 3) == Vector3(1, 2, 3.0001)", "false"},
        {"Vector2(3, 4).Length + Vector2.Distance(Vector2.Zero, Vector2(6, 8))", "15"},
        {"Vector4(1, 2, 3, 4) * 2", "(2.0, 4.0, 6.0, 8.0)"},
        {"Quaternion.Euler(0, 90, 0) * Vector3.Forward", "(1.0, 0.0, 0.0)"},
        {"(Quaternion.Euler(0, 90, 0) * Quaternion.Euler(0, 90, 0)).EulerAngles", "(0.0, 180.0, 0.0)"},
        {"Quaternion.Look(Vector3.Right) == Quaternion.Euler(0, 90, 0)", "true"},
        {"Quaternion.Slerp(Quaternion.Identity, Quaternion.Euler(0, 90, 0), 0.5).EulerAngles", "(0.0, 45.0, 0.0)"},
        {"Color.Red * 0.5 + Color(0, 1, 0, 0)", "(0.500, 1.000, 0.000, 0.500)"},
        {"Rect(0, 0, 10, 10):Contains(Vector2(0, 5))", "true"},
        {"Rect(0, 0, 10, 10):Contains(Vector2(10, 5))", "false"},
        {"Ray(Vector3.Zero, Vector3(0, 5, 0)):At(2)", "(0.0, 2.0, 0.0)"},
        {"Plane(Vector3.Up, Vector3(0, 3, 0)):Hit(Ray(Vector3.Zero, Vector3.Up))", "3"},
        {"Bounds(Vector3.Zero, Vector3.One * 2):Contains(Vector3(1, 1, 1))", "true"},
        {"Layers.MaskOfNames('UI', 'Default', 'No such layer')", "33"},
        {"Math.Round(0.5) + Math.Round(1.5) + Math.Round(2.4) + Math.Round(-0.5)", "4"},
        {"Math.AngleDifference(350, 10)", "20"},
        {"select('#', Math.SmoothDamp(0, 1, 0, 0.3, 0.1))", "2"},
    };
    // The inner parentheses cut an expression to its first result. Lua's tostring makes the text,
    // so booleans are "true" here, not "True".
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(Run(std::string("return tostring((") + expression + "))"), expected) << expression;
    // Each access to a constant gives a new value, so scripts can't change it.
    EXPECT_EQ(Run("Vector3.Zero.x = 5 Color.Red.g = 1 return Vector3.Zero.x + Color.Red.g"), "0");
}
