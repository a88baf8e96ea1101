/*
 * Checks how UIManager::GetInst() comes by the root of the interface: it builds one with its
 * canvas, camera and event system, or takes what a scene already holds. The tests change scenes,
 * the screen or what is active, and then read the scaler, the camera and the shaders' globals.
 * Most need a frame or two in between: the screen's scale, for one, is 0 until a frame has run.
 * Reset() has to lead back to the same root and camera.
 */
#include "client/ui/fitting/UpdateMatchWidthOrHeight.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Shader.h"
#include "engine/events/EventSystem.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

#include <tuple>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

TEST(UIManager, BuildsARootThatFillsTheScreenAndOutlivesItsScene) {
    FrameLoop loop;
    Scenes::Create("Launcher");
    Scenes::SetActive("Launcher");
    UIManager* const root = UIManager::GetInst();
    ASSERT_TRUE(root);
    EXPECT_EQ(UIManager::GetInst(), root);
    EXPECT_EQ(root->Name(), "GUIRoot");
    EXPECT_EQ(UIManager::ScreenWidthScale(), 0);
    // Both sides are whole numbers: 326 * 5 = 1630, and 1630 / 210 is cut to 7.
    EXPECT_EQ(UIManager::UIEventSystem()->DragThreshold(), 326 * 5 / 210);

    Scenes::Create("Town");
    // The root was made while Launcher was the active scene, so it would vanish here if it
    // belonged to that scene.
    Scenes::Unload("Launcher");
    loop.Run(2);
    ASSERT_EQ(UIManager::GetInst(), root);
    EXPECT_EQ(UIManager::ScreenWidthScale(), 1);
    EXPECT_EQ(RectTransform::Of(&root->GetTransform())->Size().x, UIManager::ManualWidth);
    EXPECT_EQ(root->UICamera()->OrthographicSize(), 3.75f);
    // The right edge of the root is drawn at the right edge of the screen.
    EXPECT_NEAR(root->UICamera()->WorldToScreenPoint(root->GetTransform().TransformPoint({667, 375, 0})).x, 1334, 0.01);
}

TEST(UIManager, ShowsTheWholeReferenceAreaOnEveryScreen) {
    FrameLoop loop;
    UIManager::GetInst();
    auto* const scaler = UIManager::UICanvasObj()->GetComponent<CanvasScaler>();
    loop.Run();
    EXPECT_EQ(scaler->MatchWidthOrHeight(), 1);
    // The component is added only now, and the match has to follow the screen: 1024 / 768 = 1.33
    // is narrower than 1334 / 750 = 1.78, so the width decides (0), and 2340 / 1080 = 2.17 is
    // wider, so the height does (1).
    UIManager::UICanvasObj()->AddComponent<UpdateMatchWidthOrHeight>();
    Screen::SetResolution(1024, 768);
    loop.Run(2);
    EXPECT_EQ(scaler->MatchWidthOrHeight(), 0);
    Screen::SetResolution(2340, 1080);
    loop.Run(2);
    EXPECT_EQ(scaler->MatchWidthOrHeight(), 1);
    // A reference without width has no shape to compare with. The match is then 1, although the
    // same 1024 x 768 gave 0 above.
    scaler->SetReferenceResolution({0, 750});
    Screen::SetResolution(1024, 768);
    loop.Run(2);
    EXPECT_EQ(scaler->MatchWidthOrHeight(), 1);
}

TEST(UIManager, KeepsEverythingInViewWhenThePhoneIsUnfolded) {
    FrameLoop loop;
    UIManager* const root = UIManager::GetInst();
    auto* const scaler = UIManager::UICanvasObj()->GetComponent<CanvasScaler>();
    loop.Run();
    root->Reset();
    // No UpdateMatchWidthOrHeight is added here, so the match has to follow the screen without it.
    for (const auto& [width, height, match] : {std::tuple(1000, 1000, 0), {2400, 1080, 1}}) {
        Screen::SetResolution(width, height);
        loop.Run(2);
        EXPECT_EQ(scaler->MatchWidthOrHeight(), match);
        EXPECT_EQ(UIManager::ScreenHeightScale(), static_cast<float>(height) / 750);
        const Matrix models = Shader::GetGlobalMatrix("_PerspCamProj");
        // A perspective matrix holds the height's factor in (1, 1), and the same divided by the
        // aspect ratio in (0, 0). Their quotient is the aspect ratio: 1 for the square, 2.22 for
        // 2400 x 1080.
        EXPECT_NEAR(models(1, 1) / models(0, 0), static_cast<float>(width) / static_cast<float>(height), 1e-4) << "they aren't stretched";
    }
    // 1200 x 540 has the same shape as 2400 x 1080, which gave 1, so it would show if the 0.5 were
    // overwritten.
    scaler->SetMatchWidthOrHeight(0.5f);
    Screen::SetResolution(1200, 540);
    loop.Run(2);
    EXPECT_EQ(scaler->MatchWidthOrHeight(), 0.5f) << "scripts know better";
}

