/*
 * Builds a curve from points that are child objects and checks where it leads, how long it is and
 * what it draws in editors. GetPointAt takes a share of the whole length, while the static
 * GetPoint works on one pair of points or on a list of control points. The length is kept until
 * the curve is dirty, so some checks need a frame to pass after a change. Log catches the errors
 * that a lost point causes.
 */
#include "client/camera/paths/BezierCurve.h"
#include "client/camera/paths/BezierPoint.h"
#include "engine/draw/EditorOverlay.h"
#include "engine/object/Class.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ACurve : public testing::Test {
protected:
    BezierPoint* Add(const Vector3& place) { return Curve->AddPointAt(place, true); }
    Vector3 At(float t) { return Curve->GetPointAt(t).Position; }

    FrameLoop Loop;
    BezierCurve* Curve = SceneObject::Create("Way")->AddComponent<BezierCurve>();
    Logged Log{Log::Level::Error};
};

}  // namespace

TEST_F(ACurve, LeadsEvenlyThroughItsPoints) {
    EXPECT_EQ(At(0.5f), Vector3()) << "without any point";
    BezierPoint* const first = Add({0, 0, 0});
    EXPECT_EQ(At(0.5f), Vector3());
    Add({0, 0, 0});
    EXPECT_EQ(At(0.5f), Vector3()) << "without any length";
    // Moving a point through its own object is noticed only in the next frame. Adding a point or
    // calling SetClosed, as below, counts at once.
    Curve->Item(1)->SetLocalPosition({4, 0, 0});
    EXPECT_EQ(Curve->Length(), 0);
    Loop.Run();
    EXPECT_EQ(Curve->Length(), 4) << "known in the next frame";
    BezierPoint* const last = Add({4, 0, 12});
    // Angles are mixed as plain numbers and not the short way round: halfway from 350 to 10 is
    // 180.
    first->SetDirection({0, 350, 0});
    Curve->Item(1)->SetDirection({0, 10, 0});

    EXPECT_EQ(Curve->Length(), 16);
    EXPECT_EQ(At(-1), Vector3());
    EXPECT_EQ(Curve->GetPointAt(0.125f).Direction, Vector3(0, 180, 0));
    // t counts along the length: 0.25 of 16 is 4, the second point, and 0.5 is 8, which is another
    // 4 along z.
    EXPECT_EQ(At(0.25f), Vector3(4, 0, 0));
    EXPECT_EQ(At(0.5f), Vector3(4, 0, 4));
    EXPECT_EQ(At(std::nextafter(1.0f, 0.0f)), Vector3(4, 0, 12));

    Curve->SetClosed(true);
    // The way from (4, 0, 12) back to the first point adds sqrt(16 + 144), about 12.65.
    EXPECT_NEAR(Curve->Length(), 16 + std::sqrt(160.0f), 1e-4);
    EXPECT_LT(Distance(At(1 - 0.5f * std::sqrt(160.0f) / Curve->Length()), {2, 0, 6}), 1e-3);
    EXPECT_LT(At(std::nextafter(1.0f, 0.0f)).Length(), 1e-3) << "back at the first";
    EXPECT_EQ(At(1), Vector3(4, 0, 12)) << "but this is the last";

    // The curve moves and scales with its object.
    Curve->SetClosed(false);
    Curve->GetTransform().SetPosition({100, 0, 0});
    Curve->GetTransform().SetLocalScale({2, 2, 2});
    Loop.Run();
    EXPECT_EQ(Curve->Length(), 32);
    EXPECT_EQ(At(0.5f), Vector3(108, 0, 8));

    // The point belongs to this curve already. Setting the curve again takes it out and appends
    // it, so the others move up by one.
    first->SetCurve(*Curve);
    EXPECT_EQ(Curve->LastPt(), first) << "moved to the end";
    EXPECT_EQ(Curve->GetPointIndex(last), 1);
    EXPECT_EQ(Add({})->GetSceneObject().Name(), "Point_03");
    Curve->ClearPoint();
    Loop.Run();
    EXPECT_EQ(Curve->GetSceneObject().ChildCount(), 0);
    EXPECT_THAT(Log.Take(), IsEmpty());
}

