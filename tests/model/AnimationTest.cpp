#include "engine/device/MainThread.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Routines.h"
#include "engine/log/ScriptError.h"
#include "engine/model/Animation.h"
#include "engine/model/AnimatorController.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/pack/Resources.h"
#include "tests/Logged.h"
#include "tests/Print.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <gmock/gmock.h>

#include <functional>
#include <limits>

namespace {

// Records which of its methods clips call.
class ClipListener : public Behaviour {
public:
    std::string Heard;
    bool Stumbles = false;
    void OnStep(std::string_view foot) {
        if (Stumbles)
            throw ScriptError("I fell.", "Walk.lua:7");
        Heard += foot;
    }
    void OnLanded() { Heard += "!"; }

private:
    static const Class<ClipListener> s_Class;
};
const Class<ClipListener> ClipListener::s_Class("ClipListener", [](Builder<ClipListener>& c) {
    c.Base<Behaviour>();
    c.Function("OnStep", &ClipListener::OnStep);
    c.Function("OnLanded", &ClipListener::OnLanded);
});

// A model whose clips move its arm along x: "Idle" and "Born" by 1 in each second, while the others hold it at a place of their own ("Run"
// at 4, "Hit" at 10, "Aim" at 20).
class AnimationTest : public testing::Test {
protected:
    AnimationTest() {
        if (!Resources::Open(Content.Out()))
            throw std::runtime_error(Content.Messages);
        Model = SceneObject::Copy(Resources::Load<SceneObject>("M01"));
        Player = Model->GetComponent<Animation>();
        Arm = &Model->FindChild("Body/Arm")->GetTransform();
        Loop.Run();
    }

    // Runs a frame that begins with a call of `what`.
    void Frame(std::function<void()> what) {
        MainThread::Post(std::move(what));
        Loop.Run();
    }
    float ArmX() const { return Arm->LocalPosition().x; }
    AnimationState& State(const char* name) const { return *Player->GetState(name); }

    FrameLoop Loop{0.125};
    PackedContent Content{{
        {"resources/Start.lua", "return {}"},
        {"resources/M01.lua", R"(return Object "M01" {
            Animation {Clips = {"Clips/Idle", "Clips/Born", "Clips/Hit", "Clips/Run", "Clips/Aim"}},
            ClipListener,
            Object "Body" {Object "Arm" {LocalPosition = {0, 7, 0}}},
        })"},
        {"resources/Clips.lua", R"(
            local function there(name, wrap, length, x)
                return AnimationClip(name) {Wrap = wrap, Nodes = {{Node = "Arm", PositionX = {{0, x}, {length, x}}}}}
            end
            return {
                AnimationClip "Idle" {Wrap = "Loop", Nodes = {{Node = "Arm", PositionX = {{0, 0}, {1, 1}}}}},
                AnimationClip "Born" {Nodes = {{Node = "Body/Arm", PositionX = {{0, 0}, {2, 2}}}}},
                there("Hit", "Once", 0.5, 10),
                AnimationClip "Run" {Wrap = "Loop", Nodes = {{Node = "Arm", PositionX = {{0, 4}, {1, 4}}}}, Calls = {
                    {Time = 0.25, Method = "OnStep", Text = "L"}, {Time = 0.75, Method = "OnStep", Text = "R"}}},
                there("Aim", "ClampForever", 0.5, 20),
                AnimationClip "Swing" {Wrap = "PingPong", Length = 0.5, Calls = {{Time = 0, Method = "OnStep", Text = "["},
                    {Time = 0.25, Method = "OnStep", Text = "-"}, {Time = 0.5, Method = "OnStep", Text = "]"}}},
            }
        )"},
    }};
    Logged Log;
    SceneObject* Model;
    Animation* Player;
    Transform* Arm;
};

}  // namespace

