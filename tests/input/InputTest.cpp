/*
 * Feeds raw finger, mouse and key events to InputFeed, runs frames, and checks what Input and
 * Keyboard report in each. Events wait until the next frame takes them in. A touch shows at most
 * one phase per frame, so a quick series of events on one finger is spread over several frames,
 * while other fingers go on without delay. Key events are a queue that the test empties with
 * TakeEvent, beside the pressed and held states of the same frame.
 */
#include "engine/input/Input.h"

#include "engine/base/Format.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "tests/Print.h"
#include "tests/frame/Witness.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The touches of the next frame: finger, phase, position, movement.
std::vector<std::string> InNextFrame(FrameLoop& loop) {
    // The feed must be filled before this call, as the touches are read right after the frame has
    // run. They come in the order of Input::Touches, which isn't sorted by finger number.
    loop.Run();
    std::vector<std::string> touches;
    for (const Touch& touch : Input::Touches())
        touches.push_back(Format("{0} {1} {2} {3}", touch.FingerId, touch.Phase, touch.Position, touch.DeltaPosition));
    return touches;
}

}  // namespace

TEST(Input, ATouchGoesThroughItsPhases) {
    FrameLoop loop;
    InputFeed::FingerDown(900, {10, 20});
    // This move comes in the same frame as the touch's start, so it is held back: the first frame
    // reports Began at x = 10, and the next one Moved to 12 with a movement of 2.
    InputFeed::FingerMove(900, {12, 20});
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Began (10.0, 20.0) (0.0, 0.0)"));
    EXPECT_TRUE(Input::WasPressed());
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Moved (12.0, 20.0) (2.0, 0.0)"));
    EXPECT_FLOAT_EQ(Input::Touches()[0].DeltaTime, Clock::UnscaledDeltaTime());
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Stationary (12.0, 20.0) (0.0, 0.0)"));
    // A new finger gets the lowest free number, and keeps it when the first finger is lifted.
    InputFeed::FingerDown(5, {100, 100});
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Stationary (12.0, 20.0) (0.0, 0.0)", "1 Began (100.0, 100.0) (0.0, 0.0)"));
    EXPECT_FALSE(Input::WasPressed());
    // Lifting a finger at a new place reports the last movement with the end: from x = 12 to 20
    // gives 8, with no Moved phase in between.
    InputFeed::FingerUp(900, Vector2{20, 20});
    InputFeed::FingerMove(5, {100, 90});
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Ended (20.0, 20.0) (8.0, 0.0)", "1 Moved (100.0, 90.0) (0.0, -10.0)"));
    EXPECT_TRUE(Input::WasReleased());
    // Number 0 is free again since the first finger's Ended frame, so finger 7 gets it. Finger 5
    // still holds number 1 in the frame that cancels it, and stays ahead in the list because it
    // came earlier.
    InputFeed::FingerDown(7, {1, 1});
    InputFeed::FingerCancel(5);
    EXPECT_THAT(InNextFrame(loop), ElementsAre("1 Canceled (100.0, 90.0) (0.0, 0.0)", "0 Began (1.0, 1.0) (0.0, 0.0)"));
    // Finger 7 is down here, but fingers don't count as a held mouse button.
    EXPECT_FALSE(Input::IsMouseHeld());
}

TEST(Input, TapsQuickerThanAFrameAreNotLost) {
    FrameLoop loop;
    // Both taps are fed before any frame runs. Their four events need four frames, Began and Ended
    // for each tap. The second tap is 5 units away from the first and still raises the tap count
    // to 2.
    for (const float x : {10, 15}) {
        InputFeed::FingerDown(1, {x, 20});
        InputFeed::FingerUp(1);
    }
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Began (10.0, 20.0) (0.0, 0.0)"));
    EXPECT_EQ(Input::Touches()[0].TapCount, 1);
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Ended (10.0, 20.0) (0.0, 0.0)"));
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Began (15.0, 20.0) (0.0, 0.0)"));
    EXPECT_EQ(Input::Touches()[0].TapCount, 2);
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Ended (15.0, 20.0) (0.0, 0.0)"));
    EXPECT_THAT(InNextFrame(loop), IsEmpty());
}

