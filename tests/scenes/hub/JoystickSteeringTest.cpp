/*
 * Steers a player's character with simulated fingers on a UI_Joystick_Ctrl and checks which way it
 * then moves in the world. The fixture sets up joystick, camera and player; Pull feeds a touch and
 * its drag through InputFeed, and Running measures where the character goes over the next frames.
 * Input is acted on when Loop runs, so events with no frame between them are simultaneous to the
 * joystick, and several tests rely on that. They cover the camera's part in the direction, which
 * finger counts, and how a hold can end.
 */
#include "client/ui/controls/UI_Joystick_Ctrl.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/InputFeed.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Image.h"
#include "tests/scenes/hub/HubTest.h"

#include <cmath>

// A joystick in the lower left quarter of the screen with one button in its corner and one beside it, and a camera that looks along x.
class JoystickSteeringTest : public HubTest {
protected:
    JoystickSteeringTest()
        : HubTest({{"resources/Joystick.lua", R"(return Object "Joystick" {
              RectTransform {AnchorMin = {0, 0}, AnchorMax = {0.5, 0.5}, SizeDelta = {0, 0}},
              UI_Joystick_Ctrl {Image_Bg = "Base", Image_Fg = "Stick", Image_Point = "Pointer"}, JoystickSteering,
              Object "Base" {
                  RectTransform {SizeDelta = {160, 160}}, Image,
                  Object "Pointer" {RectTransform {SizeDelta = {0, 10}, Pivot = {1, 0.5}}, Image},
                  Object "Stick" {RectTransform {SizeDelta = {60, 60}}, Image},
              },
              Object "Mail" {RectTransform {AnchorMin = {0, 0}, AnchorMax = {0, 0}, SizeDelta = {100, 100}, Pivot = {0, 0}}, Image},
              Object "Bag" {RectTransform {AnchoredPosition = {400, 0}}, Image},
          })"}}) {
        // At 254 dots an inch, ten pixels make a millimetre, so the one pixel of trembling in Pull
        // is a tenth of a millimetre.
        Screen::SetDpi(254);
        Joystick = SceneObject::Copy(Resources::Load<SceneObject>("Joystick"));
        Joystick->SetParent(UIManager::GetInst()->GetSceneObject().Parent(), false);
        LookAlong({50, 90, 0});
        Own = Add("Own", {}, true);
        Own->IsJoyStickMode = true;
        Loop.Run(2);
    }

    // Replaces the main camera instead of turning it, so a joystick that held on to an earlier
    // camera would be found out.
    static void LookAlong(const Vector3& angles) {
        if (Camera* const old = Camera::Main())
            DestroyNow(&old->GetSceneObject());
        auto* const eye = SceneObject::Create("Eye")->AddComponent<Camera>();
        eye->SetMain(true);
        eye->GetTransform().SetEulerAngles(angles);
    }
    // Puts a finger down, moves it by `way`, and lets it tremble there.
    void Pull(int finger, Vector2 from, Vector2 way) {
        InputFeed::FingerDown(finger, from);
        Loop.Run();
        // The offset alternates 0, 1, 0, 1: a pull from (300, 200) by (0, 90) ends at (300, 291),
        // five frames after the finger came down.
        for (int frame = 0; frame < 4; ++frame, Loop.Run())
            InputFeed::FingerMove(finger, from + way + Vector2(0, static_cast<float>(frame % 2)));
    }
    // Returns in which direction the player runs: "x" along the world's x, "-z" against its z, and "" at a standstill.
    std::string Running(int frames = 4) {
        // Compares the places before and after the frames and ignores height. A way of (-0.7, 0,
        // 0.05) gives "-x": 0.7 is the longer part, and 0.05 stays below a fifth of it, 0.14. A
        // slanting way fails that check, and less than 0.1 counts as standing.
        const Vector3 before = Place(Own);
        Loop.Run(frames);
        const Vector3 way = Place(Own) - before;
        const float longer = std::max(std::abs(way.x), std::abs(way.z));
        if (longer < 0.1f)
            return "";
        const bool isAlongX = longer == std::abs(way.x);
        EXPECT_LT(std::min(std::abs(way.x), std::abs(way.z)), 0.2f * longer);
        return ((isAlongX ? way.x : way.z) < 0 ? "-" : "") + std::string(isAlongX ? "x" : "z");
    }