TEST_F(AnimationTest, TimeGoesOnFromTheFrameAfterTheStart) {
    EXPECT_EQ(Player->States().size(), 5u);
    EXPECT_FALSE(Player->IsPlaying());
    Frame([this] {
        State("Idle").SetTime(0.5f);
        EXPECT_TRUE(Player->Play());
        EXPECT_TRUE(Player->IsPlaying("Idle"));
    });
    EXPECT_EQ(State("Idle").Time(), 0.5f);
    EXPECT_EQ(ArmX(), 0.5f);
    EXPECT_EQ(Arm->LocalPosition().y, 7);  // no curve, no change
    Loop.Run(3);
    EXPECT_EQ(ArmX(), 0.875f);
    Loop.Run(13);  // the time grows beyond the clip's length
    EXPECT_EQ(State("Idle").Time(), 2.5f);
    EXPECT_EQ(ArmX(), 0.5f);

    State("Idle").Speed = 0;
    Loop.Run(4);
    EXPECT_EQ(State("Idle").Time(), 2.5f);
    EXPECT_TRUE(Player->IsPlaying());
    State("Idle").Speed = 2;
    Loop.Run(1);
    EXPECT_EQ(ArmX(), 0.75f);
    Clock::SetTimeScale(0.5f);
    Loop.Run(2);  // the scale acts from the second of them at the latest
    const float before = State("Idle").Time();
    Loop.Run(1);
    EXPECT_EQ(State("Idle").Time(), before + 0.125f);
}

TEST_F(AnimationTest, EachWrapModeEndsInItsOwnWay) {
    struct Case {
        WrapMode Wrap;
        float Time, X;
        bool Plays;
    };
    for (const Case& one :
         {Case{WrapMode::Default, 0, 2, false},
          {WrapMode::Once, 0, 2, false},
          {WrapMode::Loop, 2.5f, 0.5f, true},
          {WrapMode::PingPong, 2.5f, 1.5f, true},
          {WrapMode::ClampForever, 2.5f, 2, true}}) {
        Frame([&] {
            Player->Stop();
            State("Born").Wrap = one.Wrap;
            Player->Play("Born");
        });
        Loop.Run(15);
        EXPECT_TRUE(Player->IsPlaying());
        EXPECT_EQ(State("Born").Time(), 1.875f);
        Loop.Run(1);
        EXPECT_EQ(Player->IsPlaying("Born"), one.Plays);
        Loop.Run(4);
        EXPECT_EQ(State("Born").Time(), one.Time) << static_cast<int>(one.Wrap);
        EXPECT_EQ(ArmX(), one.X) << static_cast<int>(one.Wrap);
        EXPECT_EQ(State("Born").Wrap, one.Wrap);
    }
}

// Plays the last 0.75 s of "Born" at three quarters of its speed, and then "Idle" in a loop.
TEST_F(AnimationTest, ATimeThatWasJustSetSurvivesAStop) {
    Frame([this] { Player->Play("Run"); });
    Loop.Run(2);
    Frame([this] {
        State("Born").SetTime(2 - 0.75f);
        State("Born").Speed = 0.75f;
        Player->Stop();
        EXPECT_EQ(State("Run").Time(), 0);
        Player->CrossFade("Born", 0.25f);
        Player->Stop("Idle");
        State("Idle").Wrap = WrapMode::Loop;
        State("Idle").SetTime(0);
        Player->Rewind("Idle");
        Player->CrossFadeQueued("Idle", 0.25f);
        EXPECT_TRUE(Player->IsPlaying("Born"));
    });
    Loop.Run(7);
    EXPECT_EQ(State("Born").Time(), 2 - 0.09375f);
    EXPECT_FALSE(Player->IsPlaying("Idle"));
    Loop.Run(1);
    EXPECT_EQ(ArmX(), 2);
    EXPECT_TRUE(Player->IsPlaying("Idle"));
    EXPECT_FALSE(Player->IsPlaying("Born"));
    Loop.Run(1);  // half the last pose of "Born", half "Idle"
    EXPECT_EQ(ArmX(), (2 + 0.125f) / 2);
    Loop.Run(1);
    EXPECT_EQ(ArmX(), 0.25f);

    State("Born").SetTime(1);
    Loop.Run(1);
    Player->Stop();  // a frame later, the time doesn't survive
    EXPECT_EQ(State("Born").Time(), 0);
}

