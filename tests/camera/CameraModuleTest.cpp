/*
 * Checks the module that places the main camera and its rig, the camera's parent object, together
 * with the components that reset, swing or fit a camera. Scripts or C++ give values to the module,
 * which applies positions, rotations and fields of view once a frame; so a test sets values, runs
 * Loop and then looks at the camera. The rig's scale and the layer masks change at once. Many
 * tests turn on the moment when another camera becomes the main one or a parent changes, since the
 * module must then take over new values and give up what it added to the old ones. The last test
 * mixes all this at random.
 */
#include "client/camera/CameraModule.h"
#include "client/camera/AdjustCamFovCfg.h"
#include "client/camera/GravityCameraCfg.h"
#include "client/camera/ResetCameraTransform.h"
#include "client/camera/SubCamera.h"
#include "client/framework/AppFacade.h"
#include "client/boot/GameManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/object/Layers.h"
#include "tests/Fuzz.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <random>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Compares places in the world, also for a camera under a turned and scaled rig, and accepts a
// distance below 0.001.
MATCHER_P3(IsAt, x, y, z, "") {
    *result_listener << "which stands at " << testing::PrintToString(arg.Position());
    return (arg.Position() - Vector3(x, y, z)).Length() < 1e-3f;
}
// Measures the angle between two rotations instead of comparing Euler angles, since different
// triples can stand for the same rotation, such as (0, 180, 0) and (180, 0, 180).
MATCHER_P3(IsTurned, x, y, z, "") {
    *result_listener << "which is turned by " << testing::PrintToString(arg.EulerAngles());
    return Angle(arg.Rotation(), Quaternion::Euler(x, y, z)) < 0.02f;
}

// A running game without any scene of its own. Scripts have its camera module as Hub.
class CameraHub : public ScriptFixture {
protected:
    CameraHub() {
        SceneObject::Create("GameManager");
        AppFacade::Instance().AddManager<GameManager>("GameManager");
        Run("Hub = LuaHelper.GetGameManager():GetGameModule('CameraModule')");
        Loop.Run();
    }

    // Adds a new main camera in place of the present one.
    static Camera* AddMainCamera(const std::string& name, SceneObject* parent = nullptr) {
        // The mark has to be taken away first, as several cameras can bear it at once. The camera
        // before stays alive and active.
        if (Camera* const before = Camera::Main())
            before->SetMain(false);
        SceneObject* const object = SceneObject::Create(name);
        // An object keeps its place in the world when it gets a parent. Under the rig at (10, 0,
        // 0) a new camera still stands at the origin; its distance of 10 is 5 in the rig's units,
        // because of the scale of 2.
        object->SetParent(parent);
        auto* const camera = object->AddComponent<Camera>();
        camera->SetMain(true);
        return camera;
    }
    // Adds a rig, the parent object for a camera. It stands at (10, 0, 0), is turned to the right and scaled by 2. Its own parent stands at
    // (0, 5, 0).
    static SceneObject* AddRig() {
        SceneObject* const above = SceneObject::Create("Stage");
        above->GetTransform().SetPosition({0, 5, 0});
        SceneObject* const rig = SceneObject::Create("Rig");
        rig->SetParent(above);
        // This is a place in the world, so the local position under the parent is (10, -5, 0). A
        // mix-up of the two would show in the tests.
        rig->GetTransform().SetPosition({10, 0, 0});
        rig->GetTransform().SetEulerAngles({0, 90, 0});
        rig->GetTransform().SetLocalScale({2, 2, 2});
        return rig;
    }
    void Swing(float x, float y) {  // added to the acceleration of a phone that is held upright
        Input::SetAcceleration({x, y - 1, 0});
    }

    FrameLoop Loop{1.0 / 30};
};

}  // namespace

