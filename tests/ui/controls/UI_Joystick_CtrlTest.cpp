/*
 * Feeds finger events to a joystick and checks where its parts go, what it reports, and which
 * pixels are visible. Open has to come first, since it builds the screen, finds the joystick and
 * installs the listener that counts reports. Pull then drags but leaves the finger down, so a test
 * that goes on has to lift it. The first test covers the geometry of the modes, the second how the
 * joystick appears and vanishes.
 */
#include "client/ui/controls/UI_Joystick_Ctrl.h"

#include "engine/base/Format.h"
#include "engine/device/Screen.h"
#include "engine/draw/Texture2D.h"
#include "engine/input/InputFeed.h"
#include "tests/ui/controls/ControlScreen.h"

// A joystick in the middle of the screen, with a blue base, a red stick, and a green pointer: a bar from the middle of
// the base to the stick.
class JoystickTest : public ControlScreen {
protected:
    void Open(const std::string& fields) {
        Screen::SetDpi(254);
        ControlScreen::Open(R"(Object "Joystick" {
            RectTransform {SizeDelta = {600, 600}}, UI_Joystick_Ctrl {Image_Bg = "Base", Image_Fg = "Stick", Image_Point = "Pointer", )" +
                            fields + R"(},
            Object "Base" {
                RectTransform {SizeDelta = {160, 160}}, Image {Color = {0, 0, 1, 1}},
                Object "Pointer" {RectTransform {SizeDelta = {0, 60}, Pivot = {1, 0.5}}, Image {Color = {0, 1, 0, 1}}},
                Object "Stick" {RectTransform {SizeDelta = {20, 20}}, Image {Color = {1, 0, 0, 1}}},
            },
        })");
        Joystick = Screen->GetComponentInChildren<UI_Joystick_Ctrl>();
        Joystick->OnJoystickMoveFunc = {Joystick.Get(), [this](Vector3 direction, float power) {
                                            // The getters must already give the new values when
                                            // the listener is called.
                                            EXPECT_TRUE(Exactly(direction, Joystick->Direction()));
                                            EXPECT_EQ(power, Joystick->Power());
                                            ++Reports;
                                        }};
    }
    // Puts a finger down at `from`, counted from the middle of the screen, and moves it by `way` in two frames. It doesn't lift.
    void Pull(Vector2 way, Vector2 from = {}) {
        // The way is split so that a drag reports twice. Its first half must be long enough to
        // begin a drag: the shortest here is (15, 20), or 25 pixels.
        InputFeed::FingerDown(1, Middle + from);
        Loop.Run();
        InputFeed::FingerMove(1, Middle + from + way * 0.5f);
        Loop.Run();
        InputFeed::FingerMove(1, Middle + from + way);
        Loop.Run();
    }
    // Local positions: the base counts from the middle of the joystick, the stick from the middle
    // of the base.
    Vector2 Place(const char* object) { return static_cast<Vector2>(SceneObject::Find(object)->GetTransform().LocalPosition()); }
    Color PixelAt(Vector2 fromMiddle) const {
        const Vector2 pixel = Middle + fromMiddle;
        const Keep<Texture2D> picture = new Texture2D(1, 1);
        picture->ReadPixels({pixel.x, pixel.y, 1, 1}, 0, 0);
        return picture->GetPixel(0, 0);
    }

    Ref<UI_Joystick_Ctrl> Joystick;
    int Reports = 0;
};

TEST_F(JoystickTest, ItsBaseGoesWithTheFingerAsItsModeSays) {
    struct Case {
        const char* Mode;
        Vector2 From, Way, Base, Stick;
        Vector3 Direction;
        float Power;
    };
    for (const Case& each : {
             // The stick can go 80 from the middle of the base, half the base's size. (30, 40) is
             // 50 long, so the power is 100 * 50 / 80 = 62.5, and the screen's y becomes the
             // direction's z. Longer ways are cut to (48, 64). In the first JME_Follow case the
             // finger ends at (400, 450), so the base is pulled to (400 - 48, 450 - 64) = (352,
             // 386).
             Case{"JME_Fix", {}, {30, 40}, {}, {30, 40}, {0.6f, 0, 0.8f}, 62.5f},
             Case{"JME_Fix", {300, 0}, {0, 400}, {}, {48, 64}, {0.6f, 0, 0.8f}, 100},
             Case{"JME_Free", {100, 50}, {300, 400}, {100, 50}, {48, 64}, {0.6f, 0, 0.8f}, 100},
             Case{"JME_Free", {100, 50}, {0, -80}, {100, 50}, {0, -80}, {0, 0, -1}, 100},
             Case{"JME_Follow", {100, 50}, {300, 400}, {352, 386}, {48, 64}, {0.6f, 0, 0.8f}, 100},
             Case{"JME_Follow", {100, 50}, {48, 64}, {100, 50}, {48, 64}, {0.6f, 0, 0.8f}, 100},
         }) {
        Open(std::string("m_eMode = '") + each.Mode + "'");
        Pull(each.Way, each.From);
        const std::string what = Format("{0} {1}", each.Mode, each.Way);
        EXPECT_LT(Distance(Place("Base"), each.Base), 0.01f) << what << ToText(Place("Base"));
        EXPECT_LT(Distance(Place("Stick"), each.Stick), 0.01f) << what << ToText(Place("Stick"));
        EXPECT_LT(Distance(Joystick->Direction(), each.Direction), 0.001f) << what;
        EXPECT_NEAR(Joystick->Power(), each.Power, 0.01) << what;
        // The finger is lifted and the screen destroyed before the next case, because Place finds
        // objects by name and must not meet an old "Base".
        InputFeed::FingerUp(1);
        Loop.Run(2);
        DestroyNow(Screen.Get());
    }
    // Six cases with two moves each; lifting the finger reports nothing.
    EXPECT_EQ(Reports, 12);
}

TEST_F(JoystickTest, IsSeenWhileAFingerHoldsIt) {
    Open("m_eMode = 'JME_Free'");
    EXPECT_EQ(PixelAt({}), Color::Black);
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    InputFeed::FingerMove(1, Middle + Vector2(5, 0));  // less than what begins a drag
    Loop.Run(15);
    // A visible base would cover this point, as it reaches 80 to each side.
    EXPECT_EQ(PixelAt({70, 70}), Color::Black);
    EXPECT_EQ(Reports, 0);

    InputFeed::FingerMove(1, Middle + Vector2(50, 50));
    Loop.Run(15);
    EXPECT_EQ(Reports, 15) << "also while it rests";
    EXPECT_EQ(PixelAt({-70, 70}), Color(0, 0, 1));
    EXPECT_EQ(PixelAt({50, 50}), Color(1, 0, 0));
    // The layout gives the pointer a width of 0, so green halfway to the stick means that the
    // joystick has stretched and turned it.
    EXPECT_EQ(PixelAt({25, 25}), Color(0, 1, 0)) << "the pointer, from the middle";
    EXPECT_EQ(PixelAt({-25, -25}), Color(0, 0, 1)) << "and not the other way";

    InputFeed::FingerUp(1);
    Loop.Run(2);
    EXPECT_EQ(Joystick->Direction(), Vector3());
    // Two frames after the finger has lifted, the base can still be seen. Its shade isn't fixed
    // here, so the next line compares two points of it.
    EXPECT_NE(PixelAt({-70, 70}), Color::Black);
    EXPECT_EQ(PixelAt({25, 25}), PixelAt({-70, 70})) << "the pointer has gone";
    Loop.Run(12);
    EXPECT_EQ(PixelAt({-70, 70}), Color::Black);
    EXPECT_EQ(Reports, 15);
}
