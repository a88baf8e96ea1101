/*
 * Tests cuts between screens: what the cameras show at the moment is put on a sheet as a picture,
 * a clip moves the sheet, a door appears with it, and a callback follows. The templates have to be
 * loaded before the first cut, which Load() sees to, and ReleaseAll() gives them back so that
 * their packs can close. One test follows single cuts step by step; the other mixes the operations
 * at random and then looks for packs left open.
 */
#include "client/ui/boxes/UI_SwitchScreen_Update.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/object/Class.h"
#include "engine/object/Errors.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <functional>
#include <random>
#include <vector>

using testing::IsEmpty;

namespace {

class GameThatCutsScreens : public GameWithPacks {
protected:
    GameThatCutsScreens()
        : GameWithPacks(
              {{"cuts/Cut_Screen.lua", R"(return Object 'Cut_Screen' {Animation {Clips = {'cuts/Clip'}},
                             Object 'Sheet' {SkinnedMeshRenderer {SharedMaterials = {'cuts/Sheet'}}}})"},
               {"cuts/Clip.lua", "return AnimationClip 'Cut_Screen' {Nodes = {{Node = 'Sheet', PositionX = {{0, 0}, {1.5, 6}}}}}"},
               {"cuts/Sheet.lua", "return Material {Shader = 'Model/Unlit'}"},
               {"doors/Door_201.lua",
                "return Object 'Door_201' {Animation {Clips = {'cuts/Clip'}, PlaysAutomatically = true}, Object 'Sheet'}"}}) {}

    static UI_SwitchScreen_Update& Screen_() { return *UI_SwitchScreen_Update::Instance(); }
    // Asking for the instance creates it. It gets two frames to begin its loads, which are then
    // finished.
    void Load() {
        Screen_();
        Loop.Run(2);
        FinishLoads();
    }
    static const SceneObject* Sheet() { return SceneObject::Find("Cut_Screen(Clone)/Sheet"); }  // null unless a cut shows it
    static Camera& ShowCamera() { return *Screen_().GetSceneObject().GetComponent<Camera>(); }
};

}  // namespace

TEST_F(GameThatCutsScreens, ShowThePictureOfTheMomentWhileTheClipPlays) {
    int done = 0;
    // Without an owner, the callback doesn't depend on the life of an object.
    const Callback<void()> count(nullptr, [&] { ++done; });
    EXPECT_THROW(Screen_().DoCaptureAndPlay(0, 0, true, count), MissingReference) << "nothing is loaded yet";
    Load();
    Screen_().AddCamera(UIManager::GetInst()->UICamera());
    Screen_().DoCaptureAndPlay(0, 0.5f, true, count);  // calls back 0.5 seconds after the clip, which takes 1.5
    ASSERT_TRUE(Sheet());
    const Texture* const picture = Sheet()->GetComponent<Renderer>()->SharedMaterial()->MainTexture();
    // The picture is 320 high and takes its width from the shape of the screen: 1334 x 320 / 750 =
    // 569.17, so 569.
    EXPECT_EQ(picture->Width(), 569);
    EXPECT_EQ(picture->Height(), 320);
    EXPECT_FALSE(UIManager::GetInst()->UICamera()->Target());
    EXPECT_TRUE(ShowCamera().IsEnabled());
    EXPECT_TRUE(SceneObject::Find("Door_201(Clone)"));
    Loop.Run(4);
    // The clip has moved the sheet, but the callback still waits for the extra half second.
    EXPECT_GT(Sheet()->GetTransform().LocalPosition().x, 1);
    EXPECT_EQ(done, 0);
    Loop.Run(3);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(Sheet());
    EXPECT_FALSE(SceneObject::Find("Door_201(Clone)"));
    EXPECT_FALSE(ShowCamera().IsEnabled());

    // The picture also fits a screen that has been unfolded since the last cut.
    Screen::Resize(1000, 1000);
    Loop.Run();
    Screen_().DoCaptureAndPlay(0, 0, true, {});
    EXPECT_EQ(Sheet()->GetComponent<Renderer>()->SharedMaterial()->MainTexture()->Width(), 320);
    // Screen and picture are both square now, so the scale must be the same in both directions.
    const Vector3 size = Sheet()->Parent()->GetTransform().LocalScale();
    EXPECT_NEAR(size.x, size.y, 0.01f);
    Loop.Run(10);

    // The callback may begin the next cut. Each cut covers the whole screen from its first frame on.
    Screen_().DoCaptureAndPlay(0, 0, true, {nullptr, [&] { Screen_().DoCaptureAndPlay(0, 0, true, count); }});
    EXPECT_EQ(Sheet()->GetTransform().LocalPosition().x, 0);
    EXPECT_EQ(SceneObject::Find("Door_201(Clone)/Sheet")->GetTransform().LocalPosition().x, 0);
    Loop.Run(6);
    // The first cut has ended and its callback has begun the second. That end mustn't hide the
    // sheet or switch off the camera, as the second cut needs both.
    EXPECT_TRUE(ShowCamera().IsEnabled());
    EXPECT_TRUE(Sheet());
    UI_SwitchScreen_Update::ReleaseAll();
    Loop.Run(10);
    // A cut that is released while it plays doesn't call back, so the count stays at 1.
    EXPECT_EQ(done, 1);
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    Load();
    Screen_().DoCaptureAndPlay(0.3f, 0, true, count);
    Loop.Run(8);
    EXPECT_EQ(done, 2);
    UI_SwitchScreen_Update::SetPrefabName("Other", "Others");  // the templates that are loaded are released all the same
    UI_SwitchScreen_Update::ReleaseAll();
    ChangeScenesForLong();
    EXPECT_THAT(OpenPacks(), IsEmpty());
    EXPECT_THAT(Errors(), IsEmpty());
}