TEST(UIManager, ResetFindsTheSameRootAndTellsShadersHowModelsInItAreSeen) {
    FrameLoop loop;
    UIManager* const root = UIManager::GetInst();
    Camera* const camera = root->UICamera();
    loop.Run();
    UIManager::SetUICameraOrthographicSize(3);
    root->Reset();
    EXPECT_EQ(UIManager::GetInst(), root);
    EXPECT_EQ(root->UICamera(), camera);
    EXPECT_EQ(SceneObject::FindComponents(Class<EventSystem>::Info()).size(), 1u);
    EXPECT_EQ(camera->OrthographicSize(), 3.75f);
    loop.Run();
    root->Reset();
    // The canvas is 7.5 units high and 10 units away from the camera: a field of view of a little over 41 degrees.
    EXPECT_NEAR(Shader::GetGlobalMatrix("_PerspCamProj")(1, 1), 10 / 3.75, 1e-4);
    const std::vector<float> light = Shader::GetGlobalFloatArray("_GlobalCharLight");
    ASSERT_EQ(light.size(), 3u);
    // The three numbers form a direction of length 1: their squares are 0.040 + 0.296 + 0.664 =
    // 1.000.
    EXPECT_NEAR(light[0], -0.199, 0.001);
    EXPECT_NEAR(light[1], 0.544, 0.001);
    EXPECT_NEAR(light[2], -0.815, 0.001);
}

// A script may have hidden the interface for a photo while the player goes to another scene.
TEST(UIManager, ResetFindsWhatAScriptHasHidden) {
    FrameLoop loop;
    UIManager* const root = UIManager::GetInst();
    Camera* const camera = root->UICamera();
    loop.Run();
    const Logged errors(Log::Level::Warning);
    for (SceneObject* const hidden : {&root->GetSceneObject(), &camera->GetSceneObject(), UIManager::UICanvasObj()}) {
        hidden->SetActive(false);
        root->Reset();
        EXPECT_EQ(UIManager::GetInst(), root);
        EXPECT_EQ(root->UICamera(), camera);
    }
    EXPECT_THAT(errors.Lines, IsEmpty());
}

TEST(UIManager, HearsTouchesAfterTheSceneThatBroughtTheEventSystem) {
    FrameLoop loop;
    Scenes::Create("Launcher");
    Scenes::SetActive("Launcher");
    SceneObject::Create("Events")->AddComponent<EventSystem>();
    UIManager::GetInst();
    loop.Run();
    // The scene brought its own event system, so the root has none yet. It must have one when that
    // scene has gone, or nothing would hear touches.
    EXPECT_EQ(UIManager::UIEventSystem(), nullptr);
    Scenes::Create("Town");
    Scenes::Unload("Launcher");
    loop.Run(2);
    EXPECT_TRUE(EventSystem::Current());
    EXPECT_EQ(EventSystem::Current(), UIManager::UIEventSystem());
}

TEST(UIManager, TakesTheRootThatASceneBrings) {
    FrameLoop loop;
    Logged errors(Log::Level::Warning);
    SceneObject::Create("Events")->AddComponent<EventSystem>();
    SceneObject* const canvas = SceneObject::Create("UICanvas");
    // An object called UICanvas exists but has no Canvas. No root is built beside it, and each
    // missing piece is told in a line of its own.
    EXPECT_EQ(UIManager::GetInst(), nullptr);
    EXPECT_THAT(errors.Take(),
                ElementsAre("error: Can't find GUIRoot!!!", "error: Can't find UICamera", "error: UICanvas <Canvas> is not exist!!!"));

    canvas->AddComponent<Canvas>();
    SceneObject* const eye = SceneObject::Create("UICamera");
    eye->AddComponent<Camera>();
    SceneObject* const place = SceneObject::Create("Panels");
    // The tag makes this object the root, as its name is a different one.
    place->SetTag("GUIRoot");
    place->SetParent(canvas);
    UIManager* const root = UIManager::GetInst();
    ASSERT_TRUE(root);
    EXPECT_EQ(&root->GetSceneObject(), place);
    EXPECT_EQ(&root->UICamera()->GetSceneObject(), eye);
    EXPECT_EQ(UIManager::UIEventSystem(), nullptr);
    UIManager::ResetUICameraOrthographicSize();  // without a scaler
    EXPECT_THAT(errors.Take(), IsEmpty());
}

}  // namespace