TEST_F(AnimationTest, FadesAreEvenAndStopTheOthersOfTheLayer) {
    Frame([this] { Player->Play("Run"); });  // x = 4
    State("Hit").Speed = 0;                  // "Hit" has x = 10
    for (const float x : {4.0f, 5.5f, 7.0f, 8.5f, 10.0f}) {
        // Asking again in every frame changes nothing.
        Frame([this] {
            EXPECT_TRUE(Player->IsPlaying("Run"));
            Player->CrossFade("Hit", 0.5f);
        });
        EXPECT_NEAR(ArmX(), x, 1e-5f);
    }
    EXPECT_FALSE(Player->IsPlaying("Run"));
    EXPECT_EQ(State("Run").Time(), 0);

    // Without a fade, the other clips of the layer have stopped when the call returns.
    Player->CrossFade("Run", 0);
    EXPECT_FALSE(Player->IsPlaying("Hit"));
    Loop.Run(1);
    EXPECT_EQ(ArmX(), 4);

    // With nothing playing, the fade begins at the present pose.
    Player->Stop();
    Arm->SetLocalPosition({2, 7, 0});
    Frame([this] { Player->CrossFade("Run", 0.25f); });
    EXPECT_EQ(ArmX(), 2);
    Loop.Run(1);
    EXPECT_EQ(ArmX(), 3);
}

TEST_F(AnimationTest, AClipThatEndsWithinAFadeStaysAtItsLastFrameUntilTheFadeIsThrough) {
    Frame([this] { Player->Play("Hit"); });  // x = 10, for half a second
    Loop.Run(2);
    Frame([this] { Player->CrossFade("Run", 0.5f); });  // towards x = 4
    EXPECT_EQ(ArmX(), 10);
    for (const float x : {8.5f, 7.0f, 5.5f}) {
        Loop.Run(1);
        EXPECT_NEAR(ArmX(), x, 1e-5f);
        EXPECT_TRUE(Player->IsPlaying("Hit"));
    }
    // "Hit" has reached its end meanwhile, so a fade back to it starts it anew, from the present pose.
    Frame([this] { Player->CrossFade("Hit", 0.25f); });
    EXPECT_EQ(State("Hit").Time(), 0);
    EXPECT_LT(ArmX(), 7);
    Loop.Run(2);
    EXPECT_EQ(ArmX(), 10);
    EXPECT_EQ(State("Hit").Time(), 0.25f);
    Loop.Run(2);
    EXPECT_FALSE(Player->IsPlaying());
}

TEST_F(AnimationTest, HigherLayersCoverLowerOnesAsLongAsTheyLast) {
    State("Hit").Layer = 1;
    State("Aim").Layer = 2;
    Frame([this] { Player->Play("Run"); });
    Frame([this] { Player->Play("Hit"); });
    Loop.Run(4);
    EXPECT_EQ(ArmX(), 10);
    EXPECT_TRUE(Player->IsPlaying("Run"));
    Loop.Run(1);
    EXPECT_EQ(ArmX(), 4);
    EXPECT_EQ(State("Run").Time(), 0.75f);
    Player->Play("Aim");
    State("Aim").SetWeight(0.25f);
    Loop.Run(1);
    EXPECT_EQ(ArmX(), 8);
    // A clip that never ends keeps the queue waiting.
    Player->CrossFadeQueued("Hit", 0);
    Loop.Run(20);
    EXPECT_FALSE(Player->IsPlaying("Hit"));
    Player->Stop();
    Loop.Run(2);
    EXPECT_FALSE(Player->IsPlaying());
    EXPECT_EQ(ArmX(), 8);  // the pose stays
    Arm->SetLocalPosition({0, 7, 0});
    Player->Play("Aim");
    State("Aim").SetWeight(0.5f);
    Loop.Run(2);
    EXPECT_EQ(ArmX(), 10);
}

TEST_F(AnimationTest, StandsStillWhileItIsHidden) {
    Frame([this] { Player->Play("Run"); });
    Loop.Run(2);
    Model->SetActive(false);
    Loop.Run(5);
    EXPECT_TRUE(Player->IsPlaying("Run"));
    EXPECT_EQ(State("Run").Time(), 0.25f);
    Player->CrossFade("Born", 0);
    EXPECT_TRUE(Player->IsPlaying("Born"));
    EXPECT_FALSE(Player->IsPlaying("Run"));
    Player->SetEnabled(false);
    Model->SetActive(true);
    Loop.Run(5);
    EXPECT_EQ(State("Born").Time(), 0);
    Player->SetEnabled(true);
    Loop.Run(2);
    EXPECT_EQ(State("Born").Time(), 0.25f);
}

