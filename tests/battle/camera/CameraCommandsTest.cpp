/*
 * Plays timelines whose commands move, turn, shake or zoom the main camera, and checks both what
 * it shows in the middle and that it returns afterwards. The fixture writes the skills, a clip and
 * two scenes as script resources, loads them and creates two actors. Its script function play()
 * starts a skill and leaves the timeline in the global `line`, which later chunks stop, hide or
 * destroy. Tests take a View before a skill and compare it with the one after, so a camera that
 * hasn't come to rest spoils the comparison.
 */
#include "client/assets/ResourceManager.h"
#include "client/battle/VantorBattleEngine.h"
#include "client/battle/VantorBattleFormation.h"
#include "client/battle/camera/BattleCamera.h"
#include "client/battle/camera/CameraScaleTimer.h"
#include "client/battle/camera/CameraShakeTimer.h"
#include "client/battle/commands/VantorCmtTimeLineCtrl.h"
#include "client/boot/GameManager.h"
#include "client/camera/CameraModule.h"
#include "client/framework/AppFacade.h"
#include "engine/draw/Camera.h"
#include "engine/object/Scenes.h"
#include "tests/Fuzz.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <random>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Where the main camera is, and what it shows.
struct View {
    Vector3 Eye, Forward, Up;
    float Fov;

    // Needs a main camera: the pointer is used unchecked.
    static View Now() {
        const Camera& camera = *Camera::Main();
        const Transform& eye = camera.GetTransform();
        return {eye.Position(), eye.Forward(), eye.Up(), camera.FieldOfView()};
    }
    // The test library finds this function by the argument's type and prints views with it when a
    // match fails.
    friend void PrintTo(const View& view, std::ostream* out) {
        PrintTo(view.Eye, out);
        PrintTo(view.Forward, out);
        PrintTo(view.Up, out);
        *out << view.Fov;
    }
};

// The errors of the place and both directions are added up and share one tolerance. The field of
// view, in degrees, is compared separately.
MATCHER_P2(IsNear, view, tolerance, "") {
    return (arg.Eye - view.Eye).Length() + (arg.Forward - view.Forward).Length() + (arg.Up - view.Up).Length() < tolerance &&
           std::abs(arg.Fov - view.Fov) < tolerance;
}

