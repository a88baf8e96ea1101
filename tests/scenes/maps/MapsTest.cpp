/*
 * Plays two small scenes with a simulated finger and checks where the main camera goes and what
 * scripts are told. A test enters a scene, sets Lua callbacks that write into the global heard,
 * taps or drags, and runs frames until the camera has arrived. Heard() empties that text as it
 * reads it, so a check sees only what came since the last one. The expected numbers rest on the
 * frame time and screen density that the fixture sets before a scene is loaded.
 */
#include "client/boot/GameManager.h"
#include "client/camera/CameraModule.h"
#include "client/camera/LerpMoveCamera.h"
#include "client/camera/paths/HeadLookCamera.h"
#include "client/camera/paths/HeadLookCameraConfigObj.h"
#include "client/framework/AppFacade.h"
#include "client/scenes/maps/AdventureMapCtrl.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Scenes.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

using testing::HasSubstr;
using testing::IsEmpty;

namespace {

MATCHER_P3(IsAt, x, y, z, "") { return Distance(arg, Vector3(x, y, z)) < 0.02f; }

// Has two scenes. In World, the camera looks down, and goes along a curve of 20 units from west to east; a boss stands
// in the north. Chart is a map whose camera looks east.
class MapsTest : public GameWithPacks {
protected:
    MapsTest()
        : GameWithPacks({{"resources/World.lua", R"(return {
              Object "Eye" {LocalPosition = {0, 50, 0}, Camera {IsMain = true}},
              Object "Other way" {BezierCurve {}},
              Object "Ombrevale" {AdventureMapCtrl {IsCanMoveCamera = true, m_Curve = "Way"}},
              Object "Way" {
                  BezierCurve {points = {"West", "East"}},
                  Object "West" {LocalPosition = {-10, 10, 0}, BezierPoint {_curve = "Way", _direction = {90, 0, 0}}},
                  Object "East" {LocalPosition = {10, 10, 0}, BezierPoint {_curve = "Way", _direction = {90, 0, 0}}},
              },
              Object "Signs" {Object "Harbour" {LocalPosition = {-10, 0, 0}, BoxCollider}},
              Object "Bosses" {Active = false, Object "boss_1" {LocalPosition = {0, 0, 30}, Object "Dragon" {Layer = "MapObjects", BoxCollider}}},
              Object "Cloud" {LocalPosition = {0, 4, 30}, BoxCollider},
              Object "Challenges" {
                  LerpMoveCamera {m_fSpeed = 0.2},
                  AdvChallengeCtrl {m_kMapCtrl = "Ombrevale", m_kMapFuncEnter = "Signs", m_kBossAnchors = "Bosses", m_kCamLerp = "Challenges"},
                  Object "CameraAnchors" {Object "boss_1" {LocalPosition = {0, 10, 30}, LocalRotation = {90, 0, 0}}},
              },
          })"},
                         {"resources/Chart.lua", R"(return {
              Object "Eye" {LocalPosition = {0, 50, 0}, Camera {IsMain = true}},
              Object "Map" {
                  HeadLookCamera, HeadLookCameraConfigObj {m_Config = {m_PitchAngle = 60, m_YawAngle = 90, m_DistancePectMin = 0, m_ChangeSpeed = 10}},
                  GenericMapSceneCtrl {
                      CameraCtrl = {_camFollow = "Map", _headLookObj = "Map", DragSpeed = 0.02, EventLayer = 2^17, BoundsOffset = {1, 5, 0}},
                      _PointLB = "South", _PointRT = "North",
                  },
                  Object "CurveRoot" {
                      BezierCurve {points = {"Near", "Far"}},
                      Object "Near" {LocalPosition = {0, 0, -10}, BezierPoint {_curve = "CurveRoot"}},
                      Object "Far" {LocalPosition = {0, 0, -20}, BezierPoint {_curve = "CurveRoot"}},
                  },
              },
              Object "South" {LocalPosition = {9, 3, 6}}, Object "North" {LocalPosition = {-11, 0, -6}},
              Object "Village" {Layer = "MapObjects", BoxCollider {Size = {4, 0.1, 4}}},
          })"}}) {
        // At 0.05 seconds a frame, Loop.Run(100) is 5 seconds of play.
        Clock::SetFixedFrameTime(0.05);
        // 254 dots per inch are 10 pixels per millimetre, so the 50 pixels at which a drag begins
        // are 5 millimetres.
        Screen::SetDpi(254);
        // Enter gets the camera module through this manager, so it has to be added first.
        AppFacade::Instance().AddManager<GameManager>("GameManager");
        // ipairs stops at the first nil, so a nil leaves no trace in the text. Where it matters, a
        // callback passes a word instead, such as 'nothing'.
        Run("heard = '' function hear(...) for _, what in ipairs {...} do heard = heard .. tostring(what) .. ' ' end end");
    }
    void Enter(const char* scene) {
        Scenes::LoadAdditive(scene);
        Loop.Run(100);
        Run("hub = LuaHelper.GetGameManager():GetGameModule('CameraModule')");
    }
    static Vector3 Eye() { return Camera::Main()->GetTransform().Position(); }
    std::string Heard() { return Run("local all = heard heard = '' return all"); }
    // The finger stays in place, so this can't become a drag. The frames afterwards leave time for
    // the tap to be reported.
    void Tap(Vector2 place) {
        InputFeed::FingerDown(0, place);
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run(5);
    }
    // The middle of the screen is where the camera looks, so this hits what is straight ahead of
    // it.
    void Tap() { Tap({static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2}); }
    // First moves the finger up by 49 pixels, which isn't a drag yet: on this screen, a drag begins at 50 pixels.
    void Drag(Vector2 way) {
        Vector2 place{600, 400};
        InputFeed::FingerDown(0, place);
        Loop.Run();
        // These 49 pixels belong to the whole way of the finger but not to the step of a map:
        // OnPanFinished reports Drag({100, 1}) as 100 and 50, while GenericMapSceneCtrl turns
        // Drag({0, 100}) into 100 * 0.02 = 2.
        InputFeed::FingerMove(0, place += {0, 49});
        Loop.Run();
        InputFeed::FingerMove(0, place += way);
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run(5);
    }
};

}  // namespace

