/*
 * Drives the battle camera from scripts and simulated fingers, frame by frame, and compares where
 * the main camera ends up with positions worked out from the Arena scene. A script call sets a
 * goal or a mode, the loop then moves the camera, and the tests read its transform and the logged
 * errors. The last test does the same with random steps, including destroyed objects and unloaded
 * scenes, and checks only bounds and the kinds of errors.
 */
#include "client/battle/VantorBattleEngine.h"
#include "client/boot/GameManager.h"
#include "client/camera/CameraModule.h"
#include "client/framework/AppFacade.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scenes.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <array>
#include <random>

using testing::AnyOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// The tolerance of 0.02 leaves room for a glide that comes ever closer to its goal without quite
// reaching it.
MATCHER_P3(IsAt, x, y, z, "") {
    *result_listener << "which stands at " << testing::PrintToString(arg.Position());
    return (arg.Position() - Vector3(x, y, z)).Length() < 2e-2f;
}

// A battle scene. Fingers turn the camera round (0, 0, 0) for a player on side 1, and round (0, 0, 100) on side 2. Frames last 0.1 s.
class BattleCameraTest : public GameWithPacks {
protected:
    // The expected places follow from these numbers. Node1 has no view of its own, so the eye
    // stands at its place plus PlayerTargetOffset, 5 back along z: (10, 1, -5). Node2 brings its
    // own offset of 3 and gets no PlayerTargetOffset: (20, 0, -3). The evolution view is turned by
    // 90 degrees, so 2 back means along x: (-2, 1, 0) for a hero at the origin.
    BattleCameraTest()
        : GameWithPacks({{"resources/Arena.lua", R"(return {
              Object "BattleCamera" {
                  Object "CameraNode" {Object "Camera" {
                      LocalPosition = {0, 0, -30}, Camera {IsMain = true},
                      BattleCamera {
                          PelokinDefaultOffset_ = {vectorOffset = {0, 0, 5}, vectorSmooth = 0.1, rotationSmooth = 0},
                          PelokinEvolutionOffset_ = {vectorOffset = {0, 0, 2}, rotationOffset = {0, 90, 0}}, PlayerTargetOffset = {0, 1, 0},
                      },
                      TouchCamera,
                  }},
                  Object "Force1" {
                      Object "Node1_EnemyFront" {LocalPosition = {10, 0, 0}},
                      Object "Node2_Default" {LocalPosition = {20, 0, 0}, CamCfg {offset_config = {0, 0, 3}, vectorSmooth = 0}},
                      Object "Node5_BattleTactics" {},
                  },
                  Object "Force2" {LocalPosition = {0, 0, 100}, Object "Node5_BattleTactics" {}},
              },
              Object "Wall" {Active = false, Layer = "SceneObstacle", BoxCollider {Center = {0, 0, -5.5}, Size = {100, 100, 1}}},
          })"}}) {
        Clock::SetFixedFrameTime(0.1);
        AppFacade::Instance().AddManager<GameManager>("GameManager");
        Run("Battle = VantorBattleEngine");
    }
    // Must run before Eye is used. Eye points into the loaded scene, so it has to be fetched again
    // when that scene goes or another camera becomes the main one.
    void Enter() {
        Scenes::LoadAdditive("Arena");
        Loop.Run(3);
        Eye = &Camera::Main()->GetTransform();
    }
    // Moves the given fingers and then runs one frame, so that several moves in one call count as
    // simultaneous. The fingers must be down already.
    void Drag(std::vector<std::pair<int, Vector2>> fingers) {
        for (const auto& [finger, place] : fingers)
            InputFeed::FingerMove(finger, place);
        Loop.Run();
    }

    Transform* Eye = nullptr;
};

}  // namespace