// The hero stands at (-4, 0, 0), the foe at (4, 0, 0), and they look at each other. Frames last 0.1 s.
class CameraCommands : public GameWithPacks {
protected:
    // Most skills take 0.5 s to lead the camera away, hold it, and bring it back in the last 0.5 s
    // before their end at 2 s. With frames of 0.1 s, 12 frames land in the hold and 20 more lie
    // beyond the end. The commands in Point start and end at the same moment, 0.5 s.
    CameraCommands()
        : GameWithPacks({
              Skill("Hold", "VantorCmtCameraFocus {TargetPos = 'TARGET', FirstTime = 0.5, ThirdTime = 0.5, End = 2}"),
              Skill("Near", "VantorCmtCameraNearFar {Distance = 3, OffsetY = 1, FirstTime = 0.5, ThirdTime = 0.5, End = 2}"),
              Skill("Turn",
                    "VantorCmtCameraRotate {RotateType = 'ROTATE_BY', m_kRotate = {0, 90, 0}, FirstTime = 0.5, ThirdTime = 0.5, End = 2}"),
              Skill("Orbit", "VantorCmtCameraRotate {m_eRotationAxis = 'Target', FirstTime = 0.5, ThirdTime = 0.5, End = 2}"),
              Skill("Aim", "VantorCmtCameraRotate {RotateType = 'ROTATE_TO_TARGET', FirstTime = 0.5, ThirdTime = 0.5, End = 2}"),
              Skill("Clip", "VantorCmtCameraAnim {m_kAnimClip = 'clips/Stand', FirstTime = 0.5, ThirdTime = 0.5, End = 2}"),
              Skill("Shake", "VantorCmtCameraShake {ShakeType = 'LeftAndRight', Frequency = 1, End = 2}"),
              Skill("Throb", "VantorCmtCameraShake {ShakeType = 'ZoomInAndOut', Amplitude = 0.1, End = 2}"),
              Skill("Zoom", "VantorCmtCameraScale {Fov = 30, FirstMotionDuration = 0.5, End = 2}"),
              Skill("Rush", "VantorCmtCameraScale {Fov = 30, FirstMotionDuration = 1, End = 0.5}"),
              Skill("Chain",
                    "Object 'First' {VantorCmtCameraFocus {FirstTime = 0.3, End = 0.5}}, VantorCmtCameraAnim {m_kAnimClip = "
                    "'clips/Stand', StartPos = 'SELF_NO_ROTATE', Start = 0.5, End = 2}"),
              Skill("Under",
                    "Object 'Near' {VantorCmtCameraNearFar {Distance = 3, FirstTime = 0.1, End = 2}}, "
                    "Object 'Clip' {VantorCmtCameraAnim {m_kAnimClip = 'clips/Stand', StartPos = 'SELF_NO_ROTATE', End = 2}}"),
              Skill("Over",
                    "Object 'Clip' {VantorCmtCameraAnim {m_kAnimClip = 'clips/Stand', StartPos = 'SELF_NO_ROTATE', End = 2}}, "
                    "Object 'Near' {VantorCmtCameraNearFar {Distance = 3, FirstTime = 0.1, Start = 0, End = 2}}"),
              Skill("Follow", "VantorCmtCameraFollow {End = 2}"),
              {"skills/Point.lua", R"(return Object "Point" {
                  VantorCmtTimeLineCtrl {Length = 30}, VantorCmtCameraFocus {Start = 0.5, End = 0.5},
                  VantorCmtCameraNearFar {Start = 0.5, End = 0.5}, VantorCmtCameraRotate {Start = 0.5, End = 0.5},
                  VantorCmtCameraAnim {m_kAnimClip = "clips/Stand", Start = 0.5, End = 0.5}, VantorCmtCameraScale {Start = 0.5, End = 0.5},
              })"},
              {"clips/Stand.lua", R"(return AnimationClip "Stand" {Wrap = "ClampForever", Nodes = {{
                  PositionX = {{0, 1}, {9, 1}}, PositionY = {{0, 2}, {9, 2}}, PositionZ = {{0, 3}, {9, 3}}, RotationY = {{0, 180}, {9, 180}},
              }}})"},
              {"monsters/Hero.lua", "return Object 'Hero' {VantorActorCtrl, Object 'Root' {}, Object 'Body' {}}"},
              {"resources/Field.lua", R"(return {Object "BattleCamera" {
                  Object "CameraNode" {Object "Camera" {LocalPosition = {0, 2, -10}, Camera {IsMain = true}, BattleCamera, TouchCamera}},
                  Object "Force1" {
                      Object "Node2_Default" {LocalPosition = {0, 1, 0}, CamCfg {offset_config = {0, 0, 9}, vectorSmooth = 0.1, rotationSmooth = 0.1}},
                      Object "Node3_SelfRangeAttack" {LocalPosition = {0, 1, 0}, CamCfg {offset_config = {0, 0, 9}, vectorSmooth = 1, rotationSmooth = 1}},
                  },
              }})"},
              {"resources/Meadow.lua", "return {Object 'Eye' {LocalPosition = {0, 50, 0}, Camera {IsMain = true}}}"},
          }) {
        Clock::SetFixedFrameTime(0.1);
        AppFacade::GameManagerObject()->KeepAcrossLoads();
        AppFacade::Instance().AddManager<GameManager>("GameManager");
        State->Globals().Set("manager", ResourceManager::GetInst());
        VantorBattleFormation::SetFormationSize(1, 1, 5);
        // actor() makes the actor face -x, so that actors at -4 and 4 look at each other. play()
        // takes hero and foe unless told otherwise.
        Run(R"(
            Battle, Hub = VantorBattleEngine, LuaHelper.GetGameManager():GetGameModule('CameraModule')
            function actor(force, x)
                return VantorFramework.ResourceManager.LoadPrefabSyncAndCreateActorCtrl(1, force, x, 0, 0, -x, 0, 'Hero')
            end
            function play(name, from, to)
                line = Battle.PlayTimeLine(name, (from or hero).SceneObject, (to or foe).SceneObject, PlayTimeLineMode.DEFAULT_MODE)
            end
        )");
        Scenes::LoadAdditive("Field");
        // A new skill must be named here as well as in the constructor's list, so that its prefab
        // is loaded before a test plays it.
        Run(R"(
            local names = {Hero = PoolRootType.ACTOR}
            for _, name in ipairs {'Hold', 'Near', 'Turn', 'Orbit', 'Aim', 'Clip', 'Shake', 'Throb', 'Zoom', 'Rush', 'Chain', 'Under', 'Over', 'Follow', 'Point'} do
                names[name] = PoolRootType.SKILL
            end
            manager:PreloadPrefabListAsync(names, function() end)
        )");
        // The actors below are created synchronously from the Hero prefab, so the loading has to
        // be over first.
        FinishLoads();
        EXPECT_EQ(Run("hero, foe = actor(1, -4), actor(2, 4)"), "");
        EXPECT_THAT(Errors(), IsEmpty());
    }
    // The first Update shows the starting value, so a timer of 1 s gives five values in steps of
    // 0.25 s: at 0, 0.25, 0.5, 0.75 and 1. Each OnLateUpdate carries the timer's result over to
    // the camera before it is read.
    static std::vector<float> Steps(Timer& timer, float (*look)()) {
        std::vector<float> seen;
        while (!timer.IsFinish()) {
            timer.Update(0.25f);
            CameraModule::Instance()->OnLateUpdate();
            seen.push_back(look());
        }
        return seen;
    }
    // Makes one resource file: a timeline object that holds the given commands.
    static std::pair<const std::string, std::string> Skill(const std::string& name, const std::string& command) {
        return {"skills/" + name + ".lua", "return Object '" + name + "' {VantorCmtTimeLineCtrl {Length = 60}, " + command + "}"};
    }
};

}  // namespace

