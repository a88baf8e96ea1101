/*
 * Tries the gesture recognizers one kind at a time, and four kinds together, against finger
 * movements written as texts. A frame lasts 0.1 seconds and a centimetre has 100 pixels, so times
 * and lengths can be read from the texts: a finger that lifts n words after it landed was down for
 * n tenths of a second. Listeners count or note what they are told. Happened returns the notes,
 * and Seen puts the number of the frame before them. Fingrid keeps no recognizer alive, so the
 * tests hold them for as long as they are needed.
 */
#include "client/ui/gestures/FGAngleSwipeRecognizer.h"
#include "client/ui/gestures/FGAnyTouchRecognizer.h"
#include "client/ui/gestures/FGLongPressRecognizer.h"
#include "client/ui/gestures/FGOneFingerRotationRecognizer.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/FGPinchRecognizer.h"
#include "client/ui/gestures/FGSwipeRecognizer.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/FGTouchPadRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Format.h"
#include "engine/object/Class.h"
#include "tests/Print.h"
#include "tests/ui/gestures/Fingers.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Returns a listener that notes the event's name, followed by a text about the recognizer.
template <class T> auto Tell(const char* event, std::string (*text)(const T&)) {
    // Callers name T themselves, as a lambda turns into the function pointer only once T is known.
    // The event's name is kept as a pointer, so it has to be a literal or live as long as the
    // listener.
    return Callback<void(T*)>(nullptr, [event, text](T* recognizer) { See(event + text(*recognizer)); });
}
// For events whose name says enough.
template <class T> std::string Nothing(const T&) { return ""; }

// Returns a part of the screen in real pixels. Sets Fingrid's design resolution to that of the screen, as FGRect would
// scale the numbers otherwise.
FGRect Pixels(float x, float y, float width, float height) {
    // Has to come before the rectangle is made, as that is when the numbers are scaled. The
    // setting stays in the shared Fingrid afterwards.
    Fingrid::instance().SetDesignTimeResolution({static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())});
    return {x, y, width, height};
}

}  // namespace

TEST(Taps, AreQuickAndStayWhereTheyAre) {
    struct Case {
        const char* What;
        int Taps, Touches;
        const char* Frames;
        int Recognized;
    };
    // A tap may last 0.4 seconds but not 0.6. The limit on movement holds for each axis: (90, 90)
    // is 127 pixels away and still passes, while 120 along one axis fails even if the finger comes
    // back. Both taps of a double tap share one time limit, so the late one fails at 0.6 seconds
    // from the first landing to the last lift. A touch that the system cancels counts as lifted.
    constexpr Case Cases[] = {
        {"a tap", 1, 1, "d1:0:0 u1", 1},
        {"a slow one", 1, 1, "d1:0:0 . . . u1", 1},
        {"one that is too slow, then a good one", 1, 1, "d1:0:0 . . . . . u1 d1:0:0 u1", 1},
        {"less than a centimetre each way", 1, 1, "d1:0:0 m1:90:90 u1", 1},
        {"more than that", 1, 1, "d1:0:0 m1:0:120 m1:0:0 u1", 0},
        {"two single taps", 1, 1, "d1:0:0 u1 d1:0:0 u1", 2},
        {"a double tap", 2, 1, "d1:0:0 u1 d1:0:0 u1", 1},
        {"one whose second tap is late", 2, 1, "d1:0:0 u1 . . d1:0:0 . u1", 0},
        {"one that was left unfinished, then a whole one", 2, 1, "d1:0:0 u1 . . . . . d1:0:0 u1 d1:0:0 u1", 1},
        {"two fingers that land one by one", 1, 2, "d1:0:0 d2:9:9 u1 u2", 1},
        {"one of two fingers", 1, 2, "d1:0:0 u1", 0},
        {"a finger that the system took", 1, 1, "d1:0:0 c1", 1},
        {"two fingers, each for itself", 1, 1, "d1:0:0 d2:900:0 u1 u2", 2},
        {"two in one frame", 1, 1, "d1:0:0+d2:900:0 u1+u2", 2},
        {"which make no double tap", 2, 1, "d1:0:0+d2:900:0 u1+u2", 0},
        {"a double tap while another finger rests", 2, 1, "d1:0:0 . . . . . d2:900:0 u2 d2:900:0 u2 u1", 1},
    };
    Fingers fingers;
    for (const Case& each : Cases) {
        // Each case gets a recognizer of its own, which goes away at the end of the round, so no
        // half-finished tap reaches the next case.
        const auto tap = std::make_shared<FGTapRecognizer>();
        tap->numberOfTapsRequired = each.Taps;
        tap->numberOfTouchesRequired = each.Touches;
        int recognized = 0;
        tap->gestureRecognizedEvent.Add([&recognized](FGTapRecognizer*) { ++recognized; });
        Fingrid::addGestureRecognizer(tap);
        fingers.Do(each.Frames);
        EXPECT_EQ(recognized, each.Recognized) << each.What;
        fingers.Do(".");
    }
}

