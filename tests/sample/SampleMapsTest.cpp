/*
 * Plays the sample game with a simulated finger and the back key, to check that maps can be
 * dragged, that places and signs lead somewhere, that a boss can be beaten and that a map can be
 * left at any moment. The fixture enters the game and waits for its first scene. Its helpers turn
 * place names, object names and screen points into scripts and finger events, and let frames run
 * afterwards. The tests then look at the camera, the scene objects and the logged lines. Each test
 * also collects errors from its start and expects none at its end.
 */
#include "client/actors/BubbleInfo.h"
#include "client/scenes/SceneSchedulerNative.h"
#include "client/ui/gestures/Fingrid.h"
#include "client/ui/panels/PanelManager.h"
#include "engine/device/Screen.h"
#include "engine/draw/Camera.h"
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/Logged.h"
#include "tests/sample/RunningGame.h"

#include <gmock/gmock.h>

#include <random>

namespace {

class SampleMaps : public RunningGame {
protected:
    SampleMaps() {
        Enter();
        Arrive();
    }

    void Go(const std::string& place) {
        Script("local Places = require 'Places/Places' Places.Go(Places." + place + ")");
        Arrive();
    }
    // Waits for the scene change to end, then runs 20 more frames so that the new scene can settle
    // before a test touches it.
    void Arrive() {
        RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
        Loop.Run(20);
    }
    // Moves a finger by `way`. On the way, it trembles by a pixel.
    void Drag(Vector2 from, Vector2 way) {
        InputFeed::FingerDown(0, from);
        for (int i = 1; i <= 4; ++i) {
            Loop.Run();
            // The tremble adds a pixel to y at steps 1 and 3 and nothing at steps 2 and 4, so the
            // finger still ends exactly at `from + way`.
            InputFeed::FingerMove(0, from + way * (static_cast<float>(i) / 4) + Vector2(0, static_cast<float>(i % 2)));
        }
        Loop.Run();
        InputFeed::FingerUp(0);
        Loop.Run(100);
    }
    // Aims one unit above the object's position. The object has to exist, since the result of Find
    // is used unchecked.
    void Tap(const std::string& what, int frames = 100) {
        const Vector3 place = SceneObject::Find(what)->GetTransform().Position() + Vector3(0, 1, 0);
        Tap(Vector2(Camera::Main()->WorldToScreenPoint(place)), frames);
    }
    void Tap(Vector2 place, int frames = 100) {
        InputFeed::FingerDown(0, place);
        Loop.Run();
        // The finger lifts a few pixels from where it went down, as a real one does, and this
        // still has to count as a tap.
        InputFeed::FingerUp(0, place + Vector2(3, 2));
        Loop.Run(frames);
    }
    // Follows the ray to the plane y = 0. From a height of 10 with a direction whose y is -0.5,
    // the factor is -20, so the result lies 20 directions along the ray. The ray must not be
    // level, or this divides by zero.
    static Vector3 GroundAt(Vector2 point) {
        const Ray ray = Camera::Main()->ScreenPointToRay(point);
        return ray.Origin - ray.Direction * (ray.Origin.y / ray.Direction.y);
    }
};

}  // namespace