TEST_F(BattleCameraTest, GlidesOrJumpsToWhatIsLookedAt) {
    EXPECT_EQ(Run("Battle.ActiveTouchCamera(true) return Battle.GetBattleCameraRoot()"), "");
    // Reading Errors() also empties the log: the check for no errors further down relies on these
    // two having been taken out here.
    EXPECT_THAT(Errors(), ElementsAre("[GetBattleCameraRoot]no BattleCamera node in this scene",
                                      "[GetBattleCameraRoot]no BattleCamera node in this scene"));
    Enter();
    EXPECT_THAT(*Eye, IsAt(0, 0, -30)) << "nobody looks at anything";
    Run("Battle.CameraLookAtPos(1, true)");
    EXPECT_THAT(*Eye, IsAt(10, 1, -5)) << "in the same frame";
    // Without `true` the camera would glide, but Node2 has a vectorSmooth of 0, so a single frame
    // is enough.
    Run("Battle.CameraLookAtPos(2)");
    Loop.Run();
    EXPECT_THAT(*Eye, IsAt(20, 0, -3)) << "a view of its own, which takes no time";

    Run("Battle.CameraLookAtPos(1) LuaHelper.GetGameManager():SetTimeScale(0)");
    Loop.Run(5);
    EXPECT_THAT(*Eye, IsAt(20, 0, -3)) << "while time stands still";
    Run("LuaHelper.GetGameManager():SetTimeScale(1)");
    Loop.Run();
    // One frame of 0.1 s must leave the camera on its way from x = 20 to x = 10: it has neither
    // stayed nor arrived.
    EXPECT_GT(Eye->Position().x, 10.5f);
    EXPECT_LT(Eye->Position().x, 19.5f);
    Run("Battle.CameraLookAtPos(1, true)");
    Loop.Run();
    EXPECT_THAT(*Eye, IsAt(10, 1, -5)) << "a jump ends all motion";
    // Of two goals set in the same frame, the later one counts.
    Run("Battle.CameraLookAtPos(2) Battle.CameraLookAtPos(1)");
    Loop.Run(20);
    EXPECT_THAT(*Eye, IsAt(10, 1, -5));

    SceneObject* const hero = SceneObject::Create("Hero");
    State->Globals().Set("hero", hero->AddComponent("VantorActorCtrl"));
    // Even with `true`, looking at an actor has no effect while the battle camera is off, so the
    // eye stays at Node1.
    Run("Battle.ActiveBattleCamera(false) Battle.CameraLookAtActor(hero, true)");
    Loop.Run(20);
    EXPECT_THAT(*Eye, IsAt(10, 1, -5)) << "it follows nobody";
    Run("Battle.ActiveBattleCamera(true) Battle.CameraLookAtActor(hero, true)");
    Loop.Run(20);
    EXPECT_THAT(*Eye, IsAt(-2, 1, 0)) << "from the side, as an evolution is seen";
    Run("hero:Show(false)");
    Loop.Run(5);
    EXPECT_THAT(*Eye, IsAt(-2, 1, 0)) << "it doesn't go below the ground with him";
    // The camera follows a character only until its release, not the next one out of the pool.
    Run("hero:Show(true) hero:Initialize(false) Battle.CameraLookAtActor(hero, true) hero:SetReleaseFunc(function() return true end)"
        "hero:Release() hero:Initialize(false) hero.Transform.Position = Vector3(50, 0, 0)");
    Loop.Run(5);
    // Had the camera gone on following, it would now stand near (48, 1, 0), next to the reused
    // hero at x = 50.
    EXPECT_THAT(*Eye, IsAt(-2, 1, 0));
    DestroyNow(hero);
    Loop.Run(2);
    EXPECT_THAT(Errors(), IsEmpty());
    // 0 and 6 are refused as numbers. 3 is within the range, but Force1 has no third node in this
    // scene, which gives a different error.
    Run("Battle.CameraLookAtPos(0) Battle.CameraLookAtPos(6) Battle.CameraLookAtPos(3)");
    EXPECT_THAT(Errors(), ElementsAre("[CameraLookAtPos]pos is out of range", "[CameraLookAtPos]pos is out of range",
                                      "[GetBattleCamera]no target pos:3"));
}