TEST_F(MapsTest, TheWorldMapGoesAlongItsCurve) {
    Enter("World");
    EXPECT_THAT(Eye(), IsAt(-10, 10, 0)) << "not on another curve";
    // The table given here comes back as the first argument of the callback, which is how 'map'
    // gets into the text.
    Run("map = SceneObject.Find('Ombrevale'):GetComponent(AdventureMapCtrl) map:InitCallback(function(self, name) hear(self.is, name) end, {is = 'map'})");
    // A drag to the left moves the camera east. 250 pixels are 0.25 of the curve, or 5 of its 20
    // units, from -10 to -5; the upward part doesn't count.
    Drag({-250, 30});
    EXPECT_EQ(Run("return map.CurvePect"), "0.25");
    EXPECT_LT(Eye().x, -5.1f) << "it glides";
    Loop.Run(100);
    EXPECT_THAT(Eye(), IsAt(-5, 10, 0));
    // 600 pixels back from 0.25 would give -0.35, but the curve begins at 0.
    Drag({600, 0});
    EXPECT_EQ(Run("return map.CurvePect"), "0");

    Loop.Run(100);
    Tap();
    EXPECT_EQ(Heard(), "map Harbour ");
    // The new place is remembered while the camera may not move, and the camera goes there once it
    // may. 2 lies past the end, so it stops at the eastern point.
    Run("map.IsCanMoveCamera = false map.CurvePect = 2");
    Loop.Run(20);
    EXPECT_THAT(Eye(), IsAt(-10, 10, 0));
    Run("map.IsCanMoveCamera = true");
    Loop.Run(100);
    EXPECT_THAT(Eye(), IsAt(10, 10, 0));
    Tap();
    EXPECT_EQ(Heard(), "") << "there is nothing";
    Drag({-1, 0});
    EXPECT_EQ(Run("return map.CurvePect"), "1");
    // The two nils fill the places of output parameters, whose values come back as results.
    EXPECT_EQ(Run("local place, turn = map:GetCurrentCamPosAndRot(nil, nil) return place.y .. ' ' .. turn.EulerAngles.x"), "10 90");

    // The map takes fingers only while it is active.
    const int count = Fingrid::RecognizerCount();
    SceneObject::Find("Ombrevale")->SetActive(false);
    EXPECT_EQ(Fingrid::RecognizerCount(), count - 2);
    Drag({500, 0});
    EXPECT_EQ(Run("return map.CurvePect"), "1");
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(MapsTest, TheCameraLeavesTheWorldMapForABossAndComesBack) {
    Enter("World");
    // Reset comes first here, before a boss was ever in focus, and must not cause an error.
    Run(R"(
        map = SceneObject.Find('Ombrevale'):GetComponent(AdventureMapCtrl)
        bosses = SceneObject.Find('Challenges'):GetComponent(AdvChallengeCtrl)
        bosses:Reset()
        map:InitCallback(function(_, name) hear('map', name) end, nil)
        bosses.LuaSelf = {is = 'bosses'}
        bosses.TapAction = function(self, name) hear(self.is, name) end
        bosses.EnableCtrl = true
        bosses:Focus(7, false)
    )");
    // Run writes a truth value as True, but tostring within a script gives true. Expected texts
    // depend on which of them is used.
    EXPECT_EQ(Run("return map.Enabled"), "True") << "there is no such boss";
    // The fraction is dropped, so 1.9 means boss_1.
    Run("bosses:Focus(1.9, false)");
    // After three frames the camera has to be under way, neither still at the map nor already at z
    // 30.
    Loop.Run(3);
    EXPECT_GT(Eye().z, 5);
    EXPECT_LT(Eye().z, 25);
    Loop.Run(60);
    EXPECT_THAT(Eye(), IsAt(0, 10, 30));
    EXPECT_EQ(Run("return bosses:GetBossAnchor(1).Position.z .. tostring(bosses:GetBossAnchor(7))"), "30nil");
    // The cloud hangs at 4, between the camera at 10 and the dragon at 0, but isn't in the layer
    // MapObjects. The name heard is that of the object with the collider, not boss_1. Bosses is
    // inactive in the scene, so it has been switched on by now.
    Tap();
    EXPECT_EQ(Heard(), "bosses Dragon ") << "through the cloud";
    Drag({-500, 0});
    EXPECT_THAT(Eye(), IsAt(0, 10, 30));

    // The map gets the camera back only when it has arrived, so three frames later the map is
    // still disabled.
    Run("bosses:Back()");
    Loop.Run(3);
    EXPECT_EQ(Run("return map.Enabled"), "False");
    Loop.Run(60);
    EXPECT_EQ(Run("return map.Enabled"), "True");
    EXPECT_THAT(Eye(), IsAt(-10, 10, 0));
    // The signs are still hidden after the way back. Setting EnableCtrl to false brings them back,
    // and the tap then finds the harbour.
    EXPECT_FALSE(SceneObject::Find("Signs"));
    Run("bosses.EnableCtrl = false");
    Tap();
    EXPECT_EQ(Heard(), "map Harbour ");

    // If a script sets EnableCtrl to false while the camera is still on its way back, the map takes the camera over at once.
    Run("bosses:Focus(1, true) bosses:Back() bosses.EnableCtrl = false map.CurvePect = 1");
    Loop.Run(100);
    EXPECT_THAT(Eye(), IsAt(10, 10, 0));
    Run("map.CurvePect = 0");

    // Focus(1, true) puts the camera above the boss at once. Reset leads it back to the map.
    Run("bosses:Focus(1, true)");
    Loop.Run();
    EXPECT_THAT(Eye(), IsAt(0, 10, 30));
    Run("bosses:Reset()");
    Loop.Run(60);
    EXPECT_THAT(Eye(), IsAt(-10, 10, 0));
    // Reset also lets go of the callback and its table, so a script has to set them again to hear
    // of taps.
    EXPECT_EQ(Run("return tostring(bosses.TapAction) .. tostring(bosses.LuaSelf)"), "nilnil");
    // The controller is destroyed while its camera move is under way, and nothing may fail in the
    // next frame.
    Run("bosses:Focus(1, false)");
    DestroyNow(SceneObject::Find("Challenges"));
    Loop.Run();
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(MapsTest, TheCameraGlidesToAPlaceAndSaysSo) {
    Enter("World");
    SceneObject::Find("Ombrevale")->SetActive(false);
    // OnMoveFinished asks for another move from within itself. That request is dropped, so the
    // camera stays at its goal and 'there' is heard once.
    Run(R"(
        glide = SceneObject.Find('Challenges'):GetComponent(LerpMoveCamera)
        glide.OnMoveFinished = function() hear('there') glide:MoveTo(Vector3(9, 9, 9), Quaternion.Identity) end
        glide.OnPanFinished = function(way) hear(way.x, way.y, way.z) end
        hub.Pos = Vector3.Zero
        glide:MoveTo(Vector3(0, 0, 10), Quaternion.Euler(0, 90, 0))
    )");
    Loop.Run();
    // The speed of 0.2 is the share of the remaining way that a frame covers: 0.2 * 10 = 2.
    EXPECT_THAT(Eye(), IsAt(0, 0, 2)) << "from the middle of the world, where there is no direction";
    Loop.Run(50);
    EXPECT_THAT(Eye(), IsAt(0, 0, 10)) << "what the callback asked for was too early";
    EXPECT_EQ(Heard(), "there ");
    EXPECT_LT(Angle(Camera::Main()->GetTransform().Rotation(), Quaternion::Euler(0, 90, 0)), 0.5f);

    Run("glide:MoveTo(Vector3(10, 0, 0), Quaternion.Identity)");
    // Both goals are 10 from the origin, and the camera keeps that distance on its way. On a
    // straight line, three frames would cover 1 - 0.8^3 = 0.49 of the way and leave it about 7.1
    // from the origin.
    Loop.Run(3);
    const float way = Eye().Length();
    EXPECT_NEAR(way, 10, 0.01f) << "it bends about the middle of the world";
    // Disabling stops the camera but keeps its goal. Once enabled, it goes on towards x 10, and
    // MoveTo(nil) doesn't change that.
    Run("glide.Enabled = false");
    const Vector3 before = Eye();
    Loop.Run(5);
    EXPECT_EQ(Eye(), before);
    Run("glide.Enabled = true glide:MoveTo(nil)");
    Loop.Run(2);
    EXPECT_GT(Eye().x, before.x);
    Run("glide:StopMove()");
    Loop.Run(50);
    EXPECT_LT(Eye().x, 9.9f);
    // SetTarget replaces the move that was just begun and needs no glide. Neither it nor StopMove
    // counts as a finished move, so nothing is heard.
    Run("glide:MoveTo(Vector3(5, 5, 5), Quaternion.Identity) glide:SetTarget(SceneObject.Find('Challenges/CameraAnchors/boss_1').Transform)");
    Loop.Run(2);
    EXPECT_THAT(Eye(), IsAt(0, 10, 30));
    EXPECT_EQ(Heard(), "");
    EXPECT_THAT(Run("glide:MoveTo()"), HasSubstr("invalid arguments to method: LerpMoveCamera.MoveTo"));

    Drag({100, 1});
    EXPECT_EQ(Heard(), "100 50 0 ");
    Run("glide.EnableCameraModule = false");
    EXPECT_FALSE(CameraModule::Instance()->Enable);
    EXPECT_THAT(Errors(), IsEmpty());
    // The camera is already at this goal, so the move ends right away. Five frames bring one
    // error, not five, as the end of a move is told once.
    Run("glide.OnMoveFinished = function() error('once', 0) end glide:MoveTo(hub.Pos, hub.Rot)");
    Loop.Run(5);
    EXPECT_THAT(Errors(), testing::ElementsAre(HasSubstr("once")));
}

TEST_F(MapsTest, AMapIsDraggedBetweenItsCorners) {
    // This value is static and outlives the scene. It reads 0 while the map is active, and the 40
    // is back once the map is switched off.
    HeadLookCamera::Patch_DistancePect = 40;
    Enter("Chart");
    EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 0);
    // The steps are rounded to hundredths, because products such as 150 * 0.02 needn't be exact in
    // floating point. A tap that misses calls the first function with nil, whereas
    // AdventureMapCtrl isn't heard at all then.
    Run(R"(
        scene = SceneObject.Find('Map'):GetComponent(GenericMapSceneCtrl)
        scene:SetRayActions(function(what) hear(what and what.Name or 'nothing') end, function(x, z) hear(math.floor(x * 100 + 0.5) / 100, math.floor(z * 100 + 0.5) / 100) end)
        village = SceneObject.Find('Village').Transform
    )");
    const auto lookPoint = [] { return SceneObject::Find("Map")->Need<HeadLookCameraConfigObj>().m_Config->m_CameraLookOffset; };
    // Without a target, the step of 150 * 0.02 = 3 is still reported, but the look offset stays.
    Drag({150, 0});
    EXPECT_EQ(lookPoint(), Vector3()) << "nobody is there";
    EXPECT_EQ(Heard(), "0 3 ");

    // The village is at the origin, so an offset from it is also a place in the world.
    Run("scene.CameraCtrl:CameraFollowTarget(village)");
    Loop.Run(100);
    EXPECT_EQ(lookPoint(), Vector3(0, 1, 0));
    Tap();
    EXPECT_EQ(Heard(), "Village ");
    // Each row starts where the one before ended. The corners and BoundsOffset limit x to -11 + 1
    // = -10 and 9 + 1 = 10, and z to -6 and 6. In the third row, (-2, 3) plus the step (18, -18)
    // would be (16, -15) and becomes (10, -6), yet the step is reported in full.
    struct {
        Vector2 Way;
        Vector3 Looks;
        const char* Step;
    } drags[] = {
        {{150, 0}, {0, 1, 3}, "0 3 "},          // a drag to the right: the camera looks further left, which is north
        {{0, 100}, {-2, 1, 3}, "-2 0 "},     {{-900, -900}, {10, 1, -6}, "18 -18 "},  // only up to the corners, moved by BoundsOffset
        {{900, 900}, {-8, 1, 6}, "-18 18 "}, {{0, 900}, {-10, 1, 6}, "-18 0 "},
    };
    for (const auto& [way, looks, step] : drags) {
        Drag(way);
        EXPECT_EQ(lookPoint(), looks) << way.x;
        EXPECT_EQ(Heard(), step);
    }
    Loop.Run(100);
    // The offset changes at once and the camera glides after it. When it has arrived, that point
    // is in the middle of the view, 10 units away.
    EXPECT_LT(Distance(Camera::Main()->WorldToViewportPoint({-10, 1, 6}), {0.5f, 0.5f, 10}), 0.05f);
    Tap({5, 5});
    EXPECT_EQ(Heard(), "nothing ");

    // One second is 20 frames, so the offset is between -10 and 20 after 10 frames and has arrived
    // after 22. Unlike a drag, this move isn't stopped at the limit of 10.
    Run("scene.CameraCtrl:MoveCameraOffset(Vector3(30, 0, 0), 1, function() hear('there') end)");
    Loop.Run(10);
    EXPECT_GT(lookPoint().x, -10);
    EXPECT_LT(lookPoint().x, 20);
    Loop.Run(12);
    EXPECT_EQ(lookPoint(), Vector3(20, 1, 6));
    EXPECT_EQ(Heard(), "there ");
    EXPECT_THAT(Run("scene.CameraCtrl:InitSceneBound({1, 2, 3})"), HasSubstr("two numbers"));
    EXPECT_THAT(Run("scene.CameraCtrl = nil"), HasSubstr("can't be nil"));

    // A destroyed target counts as none, so the drag leaves the offset alone.
    DestroyNow(SceneObject::Find("Village"));
    Drag({100, 0});
    EXPECT_EQ(lookPoint(), Vector3(20, 1, 6));
    const int count = Fingrid::RecognizerCount();
    SceneObject::Find("Map")->SetActive(false);
    EXPECT_EQ(Fingrid::RecognizerCount(), count - 2);
    EXPECT_EQ(HeadLookCamera::Patch_DistancePect, 40);
    EXPECT_THAT(Errors(), IsEmpty());
}