TEST_F(AnimationTest, CallsMethodsOfTheModelAtTheirTimes) {
    auto* listener = Model->GetComponent<ClipListener>();
    Frame([this] { Player->Play("Run"); });
    Loop.Run(2);
    EXPECT_EQ(listener->Heard, "");
    Loop.Run(1);
    EXPECT_EQ(listener->Heard, "L");
    Loop.Run(8);
    EXPECT_EQ(listener->Heard, "LRL");

    // A PingPong clip makes the calls at a turning point once. A looping clip makes the calls at its end, and then those at its beginning.
    Player->AddClip(Resources::Load<AnimationClip>("Clips/Swing"), "Swing");
    for (const auto& [wrap, heard] : {std::pair{WrapMode::PingPong, "[-]-[-]"}, {WrapMode::Loop, "[-][-][-]["}}) {
        listener->Heard.clear();
        Player->Stop();
        State("Swing").Wrap = wrap;
        Frame([this] { Player->Play("Swing"); });
        Loop.Run(13);
        EXPECT_EQ(listener->Heard, heard);
    }
    Player->Play("Run");

    listener->Stumbles = true;
    Loop.Run(4);
    EXPECT_THAT(Log.Lines, testing::Contains(testing::AllOf(testing::HasSubstr("I fell."), testing::HasSubstr("Walk.lua:7"))));
}

TEST_F(AnimationTest, ClipsComeAndGoByName) {
    EXPECT_FALSE(Player->Play("Nothing"));
    EXPECT_FALSE(Player->CrossFadeQueued("Nothing", 0));
    EXPECT_THAT(Log.Lines, testing::Contains(testing::HasSubstr("there is no clip \"Nothing\"")));
    EXPECT_EQ(Player->GetClip("Nothing"), nullptr);

    AnimationClip* run = Player->GetClip("Run");
    Player->AddClip(run, "CameraAnim");
    Player->Play("CameraAnim");
    Loop.Run(3);
    State("CameraAnim").Speed = 0;
    Player->AddClip(Player->GetClip("Hit"), "CameraAnim");
    EXPECT_FALSE(Player->IsPlaying());
    EXPECT_EQ(State("CameraAnim").Speed, 1);
    EXPECT_EQ(State("CameraAnim").Time(), 0);
    EXPECT_EQ(State("CameraAnim").Length(), 0.5f);
    Player->Play("CameraAnim");
    Loop.Run(1);
    Player->RemoveClip("CameraAnim");
    EXPECT_FALSE(Player->IsPlaying());
    EXPECT_EQ(Player->States().size(), 5u);
    Loop.Run(1);
    EXPECT_EQ(ArmX(), 10);

    // A copy of the model has all its clips, also those added by AddClip, under the same names.
    Player->AddClip(run, "Walk");
    const auto* twin = SceneObject::Copy(Model)->GetComponent<Animation>();
    EXPECT_EQ(twin->States().size(), 6u);
    EXPECT_EQ(twin->GetClip("Walk"), run);
    EXPECT_EQ(twin->DefaultClip()->Name(), "Idle");
}

TEST_F(AnimationTest, AClipPosesAnyModelWithSuchNodes) {
    SceneObject* other = SceneObject::Create("Other");
    SceneObject* arm = SceneObject::Create("Arm");
    arm->SetParent(other);
    Frame([this] { Player->Play("Run"); });
    Loop.Run(1);
    Player->GetClip("Born")->Sample(*other, 1.5f);
    EXPECT_EQ(arm->GetTransform().LocalPosition().x, 0);  // "Born" only moves "Body/Arm", and this arm has no "Body" above it
    Player->GetClip("Idle")->Sample(*other, 0.25f);
    EXPECT_EQ(arm->GetTransform().LocalPosition().x, 0.25f);
    EXPECT_EQ(State("Run").Time(), 0.125f);
    EXPECT_EQ(ArmX(), 4);

    // If a node was destroyed, a clip that starts later moves the new node of that name.
    DestroyNow(&Arm->GetSceneObject());
    Loop.Run(2);
    arm->SetParent(Model);
    Player->Play("Aim");
    Loop.Run(1);
    EXPECT_EQ(arm->GetTransform().LocalPosition().x, 20);
}