TEST_F(CameraCommands, LeadItThereAndBack) {
    const View before = View::Now();
    // The camera starts at (0, 2, -10). Hold shifts it by the 4 between the middle of the two
    // actors and the foe. In the third row, the foe is at x = 8 only while the skill begins: the
    // middle is then 2, and moving him back changes nothing. Orbit keeps the direction and the
    // distance to the foe, the root of 16 + 4 + 100 = 10.954, and puts him in the centre. Aim
    // ignores the height: (4, 0, 10) divided by 10.77 gives (0.3714, 0, 0.9285).
    const struct {
        const char* Call;
        Vector3 Eye, Forward;
        float Fov = 60;
    } cases[] = {
        {"play('Hold')", {4, 2, -10}, {0, 0, 1}},
        {"play('Near')", {0, 3, -7}, {0, 0, 1}},
        {"foe.Transform.Position = Vector3(8, 0, 0) play('Near') foe.Transform.Position = Vector3(4, 0, 0)", {2, 3, -7}, {0, 0, 1}},
        {"play('Turn')", {0, 2, -10}, {1, 0, 0}},
        {"play('Orbit')", {4, 0, -10.954f}, {0, 0, 1}},
        {"play('Aim')", {0, 2, -10}, {0.3714f, 0, 0.9285f}},
        {"play('Clip')", {-1.2f, 2, 3}, {0, 0, -1}},              // meanwhile, the camera's rig moves towards the foe
        {"play('Clip', foe, hero)", {1.2f, 2, 3}, {0, 0, -1}},    // mirrored: the camera stays on the same side of both
        {"play('Chain')", {-3, 2, 3}, {0, 0, -1}},
        {"play('Zoom')", {0, 2, -10}, {0, 0, 1}, 30},
    };
    for (const auto& [call, eye, forward, fov] : cases) {
        EXPECT_EQ(Run(call), "");
        // After 1.2 s each skill is in its hold. After 3.2 s it is over, and the next case needs
        // the camera back at its start.
        Loop.Run(12);
        EXPECT_THAT(View::Now(), IsNear((View{eye, forward, {0, 1, 0}, fov}), 1e-3f)) << call;
        Loop.Run(20);
        EXPECT_THAT(View::Now(), IsNear(before, 1e-3f)) << call;
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(CameraCommands, TurnToATargetFromAbove) {
    Run("Hub.Rot = Quaternion.Euler(30, 0, 0)");
    Loop.Run();
    // From the eye at (0, 2, -10), the foe lies 10 to the right and 10 behind, which is a turn of
    // 135 degrees. The tilt of 30 degrees has to survive it.
    Run("foe.Transform.Position = Vector3(10, 0, -20) play('Aim')");
    Loop.Run(12);
    EXPECT_LT(Distance(View::Now().Forward, Quaternion::Euler(30, 135, 0) * Vector3::Forward), 0.01f);
}

TEST_F(CameraCommands, BeginAClipInTheSameFrame) {
    // No frame runs between the start and the late update, so the clip must take effect at once:
    // the hero's x of -4 and the clip's (1, 2, 3) give (-3, 2, 3).
    Run("play('Clip') Hub:OnLateUpdate()");
    EXPECT_THAT(View::Now(), IsNear((View{{-3, 2, 3}, {0, 0, -1}, {0, 1, 0}, 60}), 1e-3f));
    // The foe is right behind the hero, and stands a little higher.
    Run("line:Stop() foe.Transform.Position = Vector3(-8, 0.01, 0) play('Clip') Hub:OnLateUpdate()");
    // The clip is turned by half a circle round the hero, not mirrored as for the foe: (1, 2, 3)
    // becomes (-1, 2, -3). The slight height difference must not tilt the camera.
    EXPECT_THAT(View::Now(), IsNear((View{{-5, 2, -3}, {0, 0, 1}, {0, 1, 0}, 60}), 0.02f));
}

TEST_F(CameraCommands, ShakeInWavesAndZoomEvenly) {
    const auto aside = [] { return View::Now().Eye.x; };
    const auto up = [] { return View::Now().Eye.y - 2; };
    const auto zoom = [] { return View::Now().Fov; };
    const struct {
        eShakeType Type;
        float Seconds, Amplitude, Acceleration;
        float (*Look)();
        std::vector<float> Waves;
    } shakes[] = {
        {eShakeType::LeftAndRight, 1, 1, 0, aside, {0, 1, 0, -1, 0}},
        {eShakeType::UpAndDown, 1, 1, -0.5f, up, {0, 0.75f, 0, -0.5f, 0}},
        {eShakeType::UpAndDown, 0.75f, -1, 2, up, {0, 0, 0, 0}},
        {eShakeType(5), 0.25f, -1, -2, up, {0, 0}},
        {eShakeType::LeftAndRight, 0.75001f, 1, 0, aside, {0, 1, 0, 0}},  // the last step comes 0.00001 s early, and still ends the shake
        {eShakeType::ZoomInAndOut, 1, 0.1f, 0, zoom, {60, 66, 60, 54, 60}},
        {eShakeType::ZoomInAndOut, 0, 0.1f, 0, zoom, {60}},
    };
    for (const auto& [type, seconds, amplitude, acceleration, look, waves] : shakes) {
        CameraShakeTimer shake(0, seconds, type, amplitude, 1, acceleration);
        EXPECT_THAT(Steps(shake, look), testing::Pointwise(testing::FloatNear(1e-4f), waves)) << amplitude << ' ' << acceleration;
    }
    // The second Update has brought the shake to its peak. Stop has to take the offset back
    // itself, since no further Update follows.
    CameraShakeTimer stopped(0, 1, eShakeType::UpAndDown, 1, 1, 0);
    stopped.Update(0.25f);
    stopped.Update(0.25f);
    stopped.Stop();
    EXPECT_EQ(Run("return Hub.ParentPosOffset == Vector3()"), "True");
    EXPECT_TRUE(stopped.IsFinish());

    // From 60 to 30 in 1 s makes 7.5 for each quarter. The second timer, with a target of 0 and no
    // duration, returns to the camera's own 60 in one step, so it must run after the first.
    CameraScaleTimer there(0, 30, 1), back(0, 0);
    EXPECT_THAT(Steps(there, zoom), ElementsAre(60, 52.5f, 45, 37.5f, 30));
    EXPECT_THAT(Steps(back, zoom), ElementsAre(60));
}

TEST_F(CameraCommands, ShakeWhereverItIsLedMeanwhile) {
    const View before = View::Now();
    for (const std::string skill : {"Near", "Hold", "Orbit"}) {
        // Plays the skill once, with or without a shake started just before it, and notes the
        // camera's x for 1.9 s, while both still run. The frames after that let both end, so that
        // the next run starts from rest.
        const auto way = [&](const char* shake) {
            Run(shake);
            Run("play('" + skill + "')");
            std::vector<float> seen;
            for (int frame = 0; frame < 19; ++frame) {
                Loop.Run();
                seen.push_back(View::Now().Eye.x);
            }
            Loop.Run(5);
            EXPECT_THAT(View::Now(), IsNear(before, 1e-3f)) << skill;
            return seen;
        };
        const std::vector<float> calm = way(""), shaken = way("play('Shake')");
        // What is left after taking away the calm run must be the pure shake: 2 * pi * 0.1 s =
        // 0.62832 for each frame, beginning with 0 in the first.
        for (std::size_t frame = 0; frame < calm.size(); ++frame)
            EXPECT_NEAR(shaken[frame] - calm[frame], std::sin(0.62832 * static_cast<double>(frame)), 1e-3) << skill << ' ' << frame;
    }
}

TEST_F(CameraCommands, WaitWithTheBattle) {
    // From here on the battle camera follows a place, so it pulls the camera back whenever a skill
    // doesn't hold it.
    Run("Battle.CameraLookAtPos(2, true)");
    Loop.Run(20);
    const View before = View::Now();
    // The flag tells what a pause shows: the usual view of the battle, or the skill's picture as
    // it stood when the pause began.
    const std::pair<const char*, bool> cases[] = {
        {"Hold", true}, {"Near", true}, {"Turn", true}, {"Orbit", true}, {"Clip", false}, {"Zoom", false},
    };
    for (const auto& [skill, showsAllInAPause] : cases) {
        Run("play('" + std::string(skill) + "')");
        Loop.Run(13);
        const View close = View::Now();
        EXPECT_THAT(close, testing::Not(IsNear(before, 0.1f))) << skill;
        // Pausing twice still needs only one release. The 30 frames would outlast the skill's 2 s
        // if its time ran on.
        Run("Battle.Pause(true) Battle.Pause(true)");
        Loop.Run(30);
        EXPECT_THAT(View::Now(), IsNear(showsAllInAPause ? before : close, 0.5f)) << skill;
        Run("Battle.Pause(false)");
        Loop.Run();
        // A single frame has to bring the skill's view back, including for skills that had given
        // way to the usual view.
        EXPECT_THAT(View::Now(), IsNear(close, 0.5f)) << skill;
        Run("line:Stop()");
        Loop.Run(20);
    }
    // Place 3 gives the same view as place 2, so `before` still holds, but with a smoothing of 1
    // instead of 0.1. A camera that was left astray would still be far off after one frame.
    Run("hero.Transform.EulerAngles = Vector3(0, 30, 0) Battle.CameraLookAtPos(3, true)");
    for (const char* const skill : {"Hold", "Near", "Turn", "Orbit", "Clip", "Under", "Over"}) {
        Run("play('" + std::string(skill) + "')");
        Loop.Run(7);
        Run("Battle.Pause(true)");
        Loop.Run(5);
        // The skills end while the battle is still paused, so nothing may be restored from them
        // when it goes on.
        Run("Battle.StopAllTimeLine() Battle.Pause(false)");
        Loop.Run();
        EXPECT_THAT(View::Now(), IsNear(before, 0.5f)) << skill;
        Loop.Run(20);
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(CameraCommands, PutItBackWhenTheyAreBrokenOff) {
    const View before = View::Now();
    // The loops below count to 10, the length of this list, and Lua counts from 1.
    Run("Skills = {'Hold', 'Near', 'Turn', 'Orbit', 'Aim', 'Clip', 'Shake', 'Throb', 'Zoom', 'Point'}");
    // Four ways to break off: a plain stop, a stop during a pause, a stop of a hidden timeline,
    // and destruction without any stop.
    const char* const ends[] = {
        "line:Stop()",
        "Battle.Pause(true) Battle.StopAllTimeLine() Battle.Pause(false)",
        "line.SceneObject:SetActive(false)  line:Stop()",
        "line.SceneObject:DestroyNow()",
    };
    for (const char* const end : ends)
        for (int skill = 1; skill <= 10; ++skill) {
            Run("play(Skills[" + std::to_string(skill) + "])");
            // 0.7 s is in the middle of the longer skills and just after the moment of those in
            // Point.
            Loop.Run(7);
            EXPECT_EQ(Run(end), "");
            Loop.Run();
            EXPECT_THAT(View::Now(), IsNear(before, 1e-3f)) << end << " in " << Run("return Skills[" + std::to_string(skill) + "]");
        }

    // The player changes to another scene in the middle of a skill.
    SceneObject* const field = SceneObject::Find("BattleCamera");
    for (int skill = 1; skill <= 10; ++skill) {
        Run("play(Skills[" + std::to_string(skill) + "])");
        Loop.Run(7);
        // The skill goes on without the camera that it began with. It must neither move the
        // Meadow's camera nor disturb it when it is stopped.
        field->SetActive(false);
        Scenes::LoadAdditive("Meadow");
        const View meadow{{0, 50, 0}, {0, 0, 1}, {0, 1, 0}, 60};
        Loop.Run(7);
        EXPECT_THAT(View::Now(), IsNear(meadow, 1e-3f)) << skill;
        Run("line:Stop()");
        Loop.Run();
        EXPECT_THAT(View::Now(), IsNear(meadow, 1e-3f)) << skill;
        EXPECT_EQ(Run("return Hub.Enable"), "True");
        // With the field hidden, the main camera is the Meadow's. It has to go before the field
        // returns, and the next round loads the Meadow again.
        DestroyNow(&Camera::Main()->GetSceneObject());
        field->SetActive(true);
        Loop.Run();
        EXPECT_THAT(View::Now(), IsNear(before, 1e-3f)) << "back " << skill;
    }
    EXPECT_THAT(Errors(), IsEmpty());
}

// Whatever ends skills, and however many play: afterwards, the camera is as it was before. OMNI_FUZZ_ROUNDS sets the number of rounds of
// random skills, OMNI_FUZZ_SEED chooses others.
TEST_F(CameraCommands, LeaveItAsItWas) {
    const int seed = FuzzSetting("OMNI_FUZZ_SEED", 1);
    std::mt19937 random(seed);
    // Follow must stay last: the first half of the rounds leaves out the last entry.
    const char* const skills[] = {
        "Hold", "Near", "Turn", "Orbit", "Aim", "Clip", "Shake", "Throb", "Zoom", "Rush", "Chain", "Under", "Over", "Point", "Follow"};
    const char* const sides[] = {"hero, foe", "foe, hero", "hero, hero"};
    const char* const others[] = {
        "Battle.Pause(true)",
        "Battle.Pause(false)",
        "line:Stop()",
        "hero:Release() hero = actor(1, -4)",
        "foe:Show(false)",
        "foe:Show(true)",
        "LuaHelper.GetGameManager():SetTimeScale(0)",
        "LuaHelper.GetGameManager():SetTimeScale(2)",
        "local first = line if first then first.CompleteCallFunc = function() first.CompleteCallFunc = nil play('Near') end end",
        "Battle.Release() hero, foe = actor(1, -4), actor(2, 4)",
    };
    View before = View::Now();
    Run("play('Near') line:Stop()");  // sets `line`, which the first round may stop already
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 200);
    for (int round = 0; round < rounds; ++round) {
        // In the first half, the battle camera follows nobody: then nothing but the skills moves the camera back.
        const bool isFollowing = round >= rounds / 2;
        // The battle camera changes the resting view, so `before` is taken anew once the camera
        // has settled.
        if (round == rounds / 2) {
            Run("Battle.CameraLookAtPos(2, true)");
            Loop.Run(20);
            before = View::Now();
        }
        // Holds this round's steps only. The actors and `line` carry over from earlier rounds, so
        // a failure may need those rounds as well.
        std::string story;
        // Notes the step before running it, so that the story also contains the one that failed.
        const auto tell = [&](const std::string& step) {
            story += step + '\n';
            EXPECT_EQ(Run(step), "");
        };
        // One to eight steps, each with about an even chance to play a skill. The other actions
        // are left out of the first and the last step, and then only frames pass.
        for (std::uint32_t step = random() % 8 + 1; step; --step) {
            if (random() % 2 == 0)
                tell("play('" + std::string(skills[random() % (std::size(skills) - (isFollowing ? 0 : 1))]) + "', " +
                     sides[random() % std::size(sides)] + ")");
            else if (step > 1 && !story.empty())
                tell(others[random() % std::size(others)]);
            // May be 0: then the next step falls into the same frame.
            const int frames = static_cast<int>(random() % 12);
            Loop.Run(frames);
            story += std::to_string(frames) + " frames\n";
        }
        tell("for _ = 1, 9 do Battle.StopAllTimeLine() end Battle.Pause(false)");  // the callback at a timeline's end may start another one
        // The pause and the changed speed have to be undone before the frames below, or the camera
        // couldn't come to rest in them.
        tell("LuaHelper.GetGameManager():SetTimeScale(1)");
        if (isFollowing)
            tell("Battle.CameraLookAtPos(2)");
        Loop.Run(20);
        ASSERT_THAT(View::Now(), IsNear(before, 0.02f)) << story << "seed " << seed;
        // The view alone could be right by chance, with one shift cancelling another, so the hub's
        // own values must be back at neutral too.
        ASSERT_EQ(Run("return Hub.ParentScale == Vector3(1, 1, 1) and Hub.ParentPosOffset == Vector3() and Hub.Enable"), "True") << story;
        ASSERT_EQ(Run("return Hub.ParentPos == Vector3() and Hub.ParentRot == Quaternion.Identity"), "True") << story;
        ASSERT_THAT(Errors(), IsEmpty()) << story;
    }
}
