/*
 * Steps Catmull-Rom and Bezier curves along their control points and compares places, derivatives
 * and end reports with values worked out by hand. The curves hold their points as shared objects,
 * so a test can move a point or drop its own list while a curve is in use. A curve keeps its
 * progress between calls: each expected value depends on the steps before it in the same test.
 * Ends are reported through callbacks that the constructors take.
 */
#include "client/demos/splines/BezierCurveC.h"
#include "client/demos/splines/BezierCurveQ.h"
#include "client/demos/splines/CatmullRomSpline.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <gmock/gmock.h>

#include <limits>

namespace {

std::vector<SplinePoint> Points(const std::vector<Vector3>& places) {
    std::vector<SplinePoint> points;
    for (const Vector3& place : places)
        points.push_back(std::make_shared<MySplineVector>(place));
    return points;
}
std::vector<SplinePoint> Line(int count) {
    std::vector<Vector3> places;
    for (int i = 0; i < count; ++i)
        places.emplace_back(static_cast<float>(i), 0.0f);
    return Points(places);
}

// A control point whose place can change after a curve has taken it. A curve notices only if it
// asks Position() again for later calculations.
struct Follower : SplineVector {
    Vector3 At;
    Vector3 Position() const override { return At; }
};

// A NaN coordinate makes the comparison false and so counts as a failure.
testing::AssertionResult IsAt(const Vector3& place, float x, float y, float z) {
    return (Distance(place, {x, y, z}) < 1e-4f ? testing::AssertionSuccess() : testing::AssertionFailure()) << ToText(place);
}

}  // namespace

TEST(CatmullRomSpline, NeedsFourPoints) {
    for (int count = 0; count < 4; ++count)
        EXPECT_THROW(CatmullRomSpline(Line(count)), RangeError);
    EXPECT_THROW(CatmullRomSpline({nullptr, nullptr, nullptr, nullptr}), RangeError);
    EXPECT_NO_THROW(CatmullRomSpline(Line(4)));
}

TEST(CatmullRomSpline, GoesFromPointToPointAndSaysOnceThatItIsOver) {
    int ends = 0;
    CatmullRomSpline* spline = nullptr;
    // The callback adds 1 only if DidReachEndOfCurve() is already true while it runs. The pointer
    // is set after construction, so the constructor must not call back.
    CatmullRomSpline line(Line(4), [&] { ends += spline->DidReachEndOfCurve(); });
    spline = &line;
    EXPECT_EQ(line.GetCurvature(), 0);
    EXPECT_TRUE(IsAt(line.GetTangentAtCurrentTime(), 2, 0, 0));
    // With points at 0, 1, 2 and 3, the curve runs from 1 to 2. Each step is time times speed: 1 +
    // 0.5 = 1.5, back by 0.2 to 1.3, on by 0.7 to 2. Arriving there is not yet reported, only the
    // step after it is.
    EXPECT_TRUE(IsAt(line.UpdateCurveAtSpeed(0.1f, 5), 1.5f, 0, 0));
    EXPECT_TRUE(IsAt(line.UpdateCurveAtSpeed(0.1f, -2), 1.3f, 0, 0));
    EXPECT_TRUE(IsAt(line.UpdateCurveAtSpeed(0.1f, 7), 2, 0, 0));
    EXPECT_EQ(ends, 0);
    EXPECT_TRUE(IsAt(line.UpdateCurveAtSpeed(0.1f, 5), 2, 0, 0));
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(IsAt(line.GetNormal(), 0, 0, 0));
    for (const SplinePoint& late : Line(5))
        line.AddVector(late);
    EXPECT_TRUE(IsAt(line.UpdateCurveAtSpeed(0.1f, 5), 2, 0, 0));
    EXPECT_EQ(ends, 1);
}

// However high the speed, a call of UpdateCurveAtSpeed leads no further than to the next control point. Points that are added before the
// end make the curve longer.
TEST(CatmullRomSpline, FinishesOneStretchAtATime) {
    int ends = 0;
    std::vector<SplinePoint> points = Line(5);
    CatmullRomSpline line(points, [&ends] { ++ends; });
    points.clear();
    // The sixth point, at 5, lets the curve go on to 4. Here the steps overshoot, so the end is
    // reported in the same call that arrives.
    line.AddVector(Line(6).back());
    for (const float x : {2.0f, 3.0f, 4.0f}) {
        EXPECT_EQ(ends, 0);
        EXPECT_TRUE(IsAt(line.UpdateCurveAtSpeed(1, 100), x, 0, 0));
    }
    EXPECT_EQ(ends, 1);
}