TEST(Input, AFastTapperDelaysNobodyElse) {
    FrameLoop loop;
    InputFeed::FingerDown(2, {500, 0});
    loop.Run();
    // Three taps make six events for finger 1, which take six frames. Finger 2's move and lift are
    // fed after them, yet must show in the first two of these frames.
    for (int i = 0; i < 3; ++i) {
        InputFeed::FingerDown(1, {10, 20});
        InputFeed::FingerUp(1);
    }
    InputFeed::FingerMove(2, {510, 0});
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Moved (510.0, 0.0) (10.0, 0.0)", "1 Began (10.0, 20.0) (0.0, 0.0)"));
    InputFeed::FingerUp(2);
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Ended (510.0, 0.0) (0.0, 0.0)", "1 Ended (10.0, 20.0) (0.0, 0.0)"));
    // The two remaining taps now get number 0 instead of 1, since finger 2 has left and the lowest
    // free number is given out anew for each touch.
    for (int i = 0; i < 2; ++i) {
        EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Began (10.0, 20.0) (0.0, 0.0)"));
        EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Ended (10.0, 20.0) (0.0, 0.0)"));
    }
    EXPECT_THAT(InNextFrame(loop), IsEmpty());
}

TEST(Input, TheLeftMouseButtonIsAFinger) {
    FrameLoop loop;
    InputFeed::MouseMove({5, 5});
    // The right button makes no touch and doesn't count as held, though the pointer's position is
    // still known.
    InputFeed::MouseDown(PointerButton::Right, {5, 5});
    EXPECT_THAT(InNextFrame(loop), IsEmpty());
    EXPECT_EQ(Input::PointerPosition(), Vector2(5, 5));
    EXPECT_FALSE(Input::IsMouseHeld());
    InputFeed::MouseDown(PointerButton::Left, {6, 5});
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Began (6.0, 5.0) (0.0, 0.0)"));
    EXPECT_TRUE(Input::WasPressed());
    EXPECT_TRUE(Input::IsMouseHeld());
    InputFeed::MouseMove({9, 5});
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Moved (9.0, 5.0) (3.0, 0.0)"));
    // No position is given here, so the touch ends where the mouse was last, at x = 9, without
    // movement.
    InputFeed::MouseUp(PointerButton::Left);
    EXPECT_THAT(InNextFrame(loop), ElementsAre("0 Ended (9.0, 5.0) (0.0, 0.0)"));
    EXPECT_TRUE(Input::WasReleased());
    EXPECT_FALSE(Input::IsMouseHeld());
}

TEST(Input, KeysAreEventsAndStates) {
    FrameLoop loop;
    InputFeed::Key({.Key = KeyCode::Return, .Shift = true});
    InputFeed::Text("é😀");
    // Down and up arrive within one frame: the key counts as pressed in that frame, but is no
    // longer held at its end.
    InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = KeyCode::Return});
    loop.Run();
    EXPECT_TRUE(Keyboard::WasPressed(KeyCode::Return));
    EXPECT_FALSE(Keyboard::IsHeld(KeyCode::Return));
    const auto returnKey = Keyboard::TakeEvent();
    // Return brings its line feed with the key event itself; no Text call is needed for it.
    EXPECT_TRUE(returnKey->Shift && returnKey->Character == u'\n');
    std::u16string text;
    // Text comes as one event per UTF-16 code unit: one for é and two for the emoji, which is a
    // surrogate pair.
    for (int i = 0; i < 3; ++i)
        text += Keyboard::TakeEvent()->Character;
    EXPECT_EQ(text, u"é😀");
    EXPECT_EQ(Keyboard::TakeEvent()->Kind, KeyEvent::What::KeyUp);
    EXPECT_FALSE(Keyboard::TakeEvent());

    // A key that is held causes more events, but counts as pressed only once. Events that nobody has taken are gone in the next frame.
    InputFeed::Key({.Key = KeyCode::Backspace});
    loop.Run();
    // The second argument marks this as a repetition by a held key.
    InputFeed::Key({.Key = KeyCode::Backspace}, true);
    loop.Run();
    EXPECT_FALSE(Keyboard::WasPressed(KeyCode::Backspace));
    EXPECT_TRUE(Keyboard::IsHeld(KeyCode::Backspace));
    EXPECT_TRUE(Keyboard::TakeEvent());
    EXPECT_FALSE(Keyboard::TakeEvent());
}

TEST(Input, AxesStayWithinTheirEnds) {
    Input::SetAxis("Horizontal", 3);
    // NaN passes unchanged through a plain clamp, as each comparison with it is false, so it needs
    // its own treatment. It counts as 0, like an axis that was never set.
    Input::SetAxis("Vertical", std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ(Input::Axis("Horizontal"), 1);
    EXPECT_EQ(Input::Axis("Vertical"), 0);
    EXPECT_EQ(Input::Axis("Depth"), 0);
}
