/*
 * Drives the camera of a small town through whole frames and checks where it stands, what it looks
 * at and how gently it gets there. SetTarget says what to look at and with which view; the camera
 * then moves once CameraAniState has given it to an animation and taken it back. Views live in
 * HeadLookCameraConfigObj components, which can also hold a path and a sound. How far away the
 * camera stands is a static percentage, Patch_DistancePect, changed by zooming and by views alike.
 * The last two tests stand apart: one does random things to the town, the other needs no town at
 * all.
 */
#include "client/camera/paths/HeadLookCamera.h"

#include "client/audio/AudioManager.h"
#include "client/boot/GameManager.h"
#include "client/camera/CameraModule.h"
#include "client/camera/paths/BezierCurve.h"
#include "client/camera/paths/BezierPoint.h"
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/framework/AppFacade.h"
#include "engine/audio/AudioSource.h"
#include "engine/draw/Camera.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "tests/Fuzz.h"
#include "tests/assets/packs/GameWithPacks.h"
#include "tests/audio/Sounds.h"

#include <array>
#include <cmath>
#include <random>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The camera glides and comes ever closer to its place, so 0.02 counts as there. A distance that
// is NaN fails the comparison and doesn't match.
MATCHER_P(IsNear, place, "") { return Distance(arg, place) < 2e-2f; }

// A town whose camera looks straight ahead along z. Frames last 0.1 s.
class ATown : public GameWithPacks {
protected:
    // The expected places follow from these numbers. The town's view has no pitch or yaw and looks
    // 1 above the target, so at 100 per cent the camera stands at (0, 1, -30). CurvePoints holds
    // pairs of a place and a handle, so the market's path has three points and is 10 long. The
    // house reaches from z = -6 to -4, the tree from -2.5 to -1.5, and only the house has a tag.
    ATown()
        : GameWithPacks({{"se/Water.wav", ToneFile(0.5)},
                         {"lua/Config/client/AudioConfig.json", R"({"id": [7, 8], "ctrl_bgm": [100, 100], "ctrl_time": [0, 0],
                             "ctrl_fadein": [0, 0], "ctrl_fadeout": [0, 0],
                             "content": [[{"path": "Water", "times": 0, "volume": 100}], [{"path": "Water", "times": 1, "volume": 100}]]})"},
                         {"resources/Town.lua", R"(return {
              Object "Eye" {LocalPosition = {0, 50, 0}, Camera {IsMain = true}},
              Object "Town" {
                  HeadLookCamera {IsUseCameraBlock = true},
                  HeadLookCameraConfigObj {m_Config = {m_PitchAngle = 0, m_YawAngle = 0, m_CameraLookOffset = {0, 1, 0}}},
              },
              Object "Hero" {},
              Object "Market" {HeadLookCameraConfigObj {m_Config = {
                  m_HeadLookCameraType = "Area", m_Level = 2, m_CameraFOV = 60, m_YawAngle = 90, m_PitchAngle = 0, m_DistancePectMin = 80, m_ChangeSpeed = 5,
                  CurvePoints = {{0, 0, 0}, {0, 0, 1}, {0, 0, -5}, {0, 0, 1}, {0, 0, -10}, {0, 0, 1}}, m_AudioID = 7,
              }}},
              Object "Well" {LocalPosition = {50, 0, 0}, HeadLookCameraConfigObj {m_Config = {
                  m_HeadLookCameraType = "Point", m_YawAngle = 0, m_DistancePect = 50, m_ChangeSpeed = 5}}},
              Object "House" {Active = false, Tag = "Block_01", LocalPosition = {0, 0, -5}, BoxCollider {Size = {100, 100, 2}}},
              Object "Tree" {LocalPosition = {0, 0, -2}, BoxCollider {Size = {100, 100, 1}}},
              Object "Tower" {HeadLookCameraConfigObj {}, Object "Stairs" {}, Object "CurveRoot" {
                  BezierCurve {points = {"Door", "Roof"}},
                  Object "Door" {BezierPoint {_curve = "CurveRoot"}},
                  Object "Roof" {LocalPosition = {0, 8, 0}, BezierPoint {_curve = "CurveRoot"}},
              }},
          })"}}) {
        Clock::SetFixedFrameTime(0.1);
        // The managers are added before Enter, so that they are there when the town's components
        // start.
        AppFacade::Instance().AddManager<AudioManager>("AudioMgr");
        AppFacade::Instance().AddManager<GameManager>("GameManager");
        Enter();
    }
    // Also called after the town has been unloaded, so it looks up every reference again. The
    // three frames are for the loading and for the first steps of the components.
    void Enter() {
        Scenes::LoadAdditive("Town");
        Loop.Run(3);
        Eye = Camera::Main();
        Look = SceneObject::Find("Town")->GetComponent<HeadLookCamera>();
        Hero = SceneObject::Find("Hero");
    }
    // Lets the camera follow the player, as a scene does after the arrival.
    void Follow() {
        // SetTarget alone doesn't move the camera: it has to be given away and taken back once.
        // The 100 frames are ten seconds, long enough for the glide to settle even though it
        // starts slowly.
        Look->SetTarget(&Hero->GetTransform(), nullptr, false);
        Look->CameraAniState(true, false);
        Look->CameraAniState(false, false);
        Loop.Run(100);
    }
    static HeadLookCameraConfigObj& ViewOf(const char* name) { return SceneObject::Find(name)->Need<HeadLookCameraConfigObj>(); }
    Vector3 Place() const { return Eye->GetTransform().Position(); }
    // Where on the screen something is: (0.5, 0.5) is its middle.
    Vector2 Seen(const Vector3& place) const { return Vector2(Eye->WorldToViewportPoint(place)); }

    // These become null when their objects are destroyed, which the random test relies on when it
    // asks whether they are still there.
    Ref<Camera> Eye;
    Ref<HeadLookCamera> Look;
    Ref<SceneObject> Hero;
};

}  // namespace