// A clip for a camera: turns and stretches its object, zooms, and changes the background.
TEST_F(AnimationTest, DrivesRotationsAndFieldsOfComponents) {
    PackedContent flight({{"resources/Start.lua", "return {}"}, {"resources/Flight.lua", R"(return AnimationClip {
        Nodes = {{RotationY = {{0, 0}, {1, 270}}, ScaleX = {{0, 1}, {1, 3}}}},
        Fields = {{Component = "Camera", Field = "FieldOfView", Values = {{0, 60}, {1, 20}}},
                  {Component = "Camera", Field = "Background.g", Values = {{0, 0}, {1, 1}}}},
    })"}});
    ASSERT_TRUE(flight.Pack()) << flight.Messages;
    ASSERT_TRUE(Resources::Open(flight.Out()));
    auto* camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera->SetBackground({1, 0, 0.5f, 1});
    auto* player = camera->GetSceneObject().AddComponent<Animation>();
    player->AddClip(Resources::Load<AnimationClip>("Flight"), "CameraAnim");
    Frame([player] { player->Play("CameraAnim"); });
    Loop.Run(4);
    EXPECT_EQ(camera->FieldOfView(), 40);
    EXPECT_EQ(camera->Background(), (Color{1, 0.5f, 0.5f, 1}));
    EXPECT_NEAR(Angle(camera->GetTransform().LocalRotation(), Quaternion::Euler(0, 135, 0)), 0, 0.01f);
    EXPECT_EQ(camera->GetTransform().LocalScale(), (Vector3{2, 1, 1}));
    // Fields fade like nodes: half way from the present 80 degrees to the clip's 60.
    player->Stop();
    camera->SetFieldOfView(80);
    player->GetState("CameraAnim")->Speed = 0;
    Frame([player] { player->CrossFade("CameraAnim", 0.25f); });
    Loop.Run(1);
    EXPECT_EQ(camera->FieldOfView(), 70);

    // Once the component is destroyed, the clip sets the fields of a new one of the same class.
    player->Stop();
    player->Play("CameraAnim");
    SceneObject& object = camera->GetSceneObject();
    DestroyNow(camera);
    camera = object.AddComponent<Camera>();
    camera->SetFieldOfView(80);
    Loop.Run(2);
    EXPECT_EQ(camera->FieldOfView(), 60);
}

TEST_F(AnimationTest, AbsurdClipsNeitherHangNorFillTheMemory) {
    PackedContent absurd({{"resources/Start.lua", "return {}"}, {"resources/Absurd.lua", R"(
        local function clip(name, length, keys)
            return AnimationClip(name) {Wrap = "Loop", Length = length, Nodes = {{Node = "Arm", PositionX = keys}},
                                        Calls = {{Time = 0, Method = "OnLanded"}}}
        end
        local fields, names = {}, {}
        for i = 1, 20000 do
            fields[i], names[i] = {Component = "Light", Field = "Intensity"}, "Is" .. i
        end
        return {
            clip("Endless", 1e30, {{0, 1}, {1e30, 1}}),
            clip("Instant", 1e-30, {{0, 2}}),
            clip("Strange", -1, {{0, -1/0}, {0, 1/0}, {1, 3}}),
            AnimationClip("Crowded") {Fields = fields},
            AnimatorController("Undecided") {States = {{Name = "Wait", Transitions = {{To = "Wait", If = names}}}}},
        }
    )"}});
    ASSERT_TRUE(absurd.Pack()) << absurd.Messages;
    ASSERT_TRUE(Resources::Open(absurd.Out()));
    for (const auto& [name, x] : {std::pair{"Endless", 1.0f}, {"Instant", 2.0f}}) {
        Player->AddClip(Resources::Load<AnimationClip>(std::string("Absurd/") + name), name);
        Player->Play(name);
        Loop.Run(3);
        EXPECT_EQ(ArmX(), x);
    }
    Player->AddClip(Resources::Load<AnimationClip>("Absurd/Strange"), "Strange");
    Player->Play("Strange");
    State("Strange").Speed = std::numeric_limits<float>::infinity();
    Loop.Run(3);
    EXPECT_TRUE(Player->IsPlaying());
    EXPECT_FALSE(Resources::Load<AnimationClip>("Absurd/Crowded"));
    EXPECT_FALSE(Resources::Load<AnimatorController>("Absurd/Undecided"));
}
