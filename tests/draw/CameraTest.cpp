/*
 * Checks the camera's arithmetic without drawing a picture: defaults, conversions between world
 * and screen, rays, explicit matrices, the oblique near plane and copying. The screen is set to
 * 200 by 100 and the camera stands at z = -10 looking along +z, so the expected numbers can be
 * worked out by hand. Results are compared with a tolerance that grows with the length of the
 * expected vector.
 */
#include "engine/device/Screen.h"
#include "engine/draw/RenderTexture.h"
#include "engine/object/Class.h"
#include "tests/Print.h"
#include "tests/draw/Shapes.h"

#include <limits>

namespace {

MATCHER_P(IsNear, expected, "") {
    // Floats lose absolute precision as they grow: a vector of length 200 may be off by 0.02,
    // while short ones get 0.0001.
    const float tolerance = 1e-4f * std::max(1.0f, Vector3(expected).Length());
    return (arg - Vector3(expected)).Length() < tolerance;
}

}  // namespace

class CameraTest : public DrawTest {
protected:
    CameraTest() {
        Screen::SetResolution(200, 100);
        m_Camera->SetTarget(nullptr);
    }
    Camera* m_Camera = AddCamera(nullptr);
};

TEST_F(CameraTest, StartsAsScenesExpect) {
    const auto* fresh = SceneObject::Create("New")->AddComponent<Camera>();
    EXPECT_EQ(fresh->Depth(), 0);
    EXPECT_EQ(fresh->CullingMask(), 0xFFFFFFFFu);
    EXPECT_EQ(fresh->Clearing(), ClearMode::Sky);
    EXPECT_EQ(fresh->FieldOfView(), 60);
    EXPECT_EQ(fresh->Near(), 0.3f);
    EXPECT_EQ(fresh->Far(), 1000);
    EXPECT_EQ(fresh->Target(), nullptr);
    // Comes from the screen, 200 / 100, as the camera has no target.
    EXPECT_EQ(fresh->Aspect(), 2);
    EXPECT_EQ(Camera::Main(), nullptr);  // no camera has IsMain, which scenes set
}

TEST_F(CameraTest, TurnsPointsOfTheWorldIntoPixelsAndBack) {
    m_Camera->SetOrthographic(false);
    m_Camera->SetFieldOfView(90);
    // At 90 degrees and a distance of 10, half the height of the view is 10 units or 50 pixels. So
    // (5, -10, 0) is at x = 150 + 25 and y = 50 - 50. For the point behind the camera the distance
    // is -10, which turns both signs round: 150 - 25 and 50 - 25.
    m_Camera->SetViewport({0.5f, 0, 0.5f, 1});  // pixels 100 to 200
    // World, screen
    const std::pair<Vector3, Vector3> points[] = {
        {{0, 0, 0}, {150, 50, 10}}, {{5, -10, 0}, {175, 0, 10}}, {{5, 5, -20}, {125, 25, -10}},  // behind: mirrored, at a negative distance
    };
    // The near plane must not affect the conversion, even at 0 or behind the camera, where a
    // projection matrix made from it would be of no use.
    for (const float near : {0.3f, 0.0f, -1.0f})
        for (const auto& [world, screen] : points) {
            m_Camera->SetNear(near);
            EXPECT_THAT(m_Camera->WorldToScreenPoint(world), IsNear(screen)) << near;
            EXPECT_THAT(m_Camera->ScreenToWorldPoint(screen), IsNear(world)) << near;
        }
    // Viewport points are relative to the camera's own part of the screen: (175 - 100) / 100 =
    // 0.75.
    EXPECT_THAT(m_Camera->WorldToViewportPoint({5, -10, 0}), IsNear(Vector3{0.75f, 0, 10}));
    m_Camera->SetOrthographic(true);
    EXPECT_THAT(m_Camera->WorldToScreenPoint({1, 1, 5}), IsNear(Vector3{175, 75, 15}));
    EXPECT_THAT(m_Camera->ScreenToWorldPoint({175, 75, 15}), IsNear(Vector3{1, 1, 5}));
}