// Gestures while another finger is down, such as a thumb on the joystick: each belongs to one finger alone.
TEST(Gestures, OfOneFingerAreItsOwn) {
    struct Case {
        const char* Frames;
        const char* Seen;
    };
    // The numbers in Seen are the x at which the finger landed. In the third case finger 2 lands
    // first and the press waits on it. Finger 1 lands meanwhile and gets no press, though it stays
    // for 0.7 seconds. In the last case finger 1 has moved too far for a press, so the press is
    // free for finger 2. The 150 pixels of finger 1 are too short for a swipe or a stroke.
    constexpr Case Cases[] = {
        {"d1:0:0 . . . . . . d2:500:300 u2 . u1", "press 0, tap 500"},
        {"d1:0:0 d2:500:300 u2 . . . . . u1", "tap 500, press 0"},
        {"d2:500:300 d1:0:0 u2 . . . . . u1", "tap 500"},
        {"d1:0:0 m1:0:150 . . . . . d2:500:300 u2 m1:0:160 . u1", "tap 500"},
        {"d1:0:0 . . . . u1+d2:500:300 u2", "tap 0, tap 500"},
        {"d1:0:0 m1:0:150 . . . . . d2:500:300 m2:600:300 m2:700:300 u2 u1", "swipe 500, stroke 500"},
        {"d1:0:0 m1:0:150 . . . . . d2:500:300 . . . . . . . u2 u1", "press 500"},
    };
    Fingers fingers;
    for (const Case& each : Cases) {
        std::string seen;
        std::vector<std::shared_ptr<FGAbstractGestureRecognizer>> all;
        // Takes any of the four kinds, as they share the name of the event and startTouchLocation.
        const auto add = [&]<class T>(const std::shared_ptr<T>& recognizer, const char* what) {
            recognizer->gestureRecognizedEvent.Add([&seen, what](T* it) {
                // Appends in the order of recognition. For two in the same frame, that is the
                // order in which they were added, so swipe comes before stroke.
                seen += Format("{0}{1} {2:F0}", seen.empty() ? "" : ", ", what, it->startTouchLocation().x);
            });
            Fingrid::addGestureRecognizer(recognizer);
            all.push_back(recognizer);
        };
        add(std::make_shared<FGTapRecognizer>(), "tap");
        add(std::make_shared<FGLongPressRecognizer>(0.55f), "press");
        add(std::make_shared<FGSwipeRecognizer>(), "swipe");
        // With 1.9 cm, the movement from 500 to 700 is enough for the stroke in the same frame as
        // for the swipe.
        add(std::make_shared<FGAngleSwipeRecognizer>(1.9f), "stroke");
        fingers.Do(each.Frames);
        EXPECT_EQ(seen, each.Seen) << each.Frames;
        fingers.Do(".");
    }
}