TEST_F(ACurve, IsPulledByTheHandles) {
    BezierPoint* const first = Add({0, 0, 0});
    BezierPoint* const last = Add({4, 0, 0});
    first->SetHandle1({0, 3, 4});
    EXPECT_EQ(first->Handle2(), Vector3(0, -3, -4)) << "connected";
    first->handleStyle = last->handleStyle = HandleStyle::None;
    first->SetHandle2({0, 4, 0});
    EXPECT_EQ(first->Handle1(), Vector3(0, 3, 4));
    EXPECT_EQ(first->handleStyle, HandleStyle::Broken);

    // While last has no handle, the curve is quadratic: 0.5 * (0, 4, 0) + 0.25 * (4, 0, 0) = (1,
    // 2, 0). Once it has one, the curve is cubic: 0.375 * (0, 4, 0) + 0.375 * (4, 4, 0) + 0.125 *
    // (4, 0, 0) = (2, 3, 0).
    EXPECT_EQ(BezierCurve::GetPoint(first, last, 0.5f).Position, Vector3(1, 2, 0));
    last->SetGlobalHandle1({4, 4, 0});
    EXPECT_EQ(BezierCurve::GetPoint(first, last, 0.5f).Position, Vector3(2, 3, 0));
    EXPECT_GT(Curve->Length(), 6);
    last->SetHandle1({0, 4, 0.000001f});
    EXPECT_FALSE(Curve->IsDirty()) << "as good as the same";

    last->handleStyle = HandleStyle::Connected;
    // Setting one connected handle turns the other to its opposite. The second, (0, 2, 0), is set
    // last and so overwrites the first.
    Curve->ModifyPoint(1, {8, 0, 0}, {0, 1, 0}, {0, 2, 0}, true);
    EXPECT_EQ(last->Handle1(), Vector3(0, -2, 0)) << "the second one counts";
    Curve->ModifyPoint(2, {}, {}, {}, true);

    // GetPoint also takes a list of control points, of any number. It agrees with the functions for three and for four.
    const Vector3 a, b(0, 4, 0), c(4, 4, 0), d(4, 0, 0);
    for (const float t : {-1.0f, 0.0f, 0.3f, 0.5f, 1.0f, 2.0f}) {
        EXPECT_EQ(BezierCurve::GetPoint(t, {a, b, c}), BezierCurve::GetQuadraticCurvePoint(a, b, c, t));
        EXPECT_EQ(BezierCurve::GetPoint(t, {a, b, c, d}), BezierCurve::GetCubicCurvePoint(a, b, c, d, t));
    }
    EXPECT_EQ(BezierCurve::GetLinearPoint(a, d, 2), Vector3(8, 0, 0));
    EXPECT_EQ(BezierCurve::GetCatmullRomCurvePoint(a, b, c, d, 0), b);
    EXPECT_EQ(BezierCurve::GetCatmullRomCurvePoint(a, b, c, d, 1), c);
}

TEST_F(ACurve, GoesOnWithoutAPointThatIsGone) {
    Add({0, 0, 0});
    BezierPoint* const gone = Add({1, 0, 0});
    Add({5, 0, 0});
    Add({9, 0, 0});
    DestroyNow(&gone->GetSceneObject());
    // Both stretches that touched the lost point are left out, with an error for each. What
    // remains leads from 5 to 9.
    EXPECT_EQ(Curve->Length(), 4);
    EXPECT_THAT(Log.Take(), ElementsAre("error: p2 == null", "error: p1 == null"));
    EXPECT_EQ(At(0.5f), Vector3(7, 0, 0));
    EXPECT_EQ(BezierCurve::GetPoint(nullptr, Curve->LastPt(), 0.5f).Position, Vector3(9, 0, 0));
}

TEST_F(ACurve, IsSeenInSceneEditors) {
    Add({0, 0, 0});
    Curve->DrawSplineFrustrum();
    EXPECT_THAT(EditorOverlay::Lines(), IsEmpty()) << "no way yet";
    Add({3, 0, 0});
    Curve->resolution = 3;
    Curve->drawColor = {1, 0, 0, 1};
    Curve->EnableFieldOfViewFlag = false;
    Loop.Run();
    EXPECT_THAT(EditorOverlay::Lines(), IsEmpty()) << "nobody has asked for it";
    Curve->DrawSplineFrustrum();
    ASSERT_EQ(EditorOverlay::Lines().size(), 3u);
    EXPECT_EQ(EditorOverlay::Lines()[1].From, Vector3(1, 0, 0));
    EXPECT_EQ(EditorOverlay::Lines()[1].To, Vector3(2, 0, 0));
    EXPECT_EQ(EditorOverlay::Spheres().size(), 2u);

    Curve->EnableFieldOfViewFlag = true;
    Curve->Item(1)->SetDirection({0, 90, 0});
    Loop.Run();
    Curve->DrawSplineFrustrum();
    // Three lines for the path, and eight for each of the two points.
    ASSERT_EQ(EditorOverlay::Lines().size(), 3u + 2 * 8);
    const Vector3 corner = EditorOverlay::Lines().back().From;
    EXPECT_NEAR(corner.x, 3 + 1.5f * std::cos(25 * 0.01745329f), 1e-4) << "it looks to the right";
    EXPECT_EQ(EditorOverlay::Spheres().size(), 4u);
}

TEST_F(ACurve, HasALengthAtAnyResolution) {
    Add({0, 0, 0})->SetHandle2({0, 4, 0});
    Add({4, 0, 0});
    Curve->resolution = 1000;
    const float length = Curve->Length();
    // The last one is the largest int: counting up to it step by step would take far too long, and
    // one more would overflow.
    for (const int resolution : {100, 100'000, 2'147'483'647}) {
        Curve->resolution = resolution;
        // resolution is a plain field, so without this call Length would give back the value that
        // it has kept.
        Curve->SetDirty();
        EXPECT_NEAR(Curve->Length(), length, 1e-3) << resolution;
        Curve->DrawSplineFrustrum();
    }
}
