/*
 * Checks how Fingrid hands touches to gesture recognizers: in which order, what happens when
 * listeners change the set of recognizers or throw, and how it converts lengths. Fingers turns a
 * text into frames of input, and listeners leave notes with See, which Happened collects. The
 * tests hold their recognizers by shared_ptr, and letting go of one is itself a case here. The
 * last test feeds random input to ten kinds of recognizers and checks that, apart from taps, none
 * is left in the middle of a gesture.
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
#include "engine/draw/Camera.h"
#include "engine/events/EventSystem.h"
#include "engine/object/Class.h"
#include "engine/object/Scenes.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/Print.h"
#include "tests/ui/Screen.h"
#include "tests/ui/gestures/Fingers.h"

#include <gmock/gmock.h>

#include <map>
#include <random>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// A recognizer that notes the touches that it gets. With `takes`, and a zIndex above 0, it keeps new touches from the
// recognizers that would get them later.
class Eye final : public FGAbstractGestureRecognizer {
public:
    // With receivesAllTouches set, the expected texts list both touches even when a call is about
    // one of them, such as "d began 0 1" when only the second finger lands.
    Eye(std::string name, std::uint32_t z, bool takes = false) : Name(std::move(name)), Takes(takes) {
        zIndex = z;
        receivesAllTouches = true;
    }
    const std::string Name;
    const bool Takes;
    std::function<void()> Then;

protected:
    // The comma notes the touches first, then answers whether this recognizer keeps them.
    bool onTouchesStarted(const FGTouches& touches) override { return Note("began", touches), Takes; }
    void onTouchesMoved(const FGTouches& touches) override { Note("moved", touches); }
    void onTouchesFinished(const FGTouches& touches) override { Note("ended", touches); }
    void raiseRecognizedEvent() override {}

private:
    // Writes who was told what, with the ids of the touches. Ids start at 0, so finger 1 of a text
    // for Fingers appears as 0.
    void Note(const char* what, const FGTouches& touches) {
        std::string text = Name + " " + what;
        for (const auto& touch : touches)
            text += " " + std::to_string(touch->fingerId);
        See(text);
        // Runs inside the call from Fingrid. The exchange empties Then beforehand, so the function
        // runs once even if it throws, and it may set a new Then for the next call.
        if (Then)
            std::exchange(Then, nullptr)();
    }
};

// The order of these calls decides between recognizers of equal rank.
std::shared_ptr<Eye> Add(const char* name, std::uint32_t z = 0, bool takes = false) {
    const auto eye = std::make_shared<Eye>(name, z, takes);
    Fingrid::addGestureRecognizer(eye);
    return eye;
}

}  // namespace

TEST(Fingrid, ShowsTouchesByRankAndThoseOnTopMayKeepNewOnes) {
    Fingers fingers;
    // The ranks give the order d, b, e, a, c. As e takes new touches, a and c hear nothing of the
    // first landing.
    const auto a = Add("a"), b = Add("b", 5), c = Add("c"), d = Add("d", 9), e = Add("e", 5, true);
    fingers.Do("d1:0:0");
    EXPECT_THAT(Happened(), ElementsAre("d began 0", "b began 0", "e began 0"));
    fingers.Do("m1:1:1+d2:0:0+d3:0:0");  // Fingrid ignores a third finger
    // Touch 0 is no longer new, so its movement reaches a and c. Touch 1 lands in this frame and e
    // keeps it, so it is missing from the moved calls of e, a and c.
    EXPECT_THAT(Happened(), ElementsAre("d began 0 1", "d moved 0 1", "b began 0 1", "b moved 0 1", "e began 0 1", "e moved 0", "a moved 0",
                                        "c moved 0"));
}

TEST(Fingrid, ListenersMayAddAndRemoveRecognizersAndFail) {
    Fingers fingers;
    auto a = Add("a"), b = Add("b"), c = Add("c"), d = Add("d");
    std::shared_ptr<Eye> e;
    // Runs while Fingrid is passing the landing on. Here c goes before its turn has come, e
    // arrives during the round, and the nested updateTouches must not deliver the landing twice.
    a->Then = [&] {
        Fingrid::removeGestureRecognizer(a);
        Fingrid::removeGestureRecognizer(c);
        Fingrid::updateTouches();
        e = Add("e");
    };
    // The exception has to end at this listener, as d and e come later and still need the touch.
    b->Then = [] { throw std::runtime_error("broken"); };
    Logged logged(Log::Level::Warning);
    fingers.Do("d1:0:0");
    // The removed c is missing, and e hears of the landing in the round in which it was added.
    EXPECT_THAT(Happened(), ElementsAre("a began 0", "b began 0", "d began 0", "e began 0"));
    EXPECT_THAT(logged.Take(), ElementsAre(StartsWith("exception: broken")));
    // Its listener took a out already, so this logs an error with the description of a in
    // brackets. For null the description is empty.
    Fingrid::removeGestureRecognizer(a);
    Fingrid::removeGestureRecognizer(nullptr);
    EXPECT_THAT(logged.Take(), ElementsAre(StartsWith("error: Trying to remove gesture recognizer that has not been added: ["),
                                           "error: Trying to remove gesture recognizer that has not been added: "));
    b = nullptr;  // a recognizer that nobody holds any more gets no touches
    fingers.Do("d2:0:0");
    // Drops the notes on the landing of finger 2, so that the next expectation covers a single
    // frame.
    Happened();
    // This time the exception comes from the call about the movement. The call about the lifted
    // finger follows in the same frame, and d must still get it.
    d->Then = [] { throw std::runtime_error("broken"); };
    fingers.Do("u1+m2:9:9");
    EXPECT_THAT(Happened(), ElementsAre("d moved 0 1", "d ended 0 1", "e moved 0 1", "e ended 0 1"));
}

TEST(Fingrid, GrowsDesignersNumbersWithTheScreen) {
    Fingers fingers;
    Screen::SetResolution(1280, 720);
    fingers.Do(".");
    // The factor is 4 on this screen: x 10 becomes 40, the width 30 becomes 120, and xMax is 40 +
    // 120 = 160.
    EXPECT_EQ(
        ToText(FGRect(10, 20, 30, 40)), "FGRect: x: 40, xMax: 160, y: 80, yMax: 240, width: 120, height: 160, center: (100.0, 160.0)");
    // Made from width, height and centre. The expansion is scaled as well and goes to each side: x
    // falls from 40 to 36, and the width grows from 120 to 128.
    EXPECT_EQ(ToText(FGRect(30, 40, {25, 40}).copyWithExpansion(1)),
              "FGRect: x: 36, xMax: 164, y: 76, yMax: 244, width: 128, height: 168, center: (100.0, 160.0)");
    // Fingers sets 254 dots an inch, and 254 / 2.54 = 100.
    EXPECT_FLOAT_EQ(Fingrid::ScreenPixelsPerCm(), 100);
    Screen::SetDpi(0);
    // With a density of 0, the result is that of 160 dots an inch: 160 / 2.54 = 62.99.
    EXPECT_FLOAT_EQ(Fingrid::ScreenPixelsPerCm(), 62.992126f);

    auto* const camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    Logged logged(Log::Level::Error);
    // In a perspective view the size of a pixel in units depends on the distance, so this logs an
    // error.
    Fingrid::instance().setupPixelsToVantorUnitsMultiplierWithCamera(*camera);
    EXPECT_EQ(logged.Take().size(), 1u);
    camera->SetOrthographic(true);
    // The orthographic size is half the height of the view. So 7.2 units cover 720 pixels, which
    // makes 0.01 units a pixel.
    camera->SetOrthographicSize(3.6f);
    Fingrid::instance().setupPixelsToVantorUnitsMultiplierWithCamera(*camera);
    EXPECT_FLOAT_EQ(Fingrid::instance().pixelsToVantorUnitsMultiplier().x, 0.01f);
}

TEST_F(UiTest, GesturesKnowWhetherTheyBeganOnTheUserInterface) {
    Fingers fingers;
    AddEvents();
    Add<Image>("Panel", {-617, -325});  // in the lower left corner
    // The middle of the 1334 x 750 screen is (667, 375), where no image is. This one stands 300
    // further to the right, at (967, 375).
    Add<Image>("Button", {300, 0});
    const auto tap = std::make_shared<FGTapRecognizer>();
    tap->gestureRecognizedEvent.Add([](FGTapRecognizer* it) { See(Format("{0} {1}", it->isOnVGUI, it->isOnVGUI_Obj)); });
    Fingrid::addGestureRecognizer(tap);
    fingers.Do(". d1:667:375 u1 d1:967:375 u1");
    EXPECT_THAT(Happened(), ElementsAre("False ", "True Panel (SceneObject)"));
    // Each tap says where its own finger landed, whatever the other finger does.
    fingers.Do("d1:967:375 d2:667:375 u2 d2:667:375+u1 u2 d1:667:375+d2:967:375 u1 u2");
    // In the order in which the fingers lift: 2 in the middle, 1 on the image, 2 in the middle, 1
    // in the middle, 2 on the image.
    EXPECT_THAT(Happened(), ElementsAre("False ", "True Panel (SceneObject)", "False ", "False ", "True Panel (SceneObject)"));
    // With the canvas on this list, a tap still counts as one on the interface, but names no
    // object.
    tap->AddExcludeUIModuleList("UICanvas");
    fingers.Do("d1:967:375 u1");
    EXPECT_THAT(Happened(), ElementsAre("True "));
}

// Random touches, while listeners add and remove recognizers, or throw. No gesture reports its end without its
// beginning, and once all fingers are up, no gesture but a tap may be under way.
TEST(Fingrid, NoGestureIsLeftOverWhateverFingersAndListenersDo) {
    // All chance comes from this generator, so the same seed gives the same choices again.
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // Gives 0 to count - 1, so count has to be above 0.
    const auto pick = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    Fingers fingers;
    std::vector<std::shared_ptr<FGAbstractGestureRecognizer>> all;
    std::map<const void*, bool> isOpen;  // the recognizer has reported a beginning, and no end since
    int events = 0;

    // Declared ahead of its body, because the listeners call it, make attaches the listeners, and
    // the body calls make.
    std::function<void()> change;
    // Sets the flag before it calls change, which may throw. A gesture that reports several
    // movements comes here several times.
    const auto opens = [&](auto* it) { isOpen[it] = true, ++events, change(); };
    // A recognizer without an entry reads as false, so an end without a beginning fails here.
    const auto closes = [&](auto* it) {
        EXPECT_TRUE(isOpen[it]) << it->ToString();
        isOpen[it] = false, ++events, change();
    };
    const auto make = [&]() -> std::shared_ptr<FGAbstractGestureRecognizer> {
        // Drawn for every kind, also for those that use no area.
        const FGRect area(static_cast<float>(pick(160)), static_cast<float>(pick(90)), 160, 90);
        switch (pick(10)) {
        case 0: {
            const auto it = std::make_shared<FGTapRecognizer>();
            it->numberOfTapsRequired = 1 + pick(2);
            it->numberOfTouchesRequired = 1 + pick(2);
            // A tap has no end to report, so it is counted without a flag.
            it->gestureRecognizedEvent.Add([&](FGTapRecognizer*) { ++events, change(); });
            return it;
        }
        case 1: {
            // The last argument is -1, 0 or 1.
            const auto it = std::make_shared<FGLongPressRecognizer>(0.25f, 1, pick(3) - 1);
            it->gestureRecognizedEvent.Add(opens);
            it->gestureCompleteEvent.Add(closes);
            return it;
        }
        case 2: {
            const auto it = std::make_shared<FGPanRecognizer>(0.1f);
            it->minimumNumberOfTouches = 1 + pick(2);
            it->gestureRecognizedEvent.Add(opens);
            it->gestureCompleteEvent.Add(closes);
            return it;
        }
        case 3: {
            const auto it = std::make_shared<FGTouchPadRecognizer>(area);
            it->gestureRecognizedEvent.Add(opens);
            it->gestureCompleteEvent.Add(closes);
            return it;
        }
        case 4: {
            const auto it = std::make_shared<FGPinchRecognizer>();
            it->minimumScaleDistanceToRecognize = static_cast<float>(pick(2));
            it->gestureRecognizedEvent.Add(opens);
            it->gestureCompleteEvent.Add(closes);
            return it;
        }
        case 5: {
            const auto it = std::make_shared<FGRotationRecognizer>();
            it->minimumRotationToRecognize = static_cast<float>(pick(2) * 30);
            it->gestureRecognizedEvent.Add(opens);
            it->gestureCompleteEvent.Add(closes);
            return it;
        }
        case 6: {
            const auto it = std::make_shared<FGOneFingerRotationRecognizer>();
            it->gestureRecognizedEvent.Add(opens);
            it->gestureCompleteEvent.Add(closes);
            return it;
        }
        case 7: {
            const auto it = std::make_shared<FGAngleSwipeRecognizer>();
            it->gestureRecognizedEvent.Add([&](FGAngleSwipeRecognizer*) { ++events, change(); });
            // One stroke may call change twice: through the general event and through this one for
            // its direction.
            it->addAngleRecogizedEvents([&](FGAngleSwipeRecognizer*) { ++events, change(); }, {1, 0}, 90);
            return it;
        }
        case 8: {
            const auto it = std::make_shared<FGSwipeRecognizer>(static_cast<float>(pick(3)));
            it->minimumNumberOfTouches = 1 + pick(2);
            it->triggerWhenCriteriaMet = pick(2) == 0;
            it->gestureRecognizedEvent.Add([&](FGSwipeRecognizer*) { ++events, change(); });
            return it;
        }
        // Just 9 is left for this case, as pick(10) gives 0 to 9.
        default: {
            const auto it = std::make_shared<FGAnyTouchRecognizer>(area);
            it->onEnteredEvent.Add(opens);
            it->onExitedEvent.Add(closes);
            return it;
        }
        }
    };
    // Called by the test and from inside listeners. Of the 40 numbers, 0 to 2 add a recognizer, 3
    // and 4 take one out, 5 throws, and the rest do nothing. Once twelve are held, 0 to 2 take one
    // out as well, which keeps the list short.
    change = [&] {
        const int what = pick(40);
        if (what < 3 && all.size() < 12) {
            all.push_back(make());
            all.back()->zIndex = static_cast<std::uint32_t>(pick(3));
            Fingrid::addGestureRecognizer(all.back());
        } else if (what < 5 && !all.empty()) {
            // This may be the very recognizer whose listener is running.
            const auto gone = all.begin() + pick(static_cast<int>(all.size()));
            // Half of the time the test just lets go of the recognizer, without telling Fingrid.
            if (pick(2))
                Fingrid::removeGestureRecognizer(*gone);
            all.erase(gone);
        } else if (what == 5) {
            throw std::runtime_error("broken");
        }
    };

    const auto place = [&] { return Vector2{static_cast<float>(pick(1334)), static_cast<float>(pick(750))}; };
    for (int round = 0, rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 200); round < rounds; ++round) {
        for (int frame = 0; frame < 12; ++frame) {
            // The events need not fit together: a finger may lift that isn't down, or land twice.
            // Half of the picks do nothing.
            for (int finger = 1; finger <= 3; ++finger)
                switch (pick(8)) {
                case 0: InputFeed::FingerDown(finger, place()); break;
                case 1: InputFeed::FingerMove(finger, place()); break;
                case 2: InputFeed::FingerUp(finger); break;
                case 3: InputFeed::FingerCancel(finger); break;
                default: break;
                }
            // This call doesn't come from a listener, so nothing else would catch its exception.
            try {
                change();
            } catch (const std::runtime_error&) {
            }
            fingers.Loop.Run();
        }
        // Lifts whatever is still down, then gives half a second in which gestures can end.
        fingers.Do("u1+u2+u3 . . . . .");
        // A tap recognizer may still be waiting for a second tap, so its state isn't checked.
        for (const auto& each : all)
            if (!dynamic_cast<FGTapRecognizer*>(each.get()))
                ASSERT_EQ(each->state(), FGGestureRecognizerState::Possible) << round << ": " << each->ToString();
    }
    // Makes sure that the checks above had something to look at. A run with very few rounds may
    // not reach this number.
    EXPECT_GT(events, 100);
}