TEST(LongPresses, AreRecognizedWhileTheFingerIsStillDown) {
    Fingers fingers;
    const auto press = std::make_shared<FGLongPressRecognizer>(0.45f);
    press->gestureRecognizedEvent.Add(Tell<FGLongPressRecognizer>("pressed", Nothing));
    press->gestureCompleteEvent.Add(Tell<FGLongPressRecognizer>("over", Nothing));
    Fingrid::addGestureRecognizer(press);
    fingers.Do("d1:0:0 . . . . . u1");
    // The finger lands in frame 1. In frame 5 it has been down for 0.4 seconds, which is less than
    // 0.45, so the press comes in frame 6.
    EXPECT_THAT(Seen(), ElementsAre("6 pressed", "7 over"));
    // Lifted after 0.3 seconds; the frames that follow must not complete the press. In the next
    // text, 150 pixels of movement rule it out.
    fingers.Do("d1:0:0 . . u1 . . . .");
    fingers.Do("d1:0:0 m1:150:0 . . . . . u1");
    EXPECT_THAT(Seen(), IsEmpty());
    // If a finger lands in the frame in which another one lifts, its press has to last the full time, too.
    fingers.Do("d1:0:0 . . . u1+d2:0:0 . . . u2 .");
    // Each finger is down for 0.4 seconds. Added up they would pass 0.45, which must not count.
    EXPECT_THAT(Seen(), IsEmpty());

    // With exactly one touch required, the second finger rules out the press, although the first
    // stays for 0.7 seconds.
    press->requiredTouchesCount = 1;
    fingers.Do("d1:0:0 d2:0:0 . . . . . u1+u2 .");
    EXPECT_THAT(Seen(), IsEmpty());
}

TEST(AnyTouches, EnterAndLeaveTheirPartOfTheScreen) {
    Fingers fingers;
    const auto area = std::make_shared<FGAnyTouchRecognizer>(Pixels(100, 100, 100, 100));
    area->onEnteredEvent.Add(Tell<FGAnyTouchRecognizer>("in", Nothing));
    area->onExitedEvent.Add(Tell<FGAnyTouchRecognizer>("out", Nothing));
    Fingrid::addGestureRecognizer(area);
    // The area goes from 100 to 200 on both axes. The corner (200, 200) still belongs to it, and
    // lifting inside counts as leaving.
    fingers.Do("d1:150:150 m1:250:150 m1:200:200 u1");
    EXPECT_THAT(Happened(), ElementsAre("in", "out", "in", "out"));
    // A finger that landed outside enters when it moves in.
    fingers.Do("d1:0:0 m1:110:110 u1");
    EXPECT_THAT(Happened(), ElementsAre("in", "out"));
    // A finger outside of the area moves while the one inside lifts: the lifted finger mustn't enter again.
    fingers.Do("d2:0:0 d1:150:150 m2:5:5+u1 u2");
    EXPECT_THAT(Happened(), ElementsAre("in", "out"));
    // Here the outer finger goes on moving after the inner one has lifted, and must not enter
    // either.
    fingers.Do("d1:150:150 d2:0:0 u1+m2:5:5 m2:9:9 u2");
    EXPECT_THAT(Happened(), ElementsAre("in", "out"));
}

TEST(TouchPads, SayHowFarOutTheFingerIs) {
    Fingers fingers;
    const auto pad = std::make_shared<FGTouchPadRecognizer>(Pixels(0, 0, 200, 100));
    pad->gestureRecognizedEvent.Add(Tell<FGTouchPadRecognizer>("at ", [](const FGTouchPadRecognizer& it) { return ToText(it.value); }));
    // The pad has to be reset although this listener throws, which the last two expectations
    // check.
    pad->gestureCompleteEvent.Add([](FGTouchPadRecognizer*) { throw std::runtime_error("broken"); });
    Fingrid::addGestureRecognizer(pad);
    fingers.Do("d1:100:50 m1:150:25 m1:250:50 u1");
    // The value is the distance from the centre (100, 50) in halves of the area: (150 - 100) / 100
    // = 0.5 and (25 - 50) / 50 = -0.5. At x 250 it would be 1.5, and is cut to 1.
    EXPECT_THAT(Happened(), ElementsAre("at (0.0, 0.0)", "at (0.5, -0.5)", "at (1.0, 0.0)"));
    EXPECT_TRUE(Exactly(pad->value, Vector2{}));
    EXPECT_EQ(pad->state(), FGGestureRecognizerState::Possible);
}

