/*
 * Loads small scenes written in Lua, lets frames pass and checks what their components have done
 * to the cameras beside them: which depth textures they keep, which part of the screen they fill
 * and how they circle. Enter brings a scene in, and the tests then look up its objects by name.
 * Each test ends by expecting no errors, which covers the objects that lack a camera or a target.
 */
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::FloatNear;
using testing::IsEmpty;

namespace {

// Scenes with components that change the scene's own cameras. Frames last half a second.
class SceneCameras : public GameWithPacks {
protected:
    // In Split, AdjustSplitCamera stands before the camera in one object and after it in others,
    // so the fit may not depend on that order. In Circle, Slow and Back start at the same offset
    // from the stone, (0, 3, -4), as the rig lifts Back to 7 - 3 = 4.
    SceneCameras()
        : GameWithPacks({{"resources/Depth.lua", R"(return {
              Object "Only depth" {Camera, CameraDepthMode},
              Object "Also depth" {Camera, EnableDepthBuffer},
              Object "No depth" {Camera, EnableDepthBuffer {enable = false}},
              Object "No camera" {CameraDepthMode, EnableDepthBuffer},
          })"},
                         {"resources/Split.lua", R"(return {
              Object "Whole" {Camera, AdjustSplitCamera},
              Object "Left" {AdjustSplitCamera, Camera {Viewport = {0, 0, 0.5, 1}}},
              Object "Right" {Camera {Viewport = {0.5, 0.25, 0.5, 0.5}}, AdjustSplitCamera},
              Object "No camera" {AdjustSplitCamera},
          })"},
                         {"resources/Circle.lua", R"(return {
              Object "Stone" {LocalPosition = {0, 1, 5}},
              Object "Slow" {LocalPosition = {0, 4, 1}, CameraRotate {target = "Stone"}},
              Object "Rig" {LocalPosition = {0, 7, 0}, Object "Back" {LocalPosition = {0, -3, 1}, CameraRotate {target = "Stone", speedMod = -9}}},
              Object "Lost" {LocalPosition = {1, 2, 3}, CameraRotate},
          })"}}) {}

    // Loading takes frames, so it is polled; the loop ends only once a scene of that name is
    // found. One more frame lets the components do their work.
    void Enter(const char* scene) {
        Scenes::LoadAdditive(scene);
        while (!Scenes::Find(scene))
            Loop.Run();
        Loop.Run();
    }
};

}  // namespace

