/*
 * Checks how an Animator moves between the states of its controller as switches are set and clips
 * end. The fixture packs two small controllers and a clip, opens them as resources and steps time
 * by hand. Setting a switch only records it; the state changes when a later frame runs, so the
 * tests alternate between setting switches and running frames.
 */
#include "engine/model/Animator.h"
#include "engine/pack/Resources.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/Print.h"

#include <gmock/gmock.h>

namespace {

// A door with the switches "DoorOpen" and "DoorClose", and a camera flight in two parts, one after the other.
class AnimatorTest : public testing::Test {
protected:
    // Content is packed while the members are constructed, so it can be opened here, before Make
    // loads a controller from it. A constructor can't use ASSERT_TRUE, hence the exception.
    AnimatorTest() {
        if (!Resources::Open(Content.Out()))
            throw std::runtime_error(Content.Messages);
        Door = Make("Door");
    }

    static Animator* Make(const char* controller) {
        auto* animator = SceneObject::Create("Thing")->AddComponent<Animator>();
        animator->SetController(Resources::Load<AnimatorController>(controller));
        return animator;
    }

    // Four frames last as long as the clip "Swing". Multiples of 0.25 are exact in binary, which
    // lets the tests compare times with EXPECT_EQ.
    FrameLoop Loop{0.25};
    PackedContent Content{{
        {"resources/Start.lua", "return {}"},
        {"resources/Door.lua", R"(return AnimatorController {States = {
            {Name = "Default", Transitions = {{To = "DoorOpen", If = {"DoorOpen"}}}},
            {Name = "DoorOpen", Clip = "Swing", Transitions = {{To = "Default", If = {"DoorClose"}}}},
        }})"},
        {"resources/Swing.lua", "return AnimationClip {Nodes = {{RotationY = {{0, 0}, {1, 90}}}}}"},
        {"resources/Flight.lua", R"(return AnimatorController {
            OnAtFirst = {"Ready"},
            States = {
                {Name = "Wait", Transitions = {{To = "Camera_01", If = {"IsPlay", "Ready"}}}},
                {Name = "Camera_01", Clip = "Swing", Transitions = {{To = "Camera_02", AfterEnd = true}}},
                {Name = "Camera_02", Clip = "Swing", Transitions = {{To = "Wait", IfNot = {"IsPlay"}}}},
            },
        })"},
    }};
    Animator* Door;
};

}  // namespace

TEST_F(AnimatorTest, FollowsItsSwitches) {
    Transform& door = Door->GetTransform();
    Loop.Run(2);
    EXPECT_TRUE(Door->CurrentState().IsName("Default"));
    EXPECT_GE(Door->CurrentState().NormalizedTime, 1);  // a state without a clip counts as played
    Door->SetBool("DoorOpen", true);
    EXPECT_EQ(Door->CurrentState().Name, "Default");
    Loop.Run(1);
    EXPECT_EQ(Door->CurrentState().Name, "DoorOpen");
    EXPECT_EQ(Door->CurrentState().Length, 1);
    // The frame that enters a state shows it at time 0; its time advances from the next frame on.
    EXPECT_EQ(Door->CurrentState().NormalizedTime, 0);
    // The switch has done its work: only "DoorClose" leads out of "DoorOpen", so turning this one
    // off doesn't close the door.
    Door->SetBool("DoorOpen", false);
    Loop.Run(2);
    EXPECT_EQ(Door->CurrentState().NormalizedTime, 0.5f);
    EXPECT_NEAR(door.LocalEulerAngles().y, 45, 0.01f);
    Door->Speed = 0;
    Loop.Run(2);
    EXPECT_EQ(Door->CurrentState().NormalizedTime, 0.5f);
    Door->Speed = 1;
    Loop.Run(5);
    // Five frames add 1.25 to 0.5. The time runs on past the end of the clip, while the pose holds
    // its last key.
    EXPECT_EQ(Door->CurrentState().NormalizedTime, 1.75f);
    EXPECT_NEAR(door.LocalEulerAngles().y, 90, 0.01f);  // stays open
    Door->SetBool("DoorClose", true);
    Loop.Run(1);
    EXPECT_EQ(Door->CurrentState().Name, "Default");
}

TEST_F(AnimatorTest, AssigningAControllerBeginsAnewAtOnce) {
    Animator* camera = Make("Flight");
    camera->SetBool("IsPlay", true);
    Loop.Run(1);
    EXPECT_EQ(camera->CurrentState().Name, "Camera_01");
    Loop.Run(3);
    EXPECT_EQ(camera->CurrentState().Name, "Camera_01");
    // "Camera_01" was entered at time 0 and stood at 0.75 after three more frames. This one brings
    // it to 1, the end of the clip, and changes the state within the same frame.
    Loop.Run(1);
    EXPECT_EQ(camera->CurrentState().Name, "Camera_02");

    // Even the same controller starts over: "IsPlay" is off again, and "Ready" is back on because
    // the controller lists it in OnAtFirst.
    camera->SetController(camera->Controller());
    EXPECT_EQ(camera->CurrentState().Name, "Wait");
    EXPECT_FALSE(camera->GetBool("IsPlay"));
    EXPECT_TRUE(camera->GetBool("Ready"));
    Loop.Run(3);
    EXPECT_EQ(camera->CurrentState().Name, "Wait");

    // While the component is disabled, it keeps its state and its time. When its object becomes inactive, it returns to its first state.
    camera->SetBool("IsPlay", true);
    // The first frame enters "Camera_01" and the other two bring it to 0.5.
    Loop.Run(3);
    camera->SetEnabled(false);
    Loop.Run(3);
    EXPECT_EQ(camera->CurrentState().NormalizedTime, 0.5f);
    camera->SetEnabled(true);
    camera->GetSceneObject().SetActive(false);
    EXPECT_EQ(camera->CurrentState().Name, "Wait");
    // A switch set while the object is inactive still counts once it is active again.
    camera->SetBool("IsPlay", true);
    camera->GetSceneObject().SetActive(true);
    Loop.Run(1);
    EXPECT_EQ(camera->CurrentState().Name, "Camera_01");
}

TEST_F(AnimatorTest, TellsOfUnknownParametersOnce) {
    const Logged logged(Log::Level::Warning);
    for (int i = 0; i < 3; ++i) {
        Door->SetBool("Stop", true);
        EXPECT_FALSE(Door->GetBool("Stop"));
    }
    // Six calls with the unknown name, reading and writing, leave one line between them.
    EXPECT_EQ(logged.Lines.size(), 1u);
}