TEST(Pans, FollowTheMiddleOfTheFingersOnceTheyHaveComeFarEnough) {
    Fingers fingers;
    const auto pan = std::make_shared<FGPanRecognizer>();
    pan->gestureRecognizedEvent.Add(Tell<FGPanRecognizer>("by ", [](const FGPanRecognizer& it) { return ToText(it.deltaTranslation); }));
    pan->gestureCompleteEvent.Add(
        Tell<FGPanRecognizer>("over ", [](const FGPanRecognizer& it) { return ToText(it.endPoint() - it.startPoint()); }));
    Fingrid::addGestureRecognizer(pan);

    fingers.Do("d1:10:0 m1:40:0 m1:10:0 m1:20:5 u1");  // movements there and back add up
    // After 30 pixels there and 30 back, the finger has come far enough, although it is where it
    // began. The first report holds the latest step alone, and the end is measured from the
    // landing: (20, 5) - (10, 0).
    EXPECT_THAT(Happened(), ElementsAre("by (-30.0, 0.0)", "by (10.0, 5.0)", "over (10.0, 5.0)"));
    fingers.Do("d1:10:0 m1:50:0 u1");
    // 40 pixels are too few, so neither a movement nor an end is reported. The end point follows
    // the finger all the same.
    EXPECT_THAT(Happened(), IsEmpty());
    EXPECT_TRUE(Exactly(pan->endPoint(), Vector2{50, 0}));

    fingers.Do("d1:0:0+d2:100:0 m1:60:0+m2:160:0 u1 m2:170:0 u2");
    // The 170 at the end lead from x 0, where the first finger landed, to the last place of the
    // second one.
    EXPECT_THAT(Happened(), ElementsAre("by (60.0, 0.0)", "by (60.0, 0.0)", "by (10.0, 0.0)", "over (170.0, 0.0)"));
    fingers.Do("d1:0:0 m1:60:0 d2:0:0 m1:90:0 u1 u2");
    // A finger that lands during the pan stops it: neither the next movement nor the end is
    // reported.
    EXPECT_THAT(Happened(), ElementsAre("by (60.0, 0.0)"));

    // A finger that moves and lifts within one frame, as quick ones do on slow phones.
    fingers.Do("d1:0:0 m1:80:0+u1");
    EXPECT_THAT(Happened(), ElementsAre("by (80.0, 0.0)", "over (80.0, 0.0)"));

    // The next finger lands as the last one lifts.
    fingers.Do("d1:0:0 m1:60:0 u1+d2:500:0 m2:560:0 u2");
    EXPECT_THAT(Happened(), ElementsAre("by (60.0, 0.0)", "over (60.0, 0.0)", "by (60.0, 0.0)", "over (60.0, 0.0)"));

    // Now frames without movement are reported as well, and no distance is needed first. The two
    // empty frames give the two reports.
    pan->MoveIsCheckStationary = true;
    pan->minDistanceToPanCm = 0;
    fingers.Do("d1:0:0 . . u1");
    EXPECT_THAT(Happened(), ElementsAre("by (0.0, 0.0)", "by (0.0, 0.0)", "over (0.0, 0.0)"));
}