TEST_F(ATown, KeepsThePlayerInTheMiddleOfTheScreen) {
    EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 50);
    Look->SetTarget(&Hero->GetTransform(), nullptr, false);
    Loop.Run(10);
    EXPECT_EQ(Place(), Vector3(0, 50, 0)) << "until it is taken back once";
    Follow();
    EXPECT_LT(Distance(Seen({0, 1, 0}), {0.5f, 0.5f}), 1e-3);
    EXPECT_EQ(Eye->FieldOfView(), 45);
    const float distance = -Place().z;
    EXPECT_NEAR(distance, 16, 3);

    // The player walks to the right, and never leaves the screen.
    for (int i = 1; i <= 50; ++i) {
        // Half a unit in each frame of 0.1 s is a walk of 5 units per second, ending at x = 25.
        Hero->GetTransform().SetPosition({0.5f * static_cast<float>(i), 0, 0});
        Loop.Run();
        ASSERT_NEAR(Seen(Hero->GetTransform().Position()).x, 0.5f, 0.1f) << i;
    }
    Loop.Run(50);
    EXPECT_THAT(Place(), IsNear(Vector3(25, Place().y, -distance)));

    // Fingers zoom, as far as the view allows.
    Look->ChangeCameraDistanceByOffset(500);
    EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 60);
    Look->ChangeCameraDistanceByOffset(1e6f);
    Loop.Run(100);
    EXPECT_THAT(Place(), IsNear(Vector3(25, 1, -30)));
    Look->ChangeCameraDistanceByOffset(-1e6f);
    EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 20);
    Loop.Run(100);
    EXPECT_GT(Place().z, -10);
    EXPECT_GE(Place().y, 1) << "never below what it looks at";

    // For a moment, a script gives the player a position that is NaN. The camera finds the player again.
    Hero->GetTransform().SetPosition({std::nanf(""), 0, 0});
    Loop.Run(3);
    Hero->GetTransform().SetPosition({25, 0, 0});
    Loop.Run(100);
    EXPECT_LT(Distance(Seen({25, 1, 0}), {0.5f, 0.5f}), 1e-3);

    Clock::SetTimeScale(0);
    Hero->GetTransform().SetPosition({0, 0, 0});
    const Vector3 before = Place();
    Loop.Run(5);
    EXPECT_EQ(Place(), before);
    Clock::SetTimeScale(1);
    DestroyNow(Hero.Get());
    Loop.Run(5);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(ATown, HasOtherViewsForAreasAndWhatWasTapped) {
    Follow();
    Look->SetTarget(&Hero->GetTransform(), ViewOf("Market").m_Config, true);
    Loop.Run();
    // One frame after the change, the field of view has to lie strictly between the old 45 and the
    // new 60.
    EXPECT_GT(Eye->FieldOfView(), 45) << "it glides";
    EXPECT_LT(Eye->FieldOfView(), 60);
    DestroyNow(SceneObject::Find("Market"));  // its view stays while the camera uses it
    Loop.Run(200);
    EXPECT_NEAR(Eye->FieldOfView(), 60, 1e-3);
    // The zoom stood at 50, and the market's m_DistancePectMin of 80 raises it. On a path of
    // length 10 that is 8 behind the player, and the yaw of 90 degrees turns behind into the
    // direction of -x.
    EXPECT_NEAR(HeadLookCamera::Patch_DistancePect, 80, 1e-2) << "no nearer than one may come here";
    EXPECT_NEAR(Place().x, -8, 0.3) << "on the market's own path, from the left";
    // The market's view sets no offset, so the player's own position is in the middle, and not the
    // point 1 above it as in the town's view.
    EXPECT_LT(Distance(Seen({0, 0, 0}), {0.5f, 0.5f}), 1e-3);

    SceneObject* const well = SceneObject::Find("Well");
    Look->SetTarget(&well->GetTransform(), ViewOf("Well").m_Config, false);
    Loop.Run(100);
    // The camera is 10 away from the well and raised by 30 degrees: 10 * sin(30) = 5 up and 10 *
    // cos(30) = 8.66 back.
    EXPECT_THAT(Place(), IsNear(Vector3(50, 5, -10 * std::cos(30 * 0.01745329f))));
    EXPECT_LT(Distance(Seen({50, 0, 0}), {0.5f, 0.5f}), 1e-3);

    // Back to the player, who has walked there meanwhile.
    Hero->GetTransform().SetPosition({45, 0, 0});
    // Without a view, the town's own one counts again, with its field of view of 45. On the way
    // from x = 50 to 45, the camera may neither swing out nor overshoot by more than 0.1.
    Look->SetTarget(&Hero->GetTransform(), nullptr, false);
    for (int i = 0; i < 50; ++i) {
        Loop.Run();
        ASSERT_LE(Place().x, 50.1f) << "straight, " << i;
        ASSERT_GE(Place().x, 44.9f);
    }
    EXPECT_EQ(Look->NowConfig()->m_CameraFOV, 45);
    Hero->GetTransform().SetPosition({0, 0, 0});
    Loop.Run(200);
    EXPECT_NEAR(Place().x, 0, 0.05);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(ATown, LetsNoHouseStandBetween) {
    HeadLookCamera::Patch_DistancePect = 100;
    Follow();
    EXPECT_THAT(Place(), IsNear(Vector3(0, 1, -30))) << "the tree doesn't matter";
    // The house isn't active yet, so it is taken from the roots by its place in the scene: Eye is
    // 0, Town 1, Hero 2, Market 3, Well 4 and House 5. An object put in before it shifts the
    // number, which the next line catches.
    SceneObject* const house = Scenes::Find("Town")->Roots()[5];
    ASSERT_EQ(house->Name(), "House");
    house->SetActive(true);
    const Quaternion before = Eye->GetTransform().Rotation();
    Loop.Run(30);
    // The side of the house that faces the player is at -5 + 2 / 2 = -4, and the camera comes
    // forward to it. It only moves along its line of sight, so its rotation stays exactly the
    // same.
    EXPECT_NEAR(Place().z, -4, 0.05);
    EXPECT_EQ(Eye->GetTransform().Rotation(), before);
    house->SetActive(false);
    Loop.Run(100);
    EXPECT_THAT(Place(), IsNear(Vector3(0, 1, -30)));
}

TEST_F(ATown, GivesTheCameraToAnimationsAndTakesItBackGently) {
    HeadLookCamera::Patch_DistancePect = 100;
    Follow();
    Look->CameraAniState(true, false);
    Eye->GetTransform().SetPosition({0, 1, -60});
    Loop.Run(5);
    EXPECT_EQ(Place(), Vector3(0, 1, -60));
    Look->CameraAniState(false, false);
    Loop.Run();
    EXPECT_EQ(Look->tempCameraChangeSpeed, 1);
    EXPECT_LT(Place().z, -58) << "from where the animation has left it";
    // From -60 towards -30, each frame has to bring the camera nearer, but by less than 8, so
    // neither a stop nor a jump gets through. The loop ends about 1 before the goal, where the
    // steps become small.
    for (float last = Place().z; last < -31; last = Place().z) {
        Loop.Run();
        ASSERT_GT(Place().z, last);
        ASSERT_LT(Place().z - last, 8);
    }

    // Each time that the camera is taken back, it starts slowly, and has its full speed a second later. Here, it is taken back
    // twice within a second: the second time counts.
    for (int i = 0; i < 2; ++i) {
        Look->CameraAniState(true, false);
        Look->CameraAniState(false, false);
        Loop.Run(7);
    }
    // By now 1.4 s have passed since the first time but only 0.7 s since the second, so the speed
    // is still short of 10. Ten frames more make it 1.7 s.
    EXPECT_LT(Look->tempCameraChangeSpeed, 10);
    Loop.Run(10);
    EXPECT_EQ(Look->tempCameraChangeSpeed, 10);

    // When the player enters the town without an animation, the camera is in place at once, and doesn't glide there.
    Look->CameraAniState(true, false);
    Hero->GetTransform().SetPosition({500, 0, 0});
    ViewOf("Town").m_Config->m_CameraFOV = 50;
    // Set before the camera is taken back, this flag works once: the next frame puts the camera in
    // place and clears it. The player is 500 away, so a glide would be plain to see.
    Look->ChangeCameraImmediately = true;
    Look->CameraAniState(false, true);
    EXPECT_EQ(Run("return LuaHelper.GetGameManager():GetGameModule('CameraModule').Fov"), "50");
    Loop.Run();
    EXPECT_THAT(Place(), IsNear(Vector3(500, 1, -30)));
    EXPECT_FALSE(Look->ChangeCameraImmediately);
    Loop.Run(20);
    EXPECT_THAT(Place(), IsNear(Vector3(500, 1, -30)));
    Look->CameraAniState(true, false);
    Look->CameraAniState(false, true);
    Loop.Run();
    EXPECT_THAT(Place(), IsNear(Vector3(500, 1, -30))) << "nobody has moved it";
}

// The player arrives before the last scene is unloaded, and leaves while an animation has the camera.
TEST_F(ATown, TakesItsOwnCameraAndLeavesThatOfTheNextPlaceAlone) {
    HeadLookCamera::Patch_DistancePect = 100;
    // With 0 frames, the login camera goes before the town has run at all. With 3, the town runs
    // while its own camera is inactive and the login camera is the main one. In both cases the
    // immediate move has to be kept for the town's camera, which is why that is put back to (0,
    // 50, 0) each time.
    for (const int frames : {0, 3}) {
        Eye->GetSceneObject().SetActive(false);
        Eye->GetTransform().SetPosition({0, 50, 0});
        SceneObject* const last = SceneObject::Create("Login");
        last->AddComponent<Camera>()->SetMain(true);
        Look->SetTarget(&Hero->GetTransform(), nullptr, false);
        Look->ChangeCameraImmediately = true;
        Look->CameraAniState(true, false);
        Look->CameraAniState(false, true);
        Loop.Run(frames);
        DestroyNow(last);
        Eye->GetSceneObject().SetActive(true);
        Loop.Run(2);
        EXPECT_THAT(Place(), IsNear(Vector3(0, 1, -30))) << frames;
    }

    // Now the other way round: the next place's camera is the main one and has been put at (7, 8,
    // 9) when the town gives up its target and ends the animation. Taking the camera back must not
    // move that one.
    Look->CameraAniState(true, false);
    Loop.Run(3);
    Eye->GetSceneObject().SetActive(false);
    SceneObject* const next = SceneObject::Create("Meadow");
    next->AddComponent<Camera>()->SetMain(true);
    Run("LuaHelper.GetGameManager():GetGameModule('CameraModule').Pos = Vector3(7, 8, 9)");
    Look->SetTarget(nullptr, nullptr, false);
    Look->CameraAniState(false, false);
    Loop.Run(2);
    EXPECT_THAT(next->GetTransform().Position(), IsNear(Vector3(7, 8, 9)));
}

TEST_F(ATown, ScriptsShareItsViews) {
    State->Globals().Set("market", &ViewOf("Market"));
    // New takes over the field of view and the sound, but not everything: the name is empty, the
    // level is 0 and m_DistancePectMin is 20 instead of the market's 80. The two spaces in the
    // result stand round the empty name.
    EXPECT_EQ(Run(R"(
        view = market.m_Config
        copy = HeadLookCameraConfig.New(view)
        return table.concat({view.m_Name, view.m_Level, view.CameraSpeed, copy.m_Name, copy.m_Level, copy.m_CameraFOV, copy.m_AudioID, copy.m_DistancePectMin}, ' '))"),
              "Market 2 10  0 60 7 20");
    // Scripts see m_CameraSpeed as CameraSpeed, and view is the very object that the component
    // holds, so C++ sees the change.
    Run("view.CameraSpeed = 3");
    EXPECT_EQ(ViewOf("Market").m_Config->m_CameraSpeed, 3);
    // The copied view keeps the speed of 3 but is named after its own object, and setting its
    // level to 9 leaves the first view at 2.
    EXPECT_EQ(Run("twin = SceneObject.Copy(market.SceneObject):GetComponent(HeadLookCameraConfigObj) twin.m_Config.m_Level = 9 "
                  "return twin.m_Config.CameraSpeed .. twin.m_Config.m_Name .. view.m_Level"),
              "3Market(Clone)2")
        << "a copy of the object has a view of its own";
    EXPECT_EQ(Run("return HeadLookCameraConfig.New(1, 2)"), "invalid arguments to ctor method: HeadLookCameraConfig.New");
    EXPECT_THAT(Run("market.m_Config = nil"), testing::HasSubstr("nil"));
    EXPECT_EQ(Run("market.m_Config = copy return market.m_Config.m_CameraFOV"), "60");
    // The script still holds the first view, which outlives both its replacement by copy and the
    // component.
    DestroyNow(SceneObject::Find("Market"));
    EXPECT_EQ(Run("return view.m_Level"), "2");
}

TEST_F(ATown, KeepsAPathForWhoeverWantsOne) {
    HeadLookCameraConfigObj& well = ViewOf("Well");
    // Pairs of a place and its first handle, so eight vectors make four points. As the handles are
    // connected, the second handle is the opposite: (0, 0, 4) gives (0, 0, -4) for the last point.
    const std::vector<Vector3> way{{0, 0, 0}, {0, 0, 1}, {0, 5, 0}, {0, 0, 2}, {0, 9, 0}, {0, 0, 3}, {9, 9, 0}, {0, 0, 4}};
    well.LoadToCurve(way);
    EXPECT_THAT(Errors(), ElementsAre("m_HasCurve[False],m_Curve == "));
    // Until now there was no curve to load into, so the call above only logged an error. This
    // makes a path of three points that ends 30 behind.
    well.SetHasCurve(true);
    ASSERT_EQ(well.Curve()->PointCount(), 3);
    EXPECT_EQ(well.Curve()->LastPt()->LocalPosition(), Vector3(0, 0, -30));
    EXPECT_EQ(well.GetSceneObject().Child(0)->Name(), "CurveRoot");
    well.LerpToNewCurve(way, 1);  // one point too many
    EXPECT_EQ(well.Curve()->LastPt()->LocalPosition(), Vector3(0, 0, -30));
    // The number of points has to match, so the four above changed nothing, even with a share of
    // 1. Six vectors are three points, and halfway from (0, 0, -30) to (0, 9, 0) is (0, 4.5, -15).
    well.LerpToNewCurve(std::span(way).first(6), 0.5f);
    EXPECT_EQ(well.Curve()->LastPt()->LocalPosition(), Vector3(0, 4.5f, -15));
    well.LoadToCurve(way);
    EXPECT_EQ(well.Curve()->PointCount(), 4);
    EXPECT_EQ(well.Curve()->LastPt()->Handle2(), Vector3(0, 0, -4));
    well.SetHasCurve(true);
    EXPECT_EQ(well.Curve()->PointCount(), 4) << "stays as it is";
    well.SetHasCurve(false);
    EXPECT_EQ(well.GetSceneObject().ChildCount(), 0);
    EXPECT_EQ(well.Curve(), nullptr);

    // This path comes from content.
    HeadLookCameraConfigObj& tower = ViewOf("Tower");
    // The tower has a CurveRoot of its own, which is taken as it is instead of a new path: a
    // quarter of its length of 8 is 2. It is also moved in front of Stairs.
    tower.SetHasCurve(true);
    EXPECT_EQ(tower.Curve()->GetPointAt(0.25f).Position, Vector3(0, 2, 0));
    tower.Curve()->LastPt()->SetLocalPosition({0, 16, 0});
    Loop.Run();
    EXPECT_EQ(tower.Curve()->Length(), 16);
    EXPECT_EQ(tower.GetSceneObject().Child(0)->Name(), "CurveRoot") << "before the others";
}

TEST_F(ATown, IsHeardWhereItSaysSo) {
    AudioManager& audio = *AudioManager::Instance();
    audio.Init();
    audio.SetSEVolume(1);
    // Counts the playing sources in all objects, whoever started them, so a sound that is left
    // over shows up.
    const auto heard = [] {
        int count = 0;
        for (Component* const source : SceneObject::FindComponents(Class<AudioSource>::Info()))
            count += static_cast<AudioSource*>(source)->IsPlaying();
        return count;
    };
    HeadLookCameraConfigObj& market = ViewOf("Market");
    market.PlaySound();
    // The sound is playing already, so the second call doesn't start another one beside it.
    market.PlaySound();
    EXPECT_EQ(heard(), 1);
    market.StopSound();
    EXPECT_EQ(heard(), 0);

    market.m_Config->m_AudioID = 8;  // ends by itself
    market.PlaySound();
    Loop.Run(20);
    EXPECT_EQ(heard(), 0);
    // Sound 7 is now played by somebody else, while the market's own sound has ended. StopSound
    // has to go by what the market itself started, and not by the number of the sound.
    audio.Play(SoundType::SE, 7);
    market.StopSound();
    EXPECT_EQ(heard(), 1) << "somebody else's";
    market.m_Config->m_AudioID = 7;
    market.PlaySound();
    EXPECT_EQ(heard(), 2);
    DestroyNow(&market.GetSceneObject());
    EXPECT_EQ(heard(), 1) << "nobody could end it any more";
    EXPECT_THAT(Errors(), IsEmpty());
}

// Whatever is destroyed, and whenever: the camera stays near the town.
TEST_F(ATown, SurvivesWhateverHappensInIt) {
    // The same seed gives the same steps, so a failure can be repeated. The remainder is used
    // since the numbers of mt19937 are laid down by the standard, while those of its distributions
    // may differ between libraries.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const auto below = [&random](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    for (int step = 0; step < FuzzSetting("OMNI_FUZZ_ROUNDS", 2000); ++step) {
        const int which = below(7);
        SceneObject* const object = SceneObject::Find(std::array{"Hero", "Market", "Well", "Town", "Eye", "CurveRoot", "Point_01"}[which]);
        // Once the town's HeadLookCamera is gone, nothing is left to drive, so the default case
        // loads the town anew.
        switch (Look ? below(10) : 10) {
        case 0:
        case 1:
            if (object && which < 4) {  // the target may be neither the camera nor a part of a path
                // The player has no view of its own, so null is passed for it, which stands for
                // the town's.
                auto* const view = object->GetComponent<HeadLookCameraConfigObj>();
                Look->SetTarget(&object->GetTransform(), view ? view->m_Config : nullptr, below(2));
            }
            break;
        case 2:
        case 3: Look->CameraAniState(below(2), below(2)); break;
        case 4: Look->ChangeCameraDistanceByOffset(static_cast<float>(below(10000) - 5000)); break;
        case 5: Look->ChangeCameraImmediately = true; break;
        // 0, 1 or 2: time may also stand still or run twice as fast.
        case 6: Clock::SetTimeScale(below(3)); break;
        case 7:
            if (object && below(5) == 0)
                below(2) ? Destroy(object) : DestroyNow(object);
            break;
        case 8:
            if (Hero)
                Hero->GetTransform().SetPosition({static_cast<float>(below(50)), 0, static_cast<float>(below(50))});
            break;
        case 9: break;
        default:
            // A frame passes before Enter, so that the old town is gone when the new objects are
            // looked up by name.
            Scenes::Unload("Town");
            Loop.Run();
            Enter();
        }
        if (below(2))
            Loop.Run(below(5));
        // The camera may have been destroyed, too. The player stays below 50 in x and z, and the
        // other targets are no further out, so 300 leaves plenty of room for any glide.
        if (Eye) {
            // Fails for NaN, too.
            ASSERT_LT(Place().Length(), 300) << "in step " << step;
        }
    }
    // Destroying CurveRoot or one of its points leaves a view that still counts on its path. Only
    // the messages about that are allowed.
    for (const std::string& error : Errors())
        EXPECT_THAT(error, testing::AnyOf("p1 == null", "p2 == null", "m_HasCurve[True],m_Curve == ")) << "as long as its path is gone";
}

TEST(OwnZoom, GivesBackTheOneOfBeforeWhicheverMapGoesFirst) {
    for (const bool isFirstOneFirst : {true, false}) {
        HeadLookCamera::Patch_DistancePect = 70;
        // An OwnZoom remembers the percentage that it finds, sets it to 0 and gives the old one
        // back at its end. Here the first remembers 70 and the second 30. The optionals let either
        // of them end first.
        std::optional<HeadLookCamera::OwnZoom> first(std::in_place);
        EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 0);
        HeadLookCamera::Patch_DistancePect = 30;
        std::optional<HeadLookCamera::OwnZoom> second(std::in_place);
        HeadLookCamera::Patch_DistancePect = 50;
        (isFirstOneFirst ? first : second).reset();
        // If the first ends first, the 50 in use belongs to the second and has to stay. If the
        // second ends first, the 30 of the first comes back.
        EXPECT_EQ(HeadLookCamera::Patch_DistancePect, isFirstOneFirst ? 50 : 30);
        (isFirstOneFirst ? second : first).reset();
        // When the first has ended before it, the second may not bring back its 30, which belonged
        // to a map that is gone, but the 70 from before both.
        EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 70);
    }
}
