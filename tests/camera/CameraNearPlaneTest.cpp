/*
 * Checks that a point behind a camera's near plane is brought onto it along the view direction,
 * while a point on the plane or beyond it gives nothing.
 */
#include "client/camera/CameraNearPlane.h"

#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "tests/Print.h"
#include "tests/frame/Witness.h"

#include <gtest/gtest.h>

TEST(CameraNearPlane, BringsWhatLiesBehindItStraightAhead) {
    FrameLoop loop(0.1);
    Camera* const camera = SceneObject::Create("Eye")->AddComponent<Camera>();
    CameraNearPlane plane;
    EXPECT_EQ(plane.ProjectPoint({1, 2, -5}), std::nullopt) << "of no camera yet";
    plane.SetCamera(*camera);
    EXPECT_EQ(plane.Center, Vector3(0, 0, 0.3f));
    EXPECT_EQ(plane.ProjectPoint({1, 2, -5}), Vector3(1, 2, 0.3f));
    EXPECT_EQ(plane.ProjectPoint({1, 2, 0.1f}), Vector3(1, 2, 0.3f));
    EXPECT_EQ(plane.ProjectPoint({1, 2, 0.3f}), std::nullopt);
    EXPECT_EQ(plane.ProjectPoint({1, 2, 5}), std::nullopt);

    // The plane keeps what it read in SetCamera, so turning the camera leaves it as it was; a
    // plane made anew sees the turn.
    camera->GetTransform().SetEulerAngles({0, 90, 0});
    EXPECT_EQ(plane.ProjectPoint({-4, 1, 1}), std::nullopt) << "until it is told";
    EXPECT_EQ(CameraNearPlane(*camera).ProjectPoint({-4, 1, 1}), Vector3(0.3f, 1, 1));
}