TEST(Pinches, TellEachMovementInPartsOfTheFirstDistance) {
    Fingers fingers;
    const auto pinch = std::make_shared<FGPinchRecognizer>();
    pinch->gestureRecognizedEvent.Add(Tell<FGPinchRecognizer>(
        "by ", [](const FGPinchRecognizer& it) { return Format("{0:F2} to {1:F2}", it.deltaScale, it.accumulatedScale()); }));
    pinch->gestureCompleteEvent.Add(Tell<FGPinchRecognizer>("over", Nothing));
    Fingrid::addGestureRecognizer(pinch);

    fingers.Do("d1:0:0 d2:190:0 m2:200:0 m2:300:0 m1:100:0 u2");
    // The movement from 190 to 200 starts the pinch without a report, and makes 200 the first
    // distance. Then 300 gives (300 - 200) / 200 = 0.5. When finger 1 moves to 100, the distance
    // is 200 again and the scale 1.
    EXPECT_THAT(Happened(), ElementsAre("by 0.50 to 1.50", "by -0.50 to 1.00", "over"));
    EXPECT_EQ(pinch->ToString(), "[FGPinchRecognizer] state: Possible, deltaScale: 0");
    fingers.Do("d2:200:0 m2:210:0 m2:250:0 u1+u2");  // the first finger was still there
    // Finger 1 still rests at x 100, so the first distance is 210 - 100 = 110, and the next step
    // adds 40 / 110 = 0.36.
    EXPECT_THAT(Happened(), ElementsAre("by 0.36 to 1.36", "over"));

    // Now the distance has to change by a centimetre. From 200 to 290 isn't enough, while 300
    // starts the pinch.
    pinch->minimumScaleDistanceToRecognize = 1;
    fingers.Do("d1:0:0+d2:200:0 m2:290:0 m2:290:1 u2 u1");
    EXPECT_EQ(pinch->state(), FGGestureRecognizerState::Possible);
    fingers.Do("d1:0:0+d2:200:0 m2:290:0 m2:300:0");
    EXPECT_EQ(pinch->state(), FGGestureRecognizerState::Began);
    fingers.Do("u1+u2");
    // The pinch had begun but reported no movement, so no end is reported either.
    EXPECT_THAT(Happened(), IsEmpty());
}

TEST(Rotations, TellByHowManyDegreesTwoFingersTurn) {
    Fingers fingers;
    const auto turn = std::make_shared<FGRotationRecognizer>();
    turn->gestureRecognizedEvent.Add(Tell<FGRotationRecognizer>(
        "by ", [](const FGRotationRecognizer& it) { return Format("{0:F1}, {1:F1} in all", it.deltaRotation, it.accumulatedRotation()); }));
    turn->gestureCompleteEvent.Add(Tell<FGRotationRecognizer>("over", Nothing));
    Fingrid::addGestureRecognizer(turn);

    fingers.Do("d1:0:50+d2:1000:50 m2:1000:67.46 m2:1000:32.54 u1 u2");  // 1 degree above the horizontal, then 1 below it
    // Turning against the clock counts as negative. The height of 17.46 over a width of 1000 is 1
    // degree, and going to 1 degree below gives 2 the other way.
    EXPECT_THAT(Happened(), ElementsAre("by -1.0, -1.0 in all", "by 2.0, 1.0 in all", "over"));

    turn->minimumRotationToRecognize = 10;
    fingers.Do("d1:0:0+d2:1000:0 m2:1000:141 m2:1000:213 m2:1000:249 u2");  // 8, 12 and 14 degrees
    // At 8 degrees nothing starts, and at 12 the rotation begins. The 12 degrees up to there
    // aren't counted, which leaves the 2 from 12 to 14.
    EXPECT_THAT(Happened(), ElementsAre("by -2.0, -2.0 in all", "over"));
    fingers.Do("d2:0:500 m2:500:500 m2:500:0 u1+u2");
    // Finger 1 still rests at (0, 0). The line between the fingers turns with the clock from 90
    // degrees to 45, which starts the rotation, and then to 0, which is reported as 45.
    EXPECT_THAT(Happened(), ElementsAre("by 45.0, 45.0 in all", "over"));
}