TEST(CatmullRomSpline, BendsWithPointsThatMove) {
    const auto moving = std::make_shared<Follower>();
    std::vector<SplinePoint> points = Points({{0, 0}, {1, 0}, {2, 0}, {3, 0}});
    points[2] = moving;
    moving->At = {1, 1, 0};
    CatmullRomSpline curve(points);
    // GetTangentAtCurrentTime returns twice the first derivative: at the beginning, P2 - P0 = (1, 1).
    // Get2ndDerivativeAtCurrentTime returns twice the second one: 2 (2 P0 - 5 P1 + 4 P2 - P3) = (-8, 8).
    EXPECT_TRUE(IsAt(curve.GetTangentAtCurrentTime(), 1, 1, 0));
    EXPECT_TRUE(IsAt(curve.Get2ndDerivativeAtCurrentTime(), -8, 8, 0));
    // The cross product of the two values above: 1 * 8 - 1 * (-8) = 16. The curvature is its
    // length divided by the cube of the tangent's length.
    EXPECT_TRUE(IsAt(curve.GetBinormal(), 0, 0, 16));
    EXPECT_TRUE(IsAt(curve.GetNormal(), -0.70711f, 0.70711f, 0));
    EXPECT_NEAR(curve.GetCurvature(), 16 / std::pow(2.0f, 1.5f), 1e-4f);
    moving->At = {std::numeric_limits<float>::infinity(), 0, 0};
    EXPECT_FALSE(std::isfinite(curve.UpdateCurveAtSpeed(0.1f, 1).x)) << "the last point but one";
    moving->At = {0, 0, 0};  // where the first point is: the tangent is zero, and the next step goes to the end
    EXPECT_TRUE(IsAt(curve.UpdateCurveAtSpeed(0.1f, 1), 0, 0, 0));
    EXPECT_TRUE(curve.DidReachEndOfCurve());
}

TEST(BezierCurves, LeadFromTheFirstPointToTheLast) {
    const auto p = Points({{0, 0}, {0, 4}, {4, 4}, {4, 0}});
    BezierCurveC cubic(p[0], p[1], p[2], p[3], 2);
    BezierCurveQ quadratic(p[0], p[1], p[2], 2);
    EXPECT_TRUE(IsAt(cubic.UpdateBezierPath(0), 0, 0, 0));
    EXPECT_TRUE(IsAt(cubic.GetTangent(), 0, 1, 0));
    // Half of the duration of 2 is over, so t = 0.5: x = (3 * 4 + 4) / 8 = 2 and y = (3 * 4 + 3 *
    // 4) / 8 = 3.
    EXPECT_TRUE(IsAt(cubic.UpdateBezierPath(1), 2, 3, 0));
    EXPECT_TRUE(IsAt(cubic.GetTangent(), 1, 0, 0));
    EXPECT_TRUE(IsAt(cubic.Get2ndDerivative(), 0, -24, 0));
    EXPECT_TRUE(IsAt(cubic.GetBinormal(), 0, 0, -24));
    EXPECT_EQ(cubic.GetTime(), 0.5f);
    EXPECT_TRUE(IsAt(quadratic.UpdateBezierPath(1), 1, 3, 0));
    EXPECT_TRUE(IsAt(quadratic.GetTangent(), 0.70711f, 0.70711f, 0));
    // The time is now 1 - 1.5 = -0.5, so t = -0.25. The place is still calculated, but tangent and
    // binormal are zero out there.
    EXPECT_TRUE(IsAt(cubic.UpdateBezierPath(-1.5f), 0.875f, -3.75f, 0));  // the curve also goes on before its beginning
    EXPECT_TRUE(IsAt(cubic.GetTangent(), 0, 0, 0));
    EXPECT_TRUE(IsAt(cubic.GetBinormal(), 0, 0, 0));
}

TEST(BezierCurves, SayWithEachStepThatTheyAreOver) {
    const auto p = Line(4);
    int ends = 0;
    BezierCurveC* path = nullptr;
    // The second report moves the final point, and the step that caused it already returns (9, 9).
    // So the callback has to run before the place is worked out.
    BezierCurveC cubic(p[0], p[1], p[2], p[3], 1, [&] {
        if (++ends == 2)
            path->ResetFinalPoint(std::make_shared<MySplineVector>(Vector3(9, 9)));
    });
    path = &cubic;
    EXPECT_TRUE(IsAt(cubic.UpdateBezierPath(1), 3, 0, 0));
    EXPECT_EQ(ends, 0);
    EXPECT_TRUE(IsAt(cubic.UpdateBezierPath(0.1f), 3, 0, 0));
    EXPECT_TRUE(IsAt(cubic.UpdateBezierPathAtSpeed(0.1f, 1), 9, 9, 0));
    EXPECT_EQ(ends, 2);
    EXPECT_GT(cubic.GetNormalizedTime(), 1);
    EXPECT_TRUE(IsAt(cubic.GetTangent(), 0, 0, 0));
}

TEST(BezierCurves, KeepASpeed) {
    const auto p = Line(4);
    BezierCurveC cubic(p[0], p[1], p[2], p[3], 5);
    BezierCurveQ quadratic(p[0], p[1], p[2], 5);
    for (int i = 1; i < 6; ++i) {
        EXPECT_TRUE(IsAt(cubic.UpdateBezierPathAtSpeed(0.1f, 3), 0.3f * i, 0, 0));
        EXPECT_TRUE(IsAt(quadratic.UpdateBezierPathAtSpeed(0.1f, 2), 0.2f * i, 0, 0));
    }
    // The first two points are in one place, so the derivative is zero at the beginning. The path goes on all the same.
    BezierCurveC slow(p[0], p[0], p[2], p[3], 5);
    float x = 0;
    for (int i = 0; i < 3; ++i) {
        const float next = slow.UpdateBezierPathAtSpeed(0.1f, 1).x;
        EXPECT_GT(next, x);
        EXPECT_LT(next, 3);
        x = next;
    }
    // With a duration of 0, time divided by duration would be 0 / 0. The result must be the common
    // place all the same.
    BezierCurveC nowhere(p[1], p[1], p[1], p[1], 0);
    EXPECT_TRUE(IsAt(nowhere.UpdateBezierPath(0), 1, 0, 0));
}
