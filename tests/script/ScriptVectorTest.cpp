#include "tests/script/ScriptFixture.h"

class ScriptVectors : public ScriptFixture {};

TEST_F(ScriptVectors, HaveTheUsualOperations) {
    const std::pair<const char*, const char*> cases[] = {
        {"Vector3(1, 2, 3) + Vector3(1, 1, 1) * 2 - Vector3(0, 0, 1) / 2", "(3.0, 4.0, 4.5)"},
        {"-Vector3.up", "(0.0, -1.0, 0.0)"},
        {"Vector3(0, 3, 4).normalized", "(0.0, 0.6, 0.8)"},
        {"Vector3(0, 0, 1e-6).normalized", "(0.0, 0.0, 0.0)"},
        {"Vector3(0, 3, 4).magnitude", "5"},
        {"Vector3.Lerp(Vector3.zero, Vector3.one, 2)", "(1.0, 1.0, 1.0)"},
        {"Vector3.Slerp(Vector3.right, Vector3.up, 0.5)", "(0.7, 0.7, 0.0)"},
        {"Vector3.Cross(Vector3.right, Vector3.up)", "(0.0, 0.0, 1.0)"},
        {"Vector3.Angle(Vector3.right, Vector3.up)", "90"},
        {"Vector3.MoveTowards(Vector3.zero, Vector3(0, 10, 0), 4)", "(0.0, 4.0, 0.0)"},
        {"Vector3(1, 2, 3) == Vector3(1, 2, 3.000001)", "true"},
        {"Vector3(1, 2, 3) == Vector3(1, 2, 3.0001)", "false"},
        {"Vector2(3, 4).magnitude + Vector2.Distance(Vector2.zero, Vector2(6, 8))", "15"},
        {"Vector4(1, 2, 3, 4) * 2", "(2.0, 4.0, 6.0, 8.0)"},
        {"Quaternion.Euler(0, 90, 0) * Vector3.forward", "(1.0, 0.0, 0.0)"},
        {"(Quaternion.Euler(0, 90, 0) * Quaternion.Euler(0, 90, 0)).eulerAngles", "(0.0, 180.0, 0.0)"},
        {"Quaternion.LookRotation(Vector3.right) == Quaternion.Euler(0, 90, 0)", "true"},
        {"Quaternion.Slerp(Quaternion.identity, Quaternion.Euler(0, 90, 0), 0.5).eulerAngles", "(0.0, 45.0, 0.0)"},
        {"Color.red * 0.5 + Color(0, 1, 0, 0)", "(0.500, 1.000, 0.000, 0.500)"},
        {"Rect(0, 0, 10, 10):Contains(Vector2(0, 5))", "true"},
        {"Rect(0, 0, 10, 10):Contains(Vector2(10, 5))", "false"},
        {"Ray(Vector3.zero, Vector3(0, 5, 0)):GetPoint(2)", "(0.0, 2.0, 0.0)"},
        {"select(2, Plane(Vector3.up, Vector3(0, 3, 0)):Raycast(Ray(Vector3.zero, Vector3.up)))", "3"},
        {"Bounds(Vector3.zero, Vector3.one * 2):Contains(Vector3(1, 1, 1))", "true"},
        {"LayerMask.GetMask('UI', 'Default', 'No such layer')", "33"},
        {"Mathf.Round(0.5) + Mathf.Round(1.5) + Mathf.Round(2.4) + Mathf.Round(-0.5)", "4"},
        {"Mathf.DeltaAngle(350, 10)", "20"},
        {"select('#', Mathf.SmoothDamp(0, 1, 0, 0.3, 0.1))", "2"},
    };
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(Run(std::string("return tostring((") + expression + "))"), expected) << expression;
    // A constant is a new value each time.
    EXPECT_EQ(Run("Vector3.zero.x = 5 Color.red.g = 1 return Vector3.zero.x + Color.red.g"), "0");
}