TEST(OneFingerRotations, AddUpToAWholeCircle) {
    Fingers fingers;
    const auto turn = std::make_shared<FGOneFingerRotationRecognizer>();
    turn->targetPosition = {667, 375};
    float sum = 0;
    turn->gestureRecognizedEvent.Add([&sum](FGOneFingerRotationRecognizer* it) { sum += it->deltaRotation; });
    turn->gestureCompleteEvent.Add([](FGOneFingerRotationRecognizer*) { See("over"); });
    // The derived class has an event of the same name, which hides this one. The event of the base
    // has to be named in full, and must stay silent.
    turn->FGRotationRecognizer::gestureRecognizedEvent.Add([](FGRotationRecognizer*) { See("never"); });
    Fingrid::addGestureRecognizer(turn);
    // Goes round the target in four quarters against the clock. No step may jump by a whole circle
    // where the angle changes its sign.
    fingers.Do("d1:767:375 m1:667:475 m1:567:375 m1:667:275 m1:767:375 u1");
    EXPECT_FLOAT_EQ(sum, -360);
    fingers.Do("d1:767:375 m1:667:275 u1");
    // From the right to below is a quarter with the clock: -360 + 90 = -270.
    EXPECT_FLOAT_EQ(sum, -270);
    EXPECT_THAT(Happened(), ElementsAre("over", "over"));
}

TEST(Strokes, AreRecognizedOnTheWayInAnyDirection) {
    Fingers fingers;
    const auto stroke = std::make_shared<FGAngleSwipeRecognizer>();
    stroke->gestureRecognizedEvent.Add(Tell<FGAngleSwipeRecognizer>(
        "", [](const FGAngleSwipeRecognizer& it) { return Format("{0:F1} cm at {1:F0}", it.swipeVelocity(), it.swipeAngle()); }));
    // Kept as a variable, like the next one, so that the same callback can be added several times
    // and removed again.
    const Callback<void(FGAngleSwipeRecognizer*)> up(nullptr, [stroke = stroke.get()](FGAngleSwipeRecognizer* it) {
        See("up");
        it->removeAllAngleRecongnizedEvents();  // the others are still called this time
    });
    const Callback<void(FGAngleSwipeRecognizer*)> right(nullptr, [](FGAngleSwipeRecognizer*) { See("right"); });
    stroke->addAngleRecogizedEvents(up, {0, 1}, 45);
    // The length of the direction doesn't matter: {3, 0} is simply to the right.
    stroke->addAngleRecogizedEvents(right, {3, 0}, 45);
    stroke->addAngleRecogizedEvents(right, {1, 1}, 90);
    Fingrid::addGestureRecognizer(stroke);

    fingers.Do("d1:500:500 m1:650:500 m1:750:500 m1:900:500 u1");
    // 150 pixels are too short, and 250 are recognized at once. The movement to 900 brings no
    // second report. Up is 90 degrees away, while {1, 1} is 45 away and allows 90.
    EXPECT_THAT(Happened(), ElementsAre("2.5 cm at 0", "right", "right"));
    fingers.Do("d1:500:500 m1:750:456 u1");
    // The step (250, -44) points 10 degrees below the right, which is given as 350. It is 55
    // degrees from {1, 1}, so the 90 there count to either side. For {3, 0}, the difference has to
    // be taken across 0.
    EXPECT_THAT(Happened(), ElementsAre("2.5 cm at 350", "right", "right"));
    fingers.Do("d1:500:500 m1:543:746 u1");
    // 80 degrees is 10 from up and 35 from {1, 1}, but too far from the right.
    EXPECT_THAT(Happened(), ElementsAre("2.5 cm at 80", "up", "right"));
    // The first stroke reaches 250 pixels after 0.6 seconds. The second one is quick but only 150
    // pixels long.
    fingers.Do("d1:500:500 m1:600:500 . . . . m1:750:500 u1 d1:500:500 m1:650:500 u1");  // too slow, too short
    EXPECT_THAT(Happened(), IsEmpty());

    stroke->addAngleRecogizedEvents(up, {1, 0}, 1);
    stroke->addAngleRecogizedEvents(right, {1, 0}, 1);
    stroke->addAngleRecogizedEvents(right, {1, 0}, 1);
    // Takes out both entries with this callback and leaves up in place.
    stroke->removeAngleRecognizedEvents(right);
    // With 0 there is no time limit, so a movement 0.8 seconds after the landing still counts.
    stroke->timeToSwipe = 0;
    fingers.Do("d1:500:500 . . . . . . . m1:800:500 u1");
    EXPECT_THAT(Happened(), ElementsAre("3.0 cm at 0", "up"));
}