// Scenes that the player has left may stay loaded, and their cameras with them.
TEST_F(BattleCameraTest, EachPlaceHasItsOwn) {
    Enter();
    // The copy needs the same name, since the root is looked up by name. Once the first one is
    // hidden, the next call has to go to the copy.
    ASSERT_EQ(
        Run("first = Battle.GetBattleCameraRoot() Battle.CameraLookAtPos(1, true) second = SceneObject.Copy(first) second.Name = first.Name "
            "first:SetActive(false) Battle.CameraLookAtPos(2)"),
        "");
    Loop.Run(2);
    Eye = &Camera::Main()->GetTransform();
    EXPECT_THAT(*Eye, IsAt(20, 0, -3));
    // Now both roots are hidden, and the one used last is still returned.
    EXPECT_EQ(Run("second:SetActive(false) return Battle.GetBattleCameraRoot() == second"), "True")
        << "a script that has hidden it can show it again";
    // Showing the first root again makes it the one in use, because the copy is hidden.
    Run("first:SetActive(true) Battle.CameraLookAtPos(1)");
    Loop.Run(20);
    EXPECT_THAT(Camera::Main()->GetTransform(), IsAt(10, 1, -5));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BattleCameraTest, FingersTurnItAndBringItCloser) {
    Enter();
    Run("Battle.ActiveBattleCamera(false) Battle.ActiveTouchCamera(true)");
    InputFeed::FingerDown(0, {400, 400});
    Loop.Run(2);
    // A point in front of side 1, the given number of degrees above the ground and the given
    // distance from the origin. The factor turns degrees into radians: at(15, 20) is about (0,
    // 5.18, -19.32).
    const auto at = [](float degrees, float distance) {
        return Vector3(0, std::sin(degrees * 0.01745329f), -std::cos(degrees * 0.01745329f)) * distance;
    };
    const auto isAt = [&](const Vector3& place) { return (Eye->Position() - place).Length() < 2e-2f; };
    // The camera came from 30 away at ground level. Touching alone, without a move, pulls it
    // within the limits of 20 and 15 degrees.
    EXPECT_TRUE(isAt(at(15, 20))) << "as near and as high as it has to be";
    Drag({{0, {400, 200}}});
    EXPECT_TRUE(isAt(at(35, 20)));
    Drag({{0, {1300, 200}}});
    // At 35 degrees the circle round the origin has a radius of 20 * cos(35) = 16.4, so an x
    // beyond 16 means that the camera has gone nearly a quarter of the way round.
    EXPECT_GT(std::abs(Eye->Position().x), 16) << "from the side";
    Drag({{0, {400, 200}}});

    InputFeed::FingerDown(1, {500, 200});
    Loop.Run(2);
    EXPECT_TRUE(isAt(at(35, 20))) << "a second finger alone moves nothing";
    // The fingers were 100 apart and are now 105: 5 pixels more bring the camera 5 closer, from 20
    // to 15.
    Drag({{1, {505, 200}}});
    EXPECT_TRUE(isAt(at(35, 15)));
    // 195 pixels more would lead past the target, so the distance stops at 8. Closing the gap by
    // 100 afterwards stops at 20.
    Drag({{1, {700, 200}}});
    EXPECT_TRUE(isAt(at(35, 8)));
    Drag({{1, {600, 200}}});
    EXPECT_TRUE(isAt(at(35, 20)));

    // A wall holds the camera closer than a pinch can bring it. Once the wall is gone, a pinch begins at the least distance of 8, not at
    // the 20 that the camera had before the wall was there.
    SceneObject* const wall = Scenes::Find("Arena")->Roots()[1];
    wall->SetActive(true);
    Drag({{1, {601, 200}}});
    // The wall's face towards the target is at z = -5. A line that rises by 35 degrees meets it
    // after 5 / cos(35) = 6.1, which is less than the pinch limit of 8.
    const float near = 5 / std::cos(35 * 0.01745329f);
    EXPECT_TRUE(isAt(at(35, near)));
    Drag({{1, {601, 200}}});
    wall->SetActive(false);
    // The gap shrinks by 2 pixels, from 201 to 199, so the distance becomes 8 + 2 = 10.
    Drag({{1, {599, 200}}});
    EXPECT_TRUE(isAt(at(35, 10)));

    InputFeed::FingerUp(1);
    Loop.Run(2);
    EXPECT_TRUE(isAt(at(35, 10))) << "the finger that stays begins anew";
    InputFeed::FingerUp(0);
    Loop.Run();
    InputFeed::FingerDown(2, {900, 500});
    Loop.Run(2);
    // The new finger lands far from the place of the last one. That jump must not count as a drag.
    EXPECT_TRUE(isAt(at(35, 10))) << "so does the next one, however soon it comes";
    Run("Battle.ActiveTouchCamera(false)");
    Drag({{2, {400, 700}}});
    EXPECT_TRUE(isAt(at(35, 10)));

    // In the next battle, the player stands on the other side.
    Run("VantorBattleFormation.SetPlayerForce(2) Battle.ActiveTouchCamera(true)");
    Loop.Run();
    // One pixel of movement is enough to bring the camera to the new centre. It comes from much
    // farther away, so it ends at the greatest distance, 20.
    Drag({{2, {401, 700}}});
    EXPECT_NEAR((Eye->Position() - Vector3(0, 0, 100)).Length(), 20, 0.1);
    EXPECT_THAT(Errors(), IsEmpty());
}