TEST_F(SceneCameras, LeaveTheirDepthForShaders) {
    Enter("Depth");
    const auto leaves = [&](const std::string& name) {
        return Run("return SceneObject.Find('" + name + "'):GetComponent(Camera).DepthTextures");
    };
    EXPECT_EQ(leaves("Only depth"), "1");
    EXPECT_EQ(leaves("Also depth"), "1");
    EXPECT_EQ(leaves("No depth"), "0");

    EXPECT_EQ(Run("mode = SceneObject.Find('Only depth'):GetComponent(CameraDepthMode)"), "");
    EXPECT_EQ(Run("mode.Enabled = false"), "");
    EXPECT_EQ(leaves("Only depth"), "0");
    // DepthTextures adds up 1 for depth and 2 for normals. CameraDepthMode replaces the value, so
    // 2 becomes 1; EnableDepthBuffer adds to it, so 2 becomes 3.
    Run("SceneObject.Find('Only depth'):GetComponent(Camera).DepthTextures = 2 mode.Enabled = true");
    EXPECT_EQ(leaves("Only depth"), "1") << "in place of the normals";
    Run("normals = SceneObject('Normals') normals:AddComponent(Camera).DepthTextures = 2 normals:AddComponent('EnableDepthBuffer')");
    Loop.Run();
    EXPECT_EQ(leaves("Normals"), "3") << "beside them";
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SceneCameras, ThatShareTheScreenFitItTogether) {
    // A wide screen is cut to the shape 1334 : 750, about 1.7787. For 2340 x 1080 that leaves
    // 1.7787 / 2.1667 = 0.8209 of the width, with half of the rest, 0.0895, on the left. 1080 x
    // 2340 counts as if it were turned. A narrower screen is used whole, with a wider view: 2 *
    // atan(tan(30) * 1.7787 / 1.3333) = 75.2 degrees.
    const struct {
        int Width, Height;
        float View, Left, Size;  // degrees; left edge and width of the band that is used, as parts of the screen
    } cases[] = {
        {2340, 1080, 60, 0.0895385f, 0.820923f},
        {1080, 2340, 60, 0.0895385f, 0.820923f},
        {2560, 1080, 60, 0.124813f, 0.750375f},
        {1334, 750, 60, 0, 1},
        {2048, 1536, 75.2059f, 0, 1},
    };
    for (const auto& [width, height, view, left, size] : cases) {
        SCOPED_TRACE(std::to_string(width) + " x " + std::to_string(height));
        Screen::SetResolution(width, height);
        Enter("Split");
        const auto expect = [&](const char* name, const Rect& part) {
            SceneObject* const object = SceneObject::Find(name);
            for (const SceneObject* each : {object, SceneObject::Copy(object)}) {  // a copy isn't fitted once more
                const Camera* const camera = each->GetComponent<Camera>();
                EXPECT_THAT(camera->FieldOfView(), FloatNear(view, 1e-3f)) << each->Name();
                EXPECT_THAT(camera->Viewport().x, FloatNear(part.x, 1e-6f)) << each->Name();
                EXPECT_THAT(camera->Viewport().width, FloatNear(part.width, 1e-6f)) << each->Name();
                EXPECT_EQ(camera->Viewport().y, part.y);
                EXPECT_EQ(camera->Viewport().height, part.height);
            }
        };
        // Parts of the screen become parts of the band. For "Right", an x of 0.5 becomes left +
        // 0.5 * size, which is 0.5 again because the band is centred.
        expect("Whole", {left, 0, size, 1});
        expect("Left", {left, 0, size / 2, 1});
        expect("Right", {0.5f, 0.25f, size / 2, 0.5f});
        // Otherwise the next Enter would find this scene at once, with cameras fitted to the old
        // resolution.
        Scenes::Unload("Split");
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(SceneCameras, CircleRoundTheirTarget) {
    Enter("Circle");
    Transform& stone = SceneObject::Find("Stone")->GetTransform();
    const auto expectCircle = [&](const char* name, float degreesPerSecond) {
        Transform& eye = SceneObject::Find(name)->GetTransform();
        const auto fromStone = [&] { return eye.Position() - stone.Position(); };
        const Vector3 before = fromStone();
        // Ten frames are 5 seconds: Slow turns by 10 degrees and Back by -900, two and a half
        // turns.
        Loop.Run(10);
        EXPECT_LT((fromStone() - Quaternion::AngleAxis(degreesPerSecond * 5, Vector3::Up) * before).Length(), 1e-4f) << name;
        EXPECT_LT(Angle(eye.Forward(), -fromStone()), 0.1f) << name;
    };
    expectCircle("Slow", 2);
    expectCircle("Rig/Back", -180);

    // While time stands still, the cameras don't circle, but go on looking at a target that moves.
    Clock::SetTimeScale(0);
    // The offset is taken after this move, so an angle of 0 means that the camera stays in place
    // and only its rotation follows.
    stone.SetPosition({30, 1, 5});
    expectCircle("Slow", 0);
    Clock::SetTimeScale(1);

    DestroyNow(&stone.GetSceneObject());
    const Vector3 place = SceneObject::Find("Slow")->GetTransform().Position();
    Loop.Run(3);
    EXPECT_TRUE(Exactly(SceneObject::Find("Slow")->GetTransform().Position(), place));
    EXPECT_THAT(Errors(), IsEmpty());
}