TEST(Swipes, AreQuickLongAndStraight) {
    struct Case {
        const char* What;
        const char* Frames;
        const char* Swipe;  // empty: no swipe is recognized
    };
    // The number is the speed in centimetres a second: 200 pixels in two frames are 2 cm in 0.2
    // seconds, which is 10. The step (-50, -300) is 9 degrees off straight down and still counts
    // as Down, while (-250, -300) is 40 degrees off and counts as DownLeft. 199 pixels don't
    // suffice and 200 do, even if the finger lifts in that same frame. The curve strays 100 pixels
    // from the straight line.
    constexpr Case Cases[] = {
        {"to the right, as soon as it is long enough", "d1:500:300 m1:600:300 m1:700:300 m1:800:300 u1", "Right 10.0"},
        {"up", "d1:500:300 m1:500:600 u1", "Up 30.0"},
        {"between two directions", "d1:500:300 m1:800:600 u1", "UpRight 42.4"},
        {"down, a little to the left", "d1:500:500 m1:450:200 u1", "Down 30.4"},
        {"down and to the left", "d1:500:500 m1:250:200 u1", "DownLeft 39.1"},
        {"to the left", "d1:500:300 m1:200:330 u1", "Left 30.1"},
        {"up and to the left", "d1:500:300 m1:300:500 u1", "UpLeft 28.3"},
        {"down and to the right", "d1:500:500 m1:700:300 u1", "DownRight 28.3"},
        {"just long enough when it lifts", "d1:500:300 m1:699:300 m1:700:300+u1", "Right 10.0"},
        {"too short", "d1:500:300 m1:690:300 u1", ""},
        {"too slow", "d1:500:300 m1:600:300 . . . . m1:800:300 u1", ""},
        {"in a curve", "d1:500:300 m1:600:400 m1:700:300 u1", ""},
        {"no movement", "d1:500:300 u1", ""},
        {"two fingers, as the first one moves", "d1:500:300+d2:500:400 m1:700:300 u1+u2", "Right 20.0"},
    };
    Fingers fingers;
    for (const Case& each : Cases) {
        const auto swipe = std::make_shared<FGSwipeRecognizer>();
        std::string seen;
        swipe->gestureRecognizedEvent.Add([&seen](FGSwipeRecognizer* it) {
            seen += Format("{0} {1:F1}", it->completedSwipeDirection(), it->swipeVelocity());
        });
        Fingrid::addGestureRecognizer(swipe);
        fingers.Do(each.Frames);
        EXPECT_EQ(seen, each.Swipe) << each.What;
        fingers.Do(".");
    }

    const auto swipe = std::make_shared<FGSwipeRecognizer>(0);
    swipe->gestureRecognizedEvent.Add(Tell<FGSwipeRecognizer>("", [](const FGSwipeRecognizer& it) { return it.ToString(); }));
    // The swipe is now reported when the finger lifts. With no least length and no time limit, the
    // wait of seven frames does no harm.
    swipe->triggerWhenCriteriaMet = false;
    swipe->timeToSwipe = 0;
    Fingrid::addGestureRecognizer(swipe);
    fingers.Do("d1:500:300 m1:500:200 . . . . . . . u1");
    fingers.Do("d1:500:300 u1");  // any length will do
    // The second text has no movement at all. Its direction is the one for an angle of 0, which is
    // Right, and its speed is 0.
    EXPECT_THAT(Seen(), ElementsAre(testing::EndsWith("start point: (500.0, 300.0), end point: (500.0, 200.0)"),
                                    testing::HasSubstr("swipe direction: Right, swipe velocity: 0, ")));
    // With two fingers required, a finger that lifts alone is forgotten. One that is still down counts together with the next.
    swipe->minimumNumberOfTouches = 2;
    fingers.Do("d1:0:0 u1 d1:0:0 d2:9:0 m1:300:0 u1 u2");
    // The lone finger at the start adds nothing, and the two that are down together make one
    // swipe.
    EXPECT_EQ(Seen().size(), 1u);
}