TEST_F(CameraHub, PlaceTheMainCameraWhereScriptsWant) {
    Camera* const camera = AddMainCamera("Camera", AddRig());
    const Transform& eye = camera->GetTransform();
    Transform& rig = *eye.Parent();
    Loop.Run();
    EXPECT_EQ(Run("return Hub:GetCamera().Name .. tostring(Hub.ParentPos)"), "Camera(10.0, 0.0, 0.0)");

    Run("Hub.Pos, Hub.Rot, Hub.Fov = Vector3(1, 2, 3), Quaternion.Euler(0, 30, 0), 40");
    EXPECT_EQ(Run("return tostring(Hub.Pos)"), "(1.0, 2.0, 3.0)");
    EXPECT_THAT(eye, IsAt(0, 0, 0));  // it moves once a frame
    Loop.Run();
    EXPECT_THAT(eye, IsAt(1, 2, 3));
    EXPECT_THAT(eye, IsTurned(0, 30, 0));
    EXPECT_EQ(camera->FieldOfView(), 40);

    // Offsets are added to position, rotation and field of view.
    Run("Hub.ParentPosOffset, Hub.RotOffset, Hub.FovOffset = Vector3(0, 1, 0), Quaternion.Euler(10, 0, 0), 5");
    Loop.Run();
    // The offset lifts the rig by 1 and the camera goes along: 2 + 1 = 3.
    EXPECT_THAT(eye, IsAt(1, 3, 3));
    EXPECT_THAT(eye, IsTurned(10, 30, 0));
    // SaveFov takes the sum that is shown, 40 + 5, not the bare Fov.
    EXPECT_EQ(Run("Hub:SaveFov() return Hub:LoadFov()"), "45");
    EXPECT_EQ(Run("return Hub:GetFinalRot() == SceneObject.Find('Camera').Transform.LocalRotation"), "True");
    Run("Hub.ParentPosOffset, Hub.RotOffset, Hub.FovOffset = Vector3(0, 0, 0), Quaternion.New(0, 0, 0, 1), 0");

    // The rig takes the camera along; its scale changes at once.
    Run("Hub.ParentPos, Hub.ParentRot = Vector3(20, 0, 0), Quaternion.Euler(0, 180, 0)");
    Loop.Run();
    EXPECT_THAT(rig, IsAt(20, 0, 0));
    // The camera keeps its rotation relative to the rig. That was 30 - 90 = -60 degrees, and with
    // the rig at 180 it makes 120 in the world.
    EXPECT_THAT(eye, IsTurned(0, 120, 0));
    Run("Hub.ParentScale = Vector3(1, 1, 1)");
    EXPECT_EQ(rig.LocalScale(), Vector3(1, 1, 1));

    // While the module is disabled, an animation can move the camera. The module still moves the rig.
    Run("Hub.Enable = false Hub.ParentPos, Hub.Pos = Vector3(0, 0, 0), Vector3(9, 9, 9)");
    // The rig goes to the origin and is still turned by 180 degrees, so (0, 0, 1) under it is (0,
    // 0, -1) in the world. If the module moved the camera, it would be at (9, 9, 9).
    camera->GetTransform().SetLocalPosition({0, 0, 1});
    Loop.Run();
    EXPECT_THAT(eye, IsAt(0, 0, -1));
}

TEST_F(CameraHub, PlaceACameraWithoutARigInTheWorld) {
    // These calls must get by without a camera. The position can be read back, yet the camera that
    // comes next doesn't receive it: it still stands at the origin after a frame.
    EXPECT_EQ(Run("Hub.Pos, Hub.Rot, Hub.ParentScale = Vector3(1, 2, 3), Quaternion.Euler(0, 30, 0), Vector3(2, 2, 2) Hub:SaveFov() "
                  "Hub:ActiveCamera(false) Hub:ShowBlackCamera(true) return tostring(Hub.Pos) .. tostring(Hub:GetCamera())"),
              "(1.0, 2.0, 3.0)nil");  // there is no main camera
    Camera* const camera = AddMainCamera("Camera");
    Loop.Run();
    EXPECT_THAT(camera->GetTransform(), IsAt(0, 0, 0));
    // Without a parent there is nothing to take ParentPos and ParentRot, so Pos alone arrives, and
    // the getters return neutral values.
    Run("Hub.ParentPos, Hub.ParentRot, Hub.Pos = Vector3(7, 7, 7), Quaternion.Euler(0, 90, 0), Vector3(4, 5, 6)");
    Loop.Run();
    EXPECT_THAT(camera->GetTransform(), IsAt(4, 5, 6));
    EXPECT_EQ(Run("return tostring(Hub.ParentPos) .. tostring(Hub.ParentScale)"), "(0.0, 0.0, 0.0)(1.0, 1.0, 1.0)");
    EXPECT_EQ(Run("return Hub.ParentRot == Quaternion.New(0, 0, 0, 1)"), "True");
}