    Ref<SceneObject> Joystick;
    PlayerMoveController* Own;
};

TEST_F(JoystickSteeringTest, UpIsWhereTheCameraLooks) {
    Pull(1, {300, 200}, {0, 90});
    EXPECT_EQ(Running(), "x");
    EXPECT_TRUE(LooksLikeRunning(Own));
    // The same touch goes on: measured from (300, 200) it now pulls to the right, and the right of
    // a camera that looks along x is -z.
    InputFeed::FingerMove(1, {390, 200});
    Loop.Run();
    EXPECT_EQ(Running(), "-z");
    // Looking straight down, the camera's forward has no part along the ground, so the direction
    // must come from what is up on the screen, here z.
    LookAlong({90, 0, 0});  // from above
    InputFeed::FingerMove(1, {300, 500});
    Loop.Run(2);
    EXPECT_EQ(Running(), "z");
    InputFeed::FingerUp(1);
    Loop.Run();
    EXPECT_EQ(Running(), "");
    // The running animation may last a little longer than the movement, so it gets a few more
    // frames.
    Loop.Run(6);
    EXPECT_FALSE(LooksLikeRunning(Own));

    // While nobody holds the stick, other input can set the axes, and they stay so.
    InputFeed::Axis("Horizontal", -1);
    Loop.Run(2);
    EXPECT_EQ(Running(), "-x");
}

TEST_F(JoystickSteeringTest, OnlyFingersThatLandInItsPlaceMoveThePlayer) {
    Pull(1, {900, 200}, {0, 90});
    EXPECT_EQ(Running(), "") << "beside it";
    InputFeed::FingerUp(1);
    Loop.Run(2);
    // Mail covers 0 to 100 both ways from the corner, so (50, 50) is inside the joystick's area
    // and yet on a button.
    Pull(1, {50, 50}, {0, 90});
    EXPECT_EQ(Running(), "") << "on a button";
    EXPECT_EQ(Joystick->FindChild("Base")->GetComponent<Image>()->GetColor().a, 0) << "and nothing comes up there";
    InputFeed::FingerUp(1);
    Loop.Run(2);

    // Two fingers at once: one on the other button, and one on the stick.
    InputFeed::FingerDown(2, {733, 187});
    Pull(1, {300, 200}, {0, 90});
    EXPECT_EQ(Running(), "x");
    InputFeed::FingerUp(2);
    Loop.Run(2);
    // Further fingers don't change anything either, also on a button.
    for (const Vector2 place : {Vector2(400, 100), Vector2(50, 50)}) {
        // (400, 100) is free joystick area, where a finger alone could begin a pull; finger 1 has
        // to keep the stick.
        InputFeed::FingerDown(2, place);
        Loop.Run();
        EXPECT_EQ(Running(), "x");
        InputFeed::FingerUp(2);
        Loop.Run();
        EXPECT_EQ(Running(), "x");
    }
    InputFeed::FingerUp(1);
    Loop.Run(2);

    // While one finger holds the stick, another one drags beside the joystick, as if to move the camera.
    for (const bool isFirst : {false, true}) {
        // Both fingers land in the same frame, in either order, so the joystick can't simply take
        // the first or the last touch.
        if (isFirst)
            InputFeed::FingerDown(2, {1000, 600});
        InputFeed::FingerDown(1, {300, 200});
        if (!isFirst)
            InputFeed::FingerDown(2, {1000, 600});
        Loop.Run();
        // From (300, 200) this is 90 down, against the camera's view, hence "-x".
        InputFeed::FingerMove(1, {300, 110});
        InputFeed::FingerMove(2, {1000, 700});
        Loop.Run(3);
        EXPECT_EQ(Running(), "-x") << isFirst;
        InputFeed::FingerUp(2);
        Loop.Run();
        EXPECT_EQ(Running(), "-x") << isFirst;
        InputFeed::FingerDown(2, {1000, 600});
        Loop.Run();
        EXPECT_EQ(Running(), "-x") << isFirst;
        // Finger 2 is still down here, and the player must not go on because of it.
        InputFeed::FingerUp(1);
        Loop.Run(2);
        EXPECT_EQ(Running(), "") << isFirst;
        InputFeed::FingerUp(2);
        Loop.Run(2);
    }

    // At 600 by 600 the joystick covers 0 to 300 both ways, so (400, 200) is now outside it and
    // (200, 150) inside.
    Screen::Resize(600, 600);
    Loop.Run(3);
    Pull(1, {400, 200}, {0, 90});
    EXPECT_EQ(Running(), "") << "the screen has become smaller, and it with the screen";
    InputFeed::FingerUp(1);
    Loop.Run(2);
    Pull(1, {200, 150}, {0, 90});
    EXPECT_EQ(Running(), "x");
}

