#include "client/ui/gestures/FGAnyTouchRecognizer.h"
#include "client/ui/gestures/FGLongPressRecognizer.h"
#include "client/ui/gestures/FGPanRecognizer.h"
#include "client/ui/gestures/FGTapRecognizer.h"
#include "client/ui/gestures/FGTouchPadRecognizer.h"
#include "client/ui/gestures/Fingrid.h"
#include "engine/base/Format.h"
#include "tests/Print.h"
#include "tests/ui/gestures/Fingers.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The events of a recognizer, each as its name and what it has to say.
template <class T> auto Tell(const char* event, std::string (*text)(const T&)) {
    return Callback<void(T*)>(nullptr, [event, text](T* recognizer) { See(event + text(*recognizer)); });
}
template <class T> std::string Nothing(const T&) { return ""; }

// Part of the screen in its own pixels.
FGRect Pixels(float x, float y, float width, float height) {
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
    };
    Fingers fingers;
    for (const Case& each : Cases) {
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

TEST(LongPresses, AreRecognizedWhileTheFingerIsStillDown) {
    Fingers fingers;
    const auto press = std::make_shared<FGLongPressRecognizer>(0.45f);
    press->gestureRecognizedEvent.Add(Tell<FGLongPressRecognizer>("pressed", Nothing));
    press->gestureCompleteEvent.Add(Tell<FGLongPressRecognizer>("over", Nothing));
    Fingrid::addGestureRecognizer(press);
    fingers.Do("d1:0:0 . . . . . u1");
    EXPECT_THAT(Seen(), ElementsAre("6 pressed", "7 over"));
    fingers.Do("d1:0:0 . . u1 . . . .");
    fingers.Do("d1:0:0 m1:150:0 . . . . . u1");
    EXPECT_THAT(Seen(), IsEmpty());
    // A press that follows in the frame in which another one ends has all its time.
    fingers.Do("d1:0:0 . . . u1+d2:0:0 . . . u2 .");
    EXPECT_THAT(Seen(), IsEmpty());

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
    fingers.Do("d1:150:150 m1:250:150 m1:200:200 u1");
    EXPECT_THAT(Happened(), ElementsAre("in", "out", "in", "out"));
    fingers.Do("d1:0:0 m1:110:110 u1");
    EXPECT_THAT(Happened(), ElementsAre("in", "out"));
    // The second finger moves while the first one lifts: that one doesn't come back.
    fingers.Do("d2:0:0 d1:150:150 m2:5:5+u1 u2");
    EXPECT_THAT(Happened(), ElementsAre("in", "out"));
    fingers.Do("d1:150:150 d2:0:0 u1+m2:5:5 m2:9:9 u2");
    EXPECT_THAT(Happened(), ElementsAre("in", "out"));
}

TEST(TouchPads, SayHowFarOutTheFingerIs) {
    Fingers fingers;
    const auto pad = std::make_shared<FGTouchPadRecognizer>(Pixels(0, 0, 200, 100));
    pad->gestureRecognizedEvent.Add(Tell<FGTouchPadRecognizer>("at ", [](const FGTouchPadRecognizer& it) { return ToText(it.value); }));
    pad->gestureCompleteEvent.Add([](FGTouchPadRecognizer*) { throw std::runtime_error("broken"); });
    Fingrid::addGestureRecognizer(pad);
    fingers.Do("d1:100:50 m1:150:25 m1:250:50 u1");
    EXPECT_THAT(Happened(), ElementsAre("at (0.0, 0.0)", "at (0.5, -0.5)", "at (1.0, 0.0)"));
    EXPECT_TRUE(Exactly(pad->value, Vector2{}));
    EXPECT_EQ(pad->state(), FGGestureRecognizerState::Possible);
}

TEST(Pans, FollowTheMiddleOfTheFingersOnceTheyHaveComeFarEnough) {
    Fingers fingers;
    const auto pan = std::make_shared<FGPanRecognizer>();
    pan->gestureRecognizedEvent.Add(
        Tell<FGPanRecognizer>("by ", [](const FGPanRecognizer& it) { return ToText(it.deltaTranslation); }));
    pan->gestureCompleteEvent.Add(
        Tell<FGPanRecognizer>("over ", [](const FGPanRecognizer& it) { return ToText(it.endPoint() - it.startPoint()); }));
    Fingrid::addGestureRecognizer(pan);

    fingers.Do("d1:10:0 m1:40:0 m1:10:0 m1:20:5 u1");  // there and back counts
    EXPECT_THAT(Happened(), ElementsAre("by (-30.0, 0.0)", "by (10.0, 5.0)", "over (10.0, 5.0)"));
    fingers.Do("d1:10:0 m1:50:0 u1");
    EXPECT_THAT(Happened(), IsEmpty());
    EXPECT_TRUE(Exactly(pan->endPoint(), Vector2{50, 0}));

    fingers.Do("d1:0:0+d2:100:0 m1:60:0+m2:160:0 u1 m2:170:0 u2");
    EXPECT_THAT(Happened(), ElementsAre("by (60.0, 0.0)", "by (60.0, 0.0)", "by (10.0, 0.0)", "over (170.0, 0.0)"));
    fingers.Do("d1:0:0 m1:60:0 d2:0:0 m1:90:0 u1 u2");
    EXPECT_THAT(Happened(), ElementsAre("by (60.0, 0.0)"));

    pan->MoveIsCheckStationary = true;
    pan->minDistanceToPanCm = 0;
    fingers.Do("d1:0:0 . . u1");
    EXPECT_THAT(Happened(), ElementsAre("by (0.0, 0.0)", "by (0.0, 0.0)", "over (0.0, 0.0)"));
}