// Whatever is destroyed, and whenever: the camera stays near the field, and only missing objects are logged.
TEST_F(BattleCameraTest, SurvivesWhateverHappensToTheBattle) {
    // The same seed gives the same steps, so a failure can be repeated.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const auto below = [&random](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    const auto somewhere = [&] { return Vector2(static_cast<float>(below(1334)), static_cast<float>(below(750))); };
    // Destroys either at the end of the frame or at once, as both can strike in the middle of the
    // camera's work. A name that isn't found is no error here.
    const auto destroy = [&](const char* name) {
        if (SceneObject* const object = SceneObject::Find(name))
            below(2) ? Destroy(object) : DestroyNow(object);
    };
    // Fingers 0 to fingers - 1 are down. Lifting takes the highest one, which keeps the numbers
    // without gaps, so that below(fingers) picks one that is down.
    int fingers = 0;
    for (int step = 0; step < FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); ++step) {
        switch (below(20)) {
        case 0:
            if (below(2))
                Scenes::Unload("Arena");
            break;
        case 1:
            if (below(3) == 0)
                destroy(std::array{
                    "BattleCamera/CameraNode/Camera", "Node5_BattleTactics", "Node1_EnemyFront", "CameraNode", "Force1"}[below(5)]);
            break;
        case 2:
            Run("hero = SceneObject('Hero'):AddComponent('VantorActorCtrl') Battle.CameraLookAtActor(hero, " +
                std::string(below(2) ? "true)" : "false)"));
            break;
        case 3: destroy("Hero"); break;
        case 4: Run("Battle.ActiveBattleCamera(" + std::string(below(2) ? "true)" : "false)")); break;
        case 5:
        case 6: Run("Battle.ActiveTouchCamera(" + std::string(below(4) ? "true)" : "false)")); break;
        case 7:
        // Place 3 has no node in the Arena, which is why "no target pos" is among the accepted
        // errors.
        case 8: Run("Battle.CameraLookAtPos(" + std::to_string(1 + below(3)) + ", " + (below(2) ? "true)" : "false)")); break;
        case 9: Clock::SetTimeScale(below(3)); break;
        case 10:
        case 11:
            if (fingers < 3)
                InputFeed::FingerDown(fingers++, somewhere());
            break;
        case 12:
            if (fingers)
                InputFeed::FingerUp(--fingers);
            break;
        case 13: break;
        default:
            if (fingers)
                InputFeed::FingerMove(below(fingers), somewhere());
        }
        // Without a frame in between, several steps fall into the same frame, such as a new hero
        // and his destruction.
        if (below(2))
            Loop.Run();
        // The scene stays away for a few steps on average, so that commands also meet a battle
        // without a camera.
        if (!Scenes::IsLoaded("Arena") && below(4) == 0)
            Enter();
        if (const Camera* const eye = Camera::Main()) {
            // Fails for NaN, too.
            ASSERT_LT(eye->GetTransform().Position().Length(), 100) << "in step " << step;
        }
    }
    for (const std::string& error : Errors())
        EXPECT_THAT(error, AnyOf(HasSubstr("no BattleCamera"), HasSubstr("no target pos"), HasSubstr("no this node")));
}