// On a slow phone, a thumb lifts and is back in the same frame.
TEST_F(JoystickSteeringTest, AThumbThatLandsAnewBeginsAnew) {
    Pull(1, {300, 200}, {0, 90});
    EXPECT_EQ(Running(), "x");
    // No frame runs before the touch that Pull begins with, so one finger goes and another comes
    // at once.
    InputFeed::FingerUp(1);
    Pull(2, {200, 200}, {0, -90});
    EXPECT_EQ(Running(), "-x");
    InputFeed::FingerUp(2);
    // Measured from the previous touch at (200, 200), this would be a pull to the right and give
    // "-z"; a direction kept from it would give "-x".
    InputFeed::FingerDown(1, {300, 200});
    Loop.Run(3);
    EXPECT_EQ(Running(), "") << "it only rests there";
    InputFeed::FingerDown(2, {1000, 600});
    Loop.Run();
    InputFeed::FingerUp(2);
    Loop.Run(2);
    EXPECT_EQ(Joystick->FindChild("Base")->GetComponent<Image>()->GetColor().a, 0) << "also when another one lifts";
}

// Each round holds the stick, takes it from the finger in another way, and expects a standstill.
// Only then does expectStanding lift the fingers, so that the next round begins with none down.
TEST_F(JoystickSteeringTest, ThePlayerStopsWhenItLosesTheFinger) {
    const auto hold = [this](const char* what) {
        Pull(1, {300, 200}, {0, 90});
        EXPECT_EQ(Running(), "x") << what;
    };
    const auto expectStanding = [this](const char* what) {
        Loop.Run();
        EXPECT_EQ(Running(), "") << what;
        InputFeed::FingerUp(1);
        InputFeed::FingerUp(2);
        Loop.Run(2);
    };
    hold("the system takes it");
    InputFeed::FingerCancel(1);
    expectStanding("the system takes it");
    hold("hidden");
    Joystick->SetActive(false);
    expectStanding("hidden");
    Joystick->SetActive(true);
    Loop.Run();
    // The hold ended while the joystick was hidden, so its base must not come back with it.
    EXPECT_EQ(Joystick->FindChild("Base")->GetComponent<Image>()->GetColor().a, 0);
    hold("switched off");
    Joystick->GetComponent<UI_Joystick_Ctrl>()->SetEnabled(false);
    expectStanding("switched off");
    Joystick->GetComponent<UI_Joystick_Ctrl>()->SetEnabled(true);
    hold("destroyed");
    // Has to be the last round, since no joystick is left for another hold.
    Destroy(Joystick.Get());
    expectStanding("destroyed");
    EXPECT_THAT(Errors(), IsEmpty());
}