TEST_F(CameraTest, SendsRaysFromTheNearPlane) {
    for (const bool orthographic : {true, false}) {
        m_Camera->SetOrthographic(orthographic);
        m_Camera->SetNear(2);
        const Ray corner = m_Camera->ScreenPointToRay({200, 100, 0});
        // The ray starts on the near plane, 2 in front of z = -10, and not at the camera.
        EXPECT_NEAR(corner.Origin.z, -8, 1e-4f);
        // Any point along the ray must fall on the pixel it was made for. The distance is
        // subtracted because just the pixel matters here.
        EXPECT_THAT(m_Camera->WorldToScreenPoint(corner.At(30)) - Vector3(0, 0, m_Camera->WorldToScreenPoint(corner.At(30)).z),
                    IsNear(Vector3{200, 100, 0}));
    }
    // The loop has left the camera in perspective. With the near plane at 0 the ray starts at the
    // camera itself, so its direction can't be taken from the difference of those two points.
    m_Camera->SetNear(0);
    m_Camera->GetTransform().SetPosition({0, 0, -1000});
    EXPECT_THAT(m_Camera->ScreenPointToRay({100, 50, 0}).Direction, IsNear(Vector3{0, 0, 1}));
}

TEST_F(CameraTest, KeepsExplicitMatricesAndAspectUntilReset) {
    const Vector3 before = m_Camera->WorldToScreenPoint({1, 0, 0});
    Matrix view = m_Camera->View();
    // Shifts everything by 1 along the x axis of the view, so the origin appears where (1, 0, 0)
    // was before. Moving the transform afterwards has no effect until ResetView.
    view(0, 3) += 1;
    m_Camera->SetView(view);
    m_Camera->GetTransform().SetPosition({50, 50, 50});
    EXPECT_THAT(m_Camera->WorldToScreenPoint({0, 0, 0}), IsNear(before));
    m_Camera->ResetView();
    m_Camera->GetTransform().SetPosition({0, 0, -10});
    EXPECT_THAT(m_Camera->WorldToScreenPoint({1, 0, 0}), IsNear(before));

    m_Camera->SetAspect(1);
    Screen::SetResolution(400, 100);
    EXPECT_EQ(m_Camera->Aspect(), 1);
    m_Camera->ResetAspect();
    EXPECT_EQ(m_Camera->Aspect(), 4);
}

// The oblique projection cuts off what lies on the negative side of the given plane.
TEST_F(CameraTest, TiltsTheNearPlaneOntoAnyOther) {
    m_Camera->SetOrthographic(false);
    // The plane is in view space, where the camera looks along -z, so visible points have a
    // negative z. For (-1, 2, -6) the side is -0.6 + 4.8 - 4 = 0.2, just in front of the plane,
    // and for (3, -2, -2) it is 1.8 + 1.6 - 4 = -0.6, just behind it.
    const Vector4 plane{0.6f, 0, -0.8f, -4};
    const Matrix oblique = m_Camera->ObliqueProjection(plane);
    for (const Vector3& seen : {Vector3{1, 1, -20}, Vector3{3, -2, -2}, Vector3{-4, 0, -1}, Vector3{-1, 2, -6}}) {
        const Vector4 clip = oblique * Vector4{seen.x, seen.y, seen.z, 1};
        const float side = plane.x * seen.x + plane.y * seen.y + plane.z * seen.z + plane.w;
        // A point is cut off by the near plane when its clip z is below -w, so this must change
        // sign exactly where the plane does.
        EXPECT_EQ(clip.z > -clip.w, side > 0) << side;
    }
}

TEST_F(CameraTest, CopiesSettingsPoseAndLayer) {
    m_Camera->SetDepth(std::numeric_limits<float>::max());
    m_Camera->SetFieldOfView(33);
    m_Camera->GetSceneObject().SetLayer(8);
    auto* copy = SceneObject::Create("Copy")->AddComponent<Camera>();
    copy->CopyFrom(*m_Camera);
    EXPECT_EQ(copy->Depth(), 3.4028235e38f);
    EXPECT_EQ(copy->FieldOfView(), 33);
    // Pose and layer belong to the scene object and not to the camera, yet CopyFrom brings them
    // along.
    EXPECT_EQ(copy->GetSceneObject().Layer(), 8);
    EXPECT_THAT(copy->GetTransform().Position(), IsNear(Vector3{0, 0, -10}));
    EXPECT_THAT(Camera::All(), testing::ElementsAre(m_Camera, copy));
    m_Camera->SetEnabled(false);
    EXPECT_THAT(Camera::All(), testing::ElementsAre(copy));
}