TEST_F(CameraHub, LeaveACameraAsItWasWhenAnotherOneTakesOver) {
    Camera* const first = AddMainCamera("First", AddRig());
    first->GetSceneObject().AddComponent<ResetCameraTransform>();
    first->GetTransform().SetLocalPosition({0, 0, 3});
    Loop.Run();
    Run("Hub.ParentPos, Hub.Pos, Hub.ParentScale, Hub.FovOffset = Vector3(1, 1, 1), Vector3(2, 2, 2), Vector3(3, 3, 3), 9");
    Run("Hub:ActiveCamera(false)");
    Loop.Run();
    EXPECT_THAT(first->GetTransform().Parent()->Position(), Vector3(1, 1, 1));
    EXPECT_EQ(first->CullingMask(), 0u);

    Camera* const second = AddMainCamera("Second");
    second->GetTransform().SetPosition({0, 0, -10});
    second->SetFieldOfView(25);
    // Nothing meant for the first camera may reach the second: its field of view stays 25, not 25
    // + 9, and it isn't moved to (2, 2, 2).
    Loop.Run(2);
    EXPECT_THAT(*first->GetTransform().Parent(), IsAt(10, 0, 0));
    EXPECT_EQ(first->GetTransform().Parent()->LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(first->GetTransform().LocalPosition(), Vector3(0, 0, 3));
    EXPECT_EQ(first->CullingMask(), 0xFFFFFFFF);
    EXPECT_THAT(second->GetTransform(), IsAt(0, 0, -10));
    EXPECT_EQ(second->FieldOfView(), 25);

    // If the camera has another parent by now, Reset leaves that parent as it is. If nothing was saved, Reset changes nothing.
    SceneObject* const other = SceneObject::Create("Other");
    first->GetTransform().SetParent(&other->GetTransform());
    first->GetSceneObject().GetComponent<ResetCameraTransform>()->Reset();
    second->GetSceneObject().AddComponent<ResetCameraTransform>()->Reset();
    EXPECT_EQ(other->GetTransform().LocalScale(), Vector3(1, 1, 1));
    EXPECT_EQ(second->GetTransform().LocalScale(), Vector3(1, 1, 1));
}

// When another camera becomes the main one, the last one must lose what a shake or zoom has added, also without a ResetCameraTransform.
// Else that would grow with each visit to the scene.
TEST_F(CameraHub, HaveNoOffsetsWhenTheyComeAgain) {
    Camera* const first = AddMainCamera("First", AddRig());
    const float fov = first->FieldOfView();
    Loop.Run();
    Run("Hub.ParentPosOffset, Hub.RotOffset, Hub.FovOffset = Vector3(0, 1, 0), Quaternion.Euler(10, 0, 0), 5");
    Loop.Run();
    Camera* const second = AddMainCamera("Second");
    // The module hasn't had a frame since the cameras changed, yet it has to count these values
    // for the second camera and drop the first one's FovOffset: 40 is expected, not 45.
    Run("Hub.Fov, Hub.RotOffset = 40, Quaternion.Euler(20, 0, 0)");  // a new scene sets its values at once
    Loop.Run(2);
    EXPECT_EQ(second->FieldOfView(), 40);
    EXPECT_THAT(second->GetTransform(), IsTurned(20, 0, 0));
    EXPECT_EQ(first->FieldOfView(), fov);
    EXPECT_THAT(first->GetTransform(), IsAt(0, 0, 0));
    EXPECT_THAT(first->GetTransform(), IsTurned(0, 0, 0));
}

TEST_F(CameraHub, SeeEverythingAgainHoweverOftenTheyWereSwitchedOff) {
    Camera* const camera = AddMainCamera("Camera");
    camera->SetCullingMask(0x421);
    // ActiveCamera(true) comes when no mask has been put aside, and must leave the camera's own
    // mask alone. ActiveCamera(false) then puts 0x421 aside and sets 0.
    Run("Hub:GetCamera() Hub:ActiveCamera(true) Hub:ActiveCamera(false)");
    Logged.clear();
    // The mask is 0 by now. Putting that aside would overwrite 0x421, and the camera would stay
    // blank after the next ActiveCamera(true).
    Run("Hub:ActiveCamera(false)");
    ASSERT_EQ(Logged.size(), 1u);
    EXPECT_EQ(Logged[0].Text, "[ActiveCamera]MaskCache not zero");
    EXPECT_EQ(camera->CullingMask(), 0u);
    Run("Hub:ActiveCamera(true)");
    EXPECT_EQ(camera->CullingMask(), 0x421u);
}

TEST_F(CameraHub, HaveOneAnimationAtATime) {
    CameraModule hub;
    const auto start = [&hub](int id) {
        // The function is called when the animation ends, whether it is stopped or replaced. It
        // calls StopCameraAnim from within, so the module must no longer count the animation as
        // running by then, or the function would be called again.
        hub.StartCameraAnim(id, {nullptr, [&hub, id] {
                                     See("puts back " + std::to_string(id));
                                     hub.StopCameraAnim(id);  // an owner may also stop the animation that it just lost
                                 }});
    };
    start(1);
    start(2);
    // Happened also empties its list, so the next look sees just what came later.
    EXPECT_THAT(Happened(), ElementsAre("puts back 1"));
    hub.StopCameraAnim(1);  // animation 2 has replaced this one
    EXPECT_THAT(Happened(), IsEmpty());
    hub.StopCameraAnim(2);
    hub.StopCameraAnim(2);
    EXPECT_THAT(Happened(), ElementsAre("puts back 2"));
    hub.StartCameraAnim(3, {});
    hub.StopCameraAnim(3);
}

TEST_F(CameraHub, ShowTheBlackCamerasLayersAboveAllOthers) {
    constexpr std::uint32_t Everything = 0xFFFFFFFF;
    const std::uint32_t figures = Layers::MaskOfNames({"Character", "EffectSkill", "Bubble3DUI", "ShadowCaster"});
    Camera* const main = AddMainCamera("Main", AddRig());
    main->SetDepth(3);
    // ShowBlackCamera has no effect before there is a black camera, and a second CreateBlackCamera
    // adds no second child.
    Run("Hub:ShowBlackCamera(true) Hub:CreateBlackCamera() Hub:CreateBlackCamera()");
    ASSERT_EQ(main->GetTransform().ChildCount(), 1);
    SceneObject& black = main->GetTransform().Child(0)->GetSceneObject();
    const Camera* const eye = black.GetComponent<Camera>();
    EXPECT_FALSE(black.IsActive());

    // The second round checks that showing it twice still leaves the main camera a full mask to go
    // back to.
    for (int i = 0; i < 2; ++i) {
        Run("Hub:ShowBlackCamera(true)");
        EXPECT_TRUE(black.IsActive());
        EXPECT_EQ(eye->CullingMask(), figures);
        EXPECT_EQ(main->CullingMask(), Everything & ~figures);
    }
    // The black camera comes after the main one and clears nothing, so its four layers are drawn
    // over the finished picture.
    EXPECT_THAT(Camera::All(), ElementsAre(main, eye));
    EXPECT_EQ(eye->Clearing(), ClearMode::Nothing);
    EXPECT_EQ(Camera::Main(), main);
    Run("Hub.Pos, Hub.Fov = Vector3(1, 2, 3), 40");
    Loop.Run();
    EXPECT_THAT(eye->GetTransform(), IsAt(1, 2, 3));
    EXPECT_EQ(eye->FieldOfView(), 40);

    Run("Hub:ShowBlackCamera(false)");
    EXPECT_FALSE(black.IsActive());
    EXPECT_EQ(main->CullingMask(), Everything);

    // The main camera may be told to draw nothing while the black camera is shown, and to draw again once the black camera is hidden. Then
    // the main camera has all its layers again.
    Run("Hub:ShowBlackCamera(true) Hub:ActiveCamera(false)");
    EXPECT_EQ(main->CullingMask(), 0u);
    // The mask that ActiveCamera(false) put aside lacked the four layers, because the black camera
    // had them at that time. Putting it back unchanged would give Everything & ~figures, so hiding
    // the black camera has to count even while the main camera draws nothing.
    Run("Hub:ShowBlackCamera(false) Hub:ActiveCamera(true)");
    EXPECT_EQ(main->CullingMask(), Everything);

    // Each scene gets a black camera of its own, whether the scene before is gone or not.
    Run("Hub:ShowBlackCamera(true)");
    for (const bool isGone : {false, true}) {
        SceneObject& before = Camera::Main()->GetSceneObject();
        Camera* const next = AddMainCamera("Next");
        if (isGone)
            Destroy(&before);
        else
            before.SetActive(false);
        // The frame carries out Destroy, so that the old cameras are gone from the list that is
        // checked below.
        Loop.Run();
        Run("Hub:ShowBlackCamera(true)");
        EXPECT_EQ(next->CullingMask(), Everything) << "nothing else would draw them";
        Run("Hub:CreateBlackCamera() Hub:ShowBlackCamera(true)");
        EXPECT_EQ(next->CullingMask(), Everything & ~figures);
        EXPECT_THAT(Camera::All(), ElementsAre(next, next->GetTransform().Child(0)->GetSceneObject().GetComponent<Camera>()));
    }

    // Back in the first scene, its black camera is used again.
    Camera::Main()->GetSceneObject().SetActive(false);
    main->GetSceneObject().SetActive(true);
    main->SetMain(true);
    Run("Hub:ShowBlackCamera(false) Hub:CreateBlackCamera() Hub:ShowBlackCamera(true)");
    EXPECT_THAT(Camera::All(), ElementsAre(main, eye));

    // The main camera that lost its layers gets them back, although another one is the main camera by now.
    Camera* const before = Camera::Main();
    Camera* const next = AddMainCamera("Next");
    next->SetCullingMask(1);
    Run("Hub:ShowBlackCamera(false)");
    EXPECT_EQ(before->CullingMask(), Everything);
    EXPECT_EQ(next->CullingMask(), 1u);
}

TEST_F(CameraHub, StayWhereTheyAreWhenTheyAreHungOnSomething) {
    Camera* const main = AddMainCamera("Main");
    main->GetTransform().SetPosition({1, 2, 3});
    Run("Hub.RotOffset = Quaternion.Euler(0, 10, 0)");
    Loop.Run(2);
    SceneObject* const boat = SceneObject::Create("Boat");
    boat->GetTransform().SetPosition({20, 0, 0});
    boat->GetTransform().SetEulerAngles({0, 90, 0});
    main->GetTransform().SetParent(&boat->GetTransform());
    // The boat is now the rig, and the module has to take over its place instead of writing parent
    // values from before. The camera's 10 degrees must not be added a second time either.
    Loop.Run(2);
    EXPECT_THAT(boat->GetTransform(), IsAt(20, 0, 0));
    EXPECT_THAT(main->GetTransform(), IsAt(1, 2, 3));
    EXPECT_THAT(main->GetTransform(), IsTurned(0, 10, 0));

    Run("Hub.ParentPos = Vector3(21, 0, 0)");
    Loop.Run();
    EXPECT_THAT(main->GetTransform(), IsAt(2, 2, 3));
    SceneObject* const sea = SceneObject::Create("Sea");
    sea->GetTransform().SetPosition({0, -5, 0});
    boat->SetParent(sea);
    Loop.Run();
    EXPECT_THAT(boat->GetTransform(), IsAt(21, 0, 0));
    // Values that scripts set just before the camera gets another parent, or none, take effect, too.
    Run("Hub.Pos, Hub.Rot = Vector3(7, 8, 9), Quaternion.Euler(0, 30, 0)");
    main->GetTransform().SetParent(nullptr);
    Loop.Run(2);
    EXPECT_THAT(main->GetTransform(), IsAt(7, 8, 9));
    EXPECT_THAT(main->GetTransform(), IsTurned(0, 40, 0));
}

// A camera keeps its place when its rig gets another parent, also during a shake, and with values that were set but not applied yet.
TEST_F(CameraHub, KeepTheirPlaceWhenTheirRigIsHungOnSomething) {
    Camera* const main = AddMainCamera("Main", AddRig());
    Transform& rig = *main->GetTransform().Parent();
    SceneObject* const boat = SceneObject::Create("Boat");
    boat->GetTransform().SetPosition({20, 0, 0});
    boat->GetTransform().SetEulerAngles({0, 90, 0});
    // Turned and scaled by 4, so that a local value taken for one in the world, or the reverse,
    // leads to a different place.
    boat->GetTransform().SetLocalScale({4, 4, 4});
    Transform* const above = rig.Parent();
    // The cast is needed because the braces must hold pointers of one type. The rig goes to the
    // boat, back to its first parent, to none and back again.
    for (Transform* const next : {&boat->GetTransform(), above, static_cast<Transform*>(nullptr), above}) {
        Run("Hub.ParentPos, Hub.ParentRot, Hub.ParentPosOffset = Vector3(1, 2, 3), Quaternion.Identity, Vector3(0, 0.5, 0)");
        Loop.Run(2);
        // The rig changes its parent while it stands at (1, 2.5, 3). Removing the offset must then
        // take off 0.5 in the world; under the boat, 0.5 in local units would be 2.
        rig.SetParent(next);
        Run("Hub.ParentPosOffset = Vector3(0, 0, 0)");
        Loop.Run();
        EXPECT_THAT(rig, IsAt(1, 2, 3)) << "after a shake";

        Run("Hub.ParentPos = Vector3(4, 5, 6)");
        const Quaternion before = rig.Rotation();
        // Away and back without a frame between: the module finds the same parent as before,
        // although ParentPos is still waiting to be applied. The detour must differ from next,
        // hence the choice.
        rig.SetParent(next ? nullptr : above);
        rig.SetParent(next);
        Loop.Run();
        EXPECT_THAT(rig, IsAt(4, 5, 6));
        EXPECT_LT(Angle(rig.Rotation(), before), 0.02f);
    }
    // If the camera itself gets another parent during a shake, it returns to its place without the shake.
    const Vector3 place = main->GetTransform().Position();
    Run("Hub.ParentPosOffset = Vector3(0, 0.5, 0)");
    Loop.Run();
    main->GetTransform().SetParent(&boat->GetTransform());
    Run("Hub.ParentPosOffset = Vector3(0, 0, 0)");
    Loop.Run();
    EXPECT_THAT(main->GetTransform(), IsAt(place.x, place.y, place.z));
    // The rig is no longer the camera's parent, yet it must lose the 0.5 as well.
    EXPECT_THAT(rig, IsAt(4, 5, 6));
}

TEST_F(CameraHub, FollowWhoeverStandsOnThem) {
    SubCamera* const early = SubCamera::CreateSubCamera("Early");
    EXPECT_EQ(early->LastMainCamera(), nullptr);
    // There is no main camera yet, so the call has nothing to move and must simply return.
    early->SetMainCameraPos({1, 1, 1});

    Camera* const main = AddMainCamera("Main", AddRig());
    SceneObject* const stand = SceneObject::Create("Stand");
    SubCamera* const player = SubCamera::CreateSubCamera("Stand", {"Water", "no such layer"});
    EXPECT_EQ(&player->GetSceneObject(), stand);
    player->SetSubCameraClearFlags(ClearMode::DepthOnly);
    player->ShowSubCamera(true);
    // Two names give two bits, 4 and 31: the name without a layer isn't left out of the mask.
    EXPECT_EQ(player->Sub_Camera()->CullingMask(), 0x80000010);
    EXPECT_EQ(player->Sub_Camera()->Clearing(), ClearMode::DepthOnly);
    player->SetMainCameraPos({4, 5, 6});
    player->SetMainCameraRot({0, 45, 0});
    // The first round looks before a frame has run, because SetMainCameraPos acts at once, unlike
    // Hub.Pos. The second checks that the module's own update doesn't move the camera back.
    for (int i = 0; i < 2; ++i) {
        EXPECT_THAT(main->GetTransform(), IsAt(4, 5, 6));
        EXPECT_THAT(main->GetTransform(), IsTurned(0, 45, 0));
        Loop.Run();
    }
}

TEST_F(CameraHub, SwingWhenThePhoneIsTilted) {
    Swing(0, 0);
    Camera* const camera = AddMainCamera("Camera");
    auto* const settings = camera->GetSceneObject().AddComponent<GravityCameraCfg>();
    settings->SetEnabled(false);  // works even while disabled
    Loop.Run(3);
    const auto pitch = [&] { return Angle(Quaternion::Identity, camera->GetTransform().Rotation()); };
    EXPECT_EQ(pitch(), 0);
    Swing(0, 0.3f);
    Loop.Run();
    EXPECT_THAT(camera->GetTransform(), IsTurned(0.25f, 0, 0));
    Loop.Run(4);
    EXPECT_NEAR(pitch(), 0.6f, 0.02f);
    // The phone is still held at 0.3, yet the camera turns back: it answers to a change of the
    // tilt, not to the tilt itself.
    Loop.Run(25);
    EXPECT_LT(pitch(), 0.05f);
    Loop.Run(60);
    // The y part stays at 0.3, so just the change in x counts: the camera turns sideways and
    // doesn't pitch.
    Swing(0.3f, 0.3f);
    Loop.Run();
    EXPECT_THAT(camera->GetTransform(), IsTurned(0, -2.25f / 6, 0));

    Destroy(settings);
    Loop.Run(2);
    EXPECT_EQ(pitch(), 0);
}

TEST_F(CameraHub, ShowAsMuchFromSideToSideOnEveryScreen) {
    // The expected angles keep the width of the view that the authored angle has at 1334 x 750.
    // For 2048 x 1536 the factor is (1334 / 750) / (2048 / 1536) = 1.334; tan(30) * 1.334 = 0.770,
    // the tangent of 37.6 degrees, which makes 75.2 in all. An upright screen counts its longer
    // side over its shorter one, so 1536 x 2048 has the same factor. The wide screen sets no
    // factor: in the first row 60 stays 60, in the last it is still multiplied by 1.334.
    const struct {
        int Width, Height;
        float Before, After;
    } cases[] = {
        {2340, 1080, 60, 60},       {1334, 750, 45, 45},        {1920, 1080, 60, 60.0248f},
        {2048, 1536, 60, 75.2059f}, {1536, 2048, 45, 57.8466f}, {2340, 1080, 60, 75.2059f},  // wide: the previous screen's factor stays
    };
    Ref<Camera> before;
    for (const auto& [width, height, authored, shown] : cases) {
        Screen::SetResolution(width, height);
        Camera* const camera = AddMainCamera("Camera");
        camera->GetSceneObject().AddComponent<AdjustCamFovCfg>();
        camera->SetFieldOfView(authored);
        Loop.Run(2);
        EXPECT_NEAR(camera->FieldOfView(), shown, 1e-3f) << width << " x " << height;
        EXPECT_NEAR(std::stof(Run("return Hub.Fov")), shown, 1e-3f);
        if (before) {  // becomes the main camera again, and isn't adapted once more
            const float fov = before->FieldOfView();
            camera->SetMain(false);
            before->SetMain(true);
            Loop.Run(2);
            EXPECT_EQ(before->FieldOfView(), fov);
        }
        before = camera;
    }
    // The copy carries the fitted angle. Fitting it again would give about 91.5 degrees.
    auto* const copy = SceneObject::Copy(&before->GetSceneObject())->GetComponent<Camera>();
    copy->SetMain(true);
    // Another camera still bears the mark as well, so it is taken from whichever one
    // Camera::Main() returns until that is the copy.
    while (Camera::Main() != copy)
        Camera::Main()->SetMain(false);
    Loop.Run(2);
    EXPECT_NEAR(copy->FieldOfView(), 75.2059f, 1e-3f) << "it was fitted before it was copied";
    CameraFovAdapter().OnCameraChange(nullptr);
    EXPECT_EQ(Logged.back().Text, "_kCamera == null");
}

// Cameras and their rigs come and go at any time, while animations start and end.
TEST_F(CameraHub, SurviveWhateverHappensToTheirScene) {
    // The same seed gives the same steps, so a failure can be repeated from the seed, and the step
    // is in its message.
    std::mt19937 random(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const auto below = [&random](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    const auto hub = GameManager::Instance()->GetGameModule<CameraModule>("CameraModule");
    std::vector<Ref<Camera>> cameras;
    Ref<Witness> owner = Witness::Create("Owner");
    int started = 0, ended = 0, placed = 0;
    for (int step = 0; step < FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); ++step) {
        std::erase_if(cameras, [](const Ref<Camera>& camera) { return !camera; });
        // Without a camera the switch goes to case 0 and may add one, so the other cases can use
        // some without a check.
        Camera* const some = cameras.empty() ? nullptr : cameras[static_cast<std::size_t>(below(static_cast<int>(cameras.size())))].Get();
        switch (some ? below(14) : 0) {
        case 0:
            if (cameras.size() < 6) {
                Camera* const camera = AddMainCamera("Camera", below(2) ? AddRig() : nullptr);
                if (below(2))
                    camera->GetSceneObject().AddComponent<ResetCameraTransform>();
                if (below(2))
                    camera->GetSceneObject().AddComponent<GravityCameraCfg>();
                cameras.emplace_back(camera);
            }
            break;
        case 1: Destroy(below(2) ? static_cast<Object*>(some) : &some->GetSceneObject()); break;
        case 2: DestroyNow(some->GetSceneObject().Root()); break;
        case 3: some->SetMain(!some->IsMain()); break;
        case 4: some->GetSceneObject().SetActive(!some->GetSceneObject().IsActive()); break;
        case 5: some->GetTransform().SetParent(below(2) ? &AddRig()->GetTransform() : nullptr); break;
        case 6: hub->ActiveCamera(below(2)); break;
        case 7: hub->CreateBlackCamera(); break;
        case 8: hub->ShowBlackCamera(below(2)); break;
        case 9:
            // The id is drawn twice, so the function may try to stop an animation other than its
            // own. It also calls the module while that is still replacing or stopping an
            // animation.
            hub->StartCameraAnim(below(3) + 1, {owner.Get(), [&, id = below(3) + 1] {
                                                    ++ended;
                                                    hub->StopCameraAnim(id);
                                                    hub->OnLateUpdate();
                                                }});
            ++started;
            break;
        case 10: hub->StopCameraAnim(below(4)); break;
        case 11:
            hub->SetParentPos({static_cast<float>(below(9)), 0, 0});
            hub->SetParentRot(Quaternion::Euler(0, static_cast<float>(below(360)), 0));
            break;
        case 12: hub->ResetModule(); break;
        default: Loop.Run();
        }
        // The module has to know the main camera right after a step, without waiting for a frame.
        ASSERT_EQ(hub->GetCamera(), Camera::Main()) << step;
        if (const Camera* const main = Camera::Main(); main && below(4) == 0) {
            hub->OnLateUpdate();  // moves the rig to its place first: SetPos stores a position relative to the rig
            hub->SetPos({1, 2, 3});
            Loop.Run();
            // The frame may have destroyed the camera or made another one the main camera, so the
            // pointer is compared before it is used.
            if (main == Camera::Main()) {
                ASSERT_THAT(main->GetTransform(), IsAt(1, 2, 3)) << step;
                ++placed;
            }
        }
    }
    // This replaces an animation that may still run, so that its function is called, too, and the
    // counts can be equal. The steps above use the ids 1 to 3.
    hub->StartCameraAnim(9, {});
    EXPECT_EQ(ended, started);
    // These two checks fail if the steps hardly tried anything. A step places at most one camera,
    // so fewer than 101 rounds can't pass.
    EXPECT_GT(started, 10);
    EXPECT_GT(placed, 100);
    hub->StartCameraAnim(9, {owner.Get(), [&] { ++ended; }});
    // Once its owner is gone, the function must not be called any more, so ended keeps its value.
    DestroyNow(&owner->GetSceneObject());
    hub->StopCameraAnim(9);
    EXPECT_EQ(ended, started);
}