// Begins and releases cuts, and adds and destroys their cameras, in random order and also from callbacks. No pack stays open.
TEST_F(GameThatCutsScreens, LeaveNothingBehind) {
    // Both can be set from outside. A failure names its seed, with which the same choices can be
    // made again.
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1), rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 20);
    std::mt19937 random(static_cast<unsigned>(seed));
    // Gives 0 to count - 1, so count must be above 0.
    const auto below = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    // Declared before the steps because their callbacks call it, and filled in after them because
    // it picks from them.
    std::function<void()> anything;
    const std::vector<std::function<void()>> steps{
        [&] {
            // The first time is 0, 0.5 or 1 and the second -1, 0 or 1, so a negative one is tried
            // as well. The callback takes another random step, which may release the very cut that
            // calls it.
            Screen_().DoCaptureAndPlay(
                static_cast<float>(below(3)) / 2, static_cast<float>(below(3)) - 1, below(2) != 0, {nullptr, [&] { anything(); }});
        },
        [&] { Screen_().AddCamera(SceneObject::Create("Eye")->AddComponent<Camera>()); },
        [&] { DestroyNow(SceneObject::Find("Eye")); },
        [&] { Screen_().ClearCamera(); },
        [&] { UI_SwitchScreen_Update::ReleaseUI(); },
        [&] { UI_SwitchScreen_Update::ReleaseAll(); },
        [&] { Screen_().DelayCallLuaFunction(static_cast<float>(below(3)), {nullptr, [&] { anything(); }}); },
    };
    anything = [&] {
        try {
            steps[random() % steps.size()]();
        } catch (const MissingReference&) {
            // the mesh of the cut isn't loaded yet, or ReleaseUI has destroyed it
        }
    };
    for (int round = 0; round < rounds; ++round) {
        for (int step = 0; step < 40; ++step) {
            anything();
            // Runs no frame or up to three, so that several steps also meet within one frame.
            Loop.Run(below(4));
        }
        // Finishes what is still loading, so that ReleaseAll meets loaded templates in each round,
        // whatever the random steps have left.
        Load();
        UI_SwitchScreen_Update::ReleaseAll();
        ChangeScenesForLong();
        ASSERT_THAT(OpenPacks(), IsEmpty()) << "in round " << round << ", seed " << seed;
    }
    EXPECT_THAT(Errors(), IsEmpty());
}