TEST_F(SampleMaps, TheGroundStaysBelowTheFinger) {
    const Logged errors(Log::Level::Error);
    Go("Chart");
    for (const auto& [width, height] : {std::pair(1334, 750), {2400, 1080}, {1000, 1000}, {854, 480}}) {
        Screen::Resize(width, height);
        Loop.Run(20);
        Vector2 finger(static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 2);
        const float half = finger.y;
        // Moves are given in halves of the screen height, so they suit each shape. At 1334 x 750,
        // {0.4, 0} is 150 pixels in four steps of 37.5. `finger` is changed by reference, so each
        // move goes on where the last one ended.
        const auto move = [&](Vector2 way) {
            for (int i = 0; i < 4; ++i) {
                InputFeed::FingerMove(0, finger += way * half / 4);
                Loop.Run();
            }
            Loop.Run(60);
        };
        InputFeed::FingerDown(0, finger);
        Loop.Run();
        move({0.4f, 0});  // the map only moves once the finger has gone half a centimetre
        for (const Vector2 way : {Vector2(0.5f, 0), Vector2(0, -0.4f), Vector2(-0.9f, 0.3f)}) {
            // Remembers which point of the ground is below the finger now. After the move, that
            // same point must be within a tenth of half the height of the finger's new position,
            // which is 37.5 pixels at a height of 750.
            const Vector3 ground = GroundAt(finger);
            move(way);
            EXPECT_LT(Distance(Vector2(Camera::Main()->WorldToScreenPoint(ground)), finger), 0.1f * half)
                << width << " x " << height << ": " << way.x << ", " << way.y;
        }
        InputFeed::FingerUp(0);
    }

    // A short drag that begins on a place of the map doesn't lead there.
    Go("Meadow");
    Go("Chart");
    // Begins to listen only after the arrival, so that the messages of the journey don't count
    // below.
    const Logged log;
    const Vector2 place(Camera::Main()->WorldToScreenPoint(SceneObject::Find("Map/Meadow")->GetTransform().Position()));
    InputFeed::FingerDown(0, place);
    Loop.Run();
    // 0.7 centimetres is just beyond the half centimetre at which the map begins to move, so this
    // is a drag and no tap.
    InputFeed::FingerMove(0, place + Vector2(0.7f * Fingrid::ScreenPixelsPerCm(), 0));
    Loop.Run();
    InputFeed::FingerUp(0);
    Loop.Run(20);
    EXPECT_THAT(log.Lines, testing::IsEmpty());
    // A real tap on the same place does lead there, so the silence before was due to the drag.
    Tap("Map/Meadow");
    EXPECT_THAT(log.Lines, testing::Contains("info: The player travels to Meadow."));
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
}

// A new player on the isle first touches its signs. So they have to lie beside the list of people and within the
// screen, whatever its shape.
TEST_F(SampleMaps, SignsAreSeenAtTheirPlacesAndLeadThere) {
    const Logged errors(Log::Level::Error);
    // Looks the sign up anew at each call, because a reference from before a scene change would
    // point to an object that is gone.
    const auto frameOf = [](const std::string& place) -> const RectTransform& {
        return SceneObject::Find(place)->GetComponent<BubbleInfo>()->ImageBG()->GetRectTransform();
    };
    const std::string signs[] = {"To Level/Touch", "To Chart/Touch"};
    for (const auto& [width, height] : {std::pair(2400, 1080), {1024, 768}, {900, 900}, {1334, 750}}) {
        Screen::Resize(width, height);
        Go("Meadow");
        Go("Isle");
        const auto* const list = RectTransform::Of(&SceneObject::Find("UI_Isle_Panel/List")->GetTransform());
        // The list is seen by the camera of the interface and the signs by the main camera. Only
        // as screen points can the two be compared.
        const float besideList = RectTransform::WorldToScreenPoint(list->WorldCorners()[2], PanelManager::UICamera()).x;
        for (const std::string& sign : signs) {
            const auto corners = frameOf(sign).WorldCorners();
            EXPECT_TRUE(frameOf(sign).GetSceneObject().IsActiveInHierarchy()) << sign << ", " << width << " x " << height;
            EXPECT_GT(Camera::Main()->WorldToScreenPoint(corners[0]).x, besideList);
            EXPECT_LT(Camera::Main()->WorldToScreenPoint(corners[2]).x, width);
        }
    }
    for (const std::string& sign : signs) {
        // The tap on the previous sign has led away from the isle, so each sign needs a new visit.
        Go("Isle");
        const auto corners = frameOf(sign).WorldCorners();
        Tap(Vector2(Camera::Main()->WorldToScreenPoint((corners[0] + corners[2]) / 2)));
        Arrive();
        EXPECT_FALSE(SceneObject::Find("UI_Isle_Panel")) << sign;
    }
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
}

TEST_F(SampleMaps, ABossIsFoundAndFought) {
    const Logged errors(Log::Level::Error);
    const Logged log(Log::Level::Info);
    // The log is never emptied, so this tells that a line has come at some time since the start,
    // not that the last step caused it.
    const auto expect = [&log](const char* line) { EXPECT_THAT(log.Lines, testing::Contains(testing::HasSubstr(line))); };
    // Replaces the fight: the player goes to the meadow, wins after 10 seconds, and comes back.
    Script(R"(
        local Places = require 'Places/Places'
        require('Places/Battlefield').Fight = function(wild, back, onWin)
            print('They are ' .. #wild)
            StartCoroutine(function()
                Places.Go(Places.Meadow)
                WaitForSeconds(10)
                onWin()
                back()
            end)
        end
    )");
    Go("World");
    Drag({900, 300}, {-700, 0});
    Tap("Signs/boss_2");
    expect("The player stands before boss 2.");
    Drag({600, 300}, {-400, 0});
    expect("The player stands before boss 3.");
    EXPECT_FALSE(SceneObject::Find("Signs"));
    Tap(Vector2(1200, 560));  // the sky
    expect("The player sees the map again.");
    EXPECT_TRUE(SceneObject::Find("Signs/boss_3/Flag"));
    Tap("Signs/boss_3", 5);  // the camera is still on its way to the boss
    for (int press = 0; press < 2; ++press) {  // in a hurry
        InputFeed::Key({.Key = KeyCode::Escape});
        // Without the release, the second press would not be a new one.
        InputFeed::Key({.Kind = KeyEvent::What::KeyUp, .Key = KeyCode::Escape});
        Loop.Run(5);
    }
    Loop.Run(90);
    EXPECT_TRUE(SceneObject::Find("Signs"));
    EXPECT_FALSE(SceneObject::Find("UI_MessageBox_Local")) << "nobody asks whether he wants to leave the game";

    // With a quarter of a second per frame, the 10 seconds of the replaced fight pass in 40
    // frames.
    Clock::SetFixedFrameTime(0.25);
    Tap("Signs/boss_3");
    Tap("Bosses/boss_3");
    expect("They are 3");
    RunUntil(IsOpen("Signs/boss_3"));
    Arrive();
    EXPECT_FALSE(SceneObject::Find("Signs/boss_3/Flag")) << "he has won";
    const Vector3 seen = Camera::Main()->WorldToViewportPoint(SceneObject::Find("Signs/boss_3")->GetTransform().Position());
    // Viewport coordinates run from 0 to 1 across the screen, so the boss has to be between 0.5
    // and 0.9, in the right half.
    EXPECT_NEAR(seen.x, 0.7, 0.2) << "the player sees whom he has beaten";
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
}

// Whatever fingers do, and whenever the player leaves: on the next visit, the map can be dragged again.
// OMNI_FUZZ_ROUNDS=300 runs more rounds.
TEST_F(SampleMaps, CanBeLeftAtAnyMoment) {
    const Logged errors(Log::Level::Error);
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // Gives a number from 0 to `count` - 1, so `below(3)` is zero in about one of three cases.
    // `count` must not be 0.
    const auto below = [&](unsigned count) { return static_cast<int>(random() % count); };
    const auto anywhere = [&] { return Vector2(static_cast<float>(below(1334)), static_cast<float>(below(750))); };
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 25); round > 0; --round) {
        SCOPED_TRACE(round);
        Clock::SetFixedFrameTime(below(4) ? 0.05 : 0.25);
        Go(below(2) ? "World" : "Chart");
        const auto isHere = [] { return SceneObject::Find("Ombrevale") || SceneObject::Find("Chart"); };
        // Up to seven touches. They end early once one of them has led away from the map.
        for (int touch = below(8); touch > 0 && isHere(); --touch) {
            InputFeed::FingerDown(0, anywhere());
            Loop.Run(1 + below(2));
            if (below(3) == 0)
                InputFeed::FingerMove(0, anywhere());
            Loop.Run(below(3));
            InputFeed::FingerUp(0);
            Loop.Run(below(2) ? below(10) : below(120));
        }
        RunUntil([] { return !SceneSchedulerNative::IsBusy(); });
        // About two of three rounds end here, so the next one leaves the map in whatever state the
        // touches left it.
        if (below(3))
            continue;
        Go("Meadow");
        Go("World");
        Clock::SetFixedFrameTime(0.05);
        Loop.Run(100);
        const Vector3 before = Camera::Main()->GetTransform().Position();
        // Drags towards the side with more room: if the camera is left of the middle, the finger
        // goes left and pulls the view to the right. Otherwise the end of the map could stop the
        // drag.
        Drag({667, 300}, {before.x < 0 ? -400.0f : 400.0f, 0});
        EXPECT_GT(Distance(Camera::Main()->GetTransform().Position(), before), 5);
        EXPECT_TRUE(SceneObject::Find("Signs"));
    }
    EXPECT_THAT(errors.Lines, testing::IsEmpty());
}
