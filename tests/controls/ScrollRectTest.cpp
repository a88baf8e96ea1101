#include "engine/controls/ScrollRect.h"

#include "engine/base/Random.h"
#include "engine/controls/Button.h"
#include "engine/controls/Scrollbar.h"
#include "engine/controls/Slider.h"
#include "engine/events/EventSystem.h"
#include "engine/events/PointerEvent.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiUpdate.h"
#include "tests/Fuzz.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

#include <cmath>

using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

namespace {

std::string Text(float value) { return std::to_string(std::lround(value * 10000)); }

// A view of 200 x 150 units, whose content is 260 units high. At first, their upper edges meet. One unit is one pixel.
class ScrollRectTest : public UiTest {
protected:
    ScrollRectTest() {
        System = AddEvents();
        System->SetDragThreshold(5);
        Rect = &AddRect("view", {}, {200, 150});
        Rect->GetSceneObject().AddComponent<Image>();
        Content = &AddRect("content", {}, {200, 260}, Rect);
        Content->SetAnchors({0.5f, 1}, {0.5f, 1});
        Content->SetPivot({0.5f, 1});
        BarX = Add<Scrollbar>("bar x", {0, 200});
        BarY = Add<Scrollbar>("bar y", {200, 0});
        View = Rect->GetSceneObject().AddComponent<ScrollRect>();
        View->SetContent(Content);
        View->SetHorizontalBar(BarX);
        View->SetVerticalBar(BarY);
        View->OnValueChanged.Add([](Vector2 value) { See("view " + Text(value.x) + " " + Text(value.y)); });
        BarY->OnValueChanged.Add([](float value) { See("bar " + Text(value)); });
        Loop.Run(2);
        Seen();
    }

    float Y() const { return Content->AnchoredPosition().y; }
    void SetY(float y) { Content->SetAnchoredPosition({0, y}); }
    float Normalized() const { return View->NormalizedPosition(RectAxis::Vertical); }
    std::vector<std::string> InNextFrame() {
        Seen();
        Loop.Run();
        return Happened();
    }

    FrameLoop Loop;
    EventSystem* System;
    RectTransform *Rect, *Content;
    ScrollRect* View;
    Scrollbar *BarX, *BarY;
};

}  // namespace

TEST_F(ScrollRectTest, PositionsAndBars) {
    EXPECT_EQ(BarY->Value(), 1);
    EXPECT_NEAR(BarY->Size(), 0.5769f, 1e-4f);
    EXPECT_EQ(BarX->Size(), 1);
    View->SetMovement(ScrollMovement::Unrestricted);  // content stays where it is put
    const struct {
        float Y, Position, Bar;
    } cases[] = {{-10, 1.0909f, 1}, {0, 1, 1}, {0.009f, 1, 1}, {55, 0.5f, 0.5f}, {109.995f, 0, 0}, {110, 0, 0}, {121, -0.1f, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Y);
        SetY(c.Y);
        EXPECT_NEAR(Normalized(), c.Position, 1e-4f);
        if (c.Position == 0 || c.Position == 1) {
            EXPECT_EQ(Normalized(), c.Position);
        }
        Loop.Run();
        EXPECT_EQ(Y(), c.Y);
        EXPECT_EQ(BarY->Value(), c.Bar);
        EXPECT_NEAR(BarY->Size(), 0.5769f, 1e-4f);
    }
}

TEST_F(ScrollRectTest, ContentThatFitsRestsByItsPivot) {
    Content->SetSizeDelta({200, 100});
    Loop.Run();
    EXPECT_EQ(Y(), 0);
    EXPECT_EQ(BarY->Size(), 1);
    EXPECT_EQ(Normalized(), 0);
    View->SetNormalizedPosition(RectAxis::Vertical, 0.3f);
    EXPECT_EQ(Y(), 0);
    SetY(-10);  // pulled down, as players do to load older messages of a short chat
    EXPECT_EQ(Normalized(), 1);
    SetY(10);
    EXPECT_EQ(Normalized(), 0);
    Loop.Run(60);
    EXPECT_EQ(Y(), 0);
    Content->SetPivot({0.5f, 0});
    View->SetNormalizedPosition(RectAxis::Vertical, 0);
    EXPECT_EQ(Y(), -150);
}

TEST_F(ScrollRectTest, WritesMoveTheContentAtOnceAndAreToldInTheNextPass) {
    View->SetVelocity({0, 500});
    View->SetNormalizedPosition(RectAxis::Vertical, 0.5f);
    EXPECT_NEAR(Y(), 55, 1e-4f);
    EXPECT_EQ(View->Velocity().y, 0);
    EXPECT_THAT(Seen(), IsEmpty());
    EXPECT_THAT(InNextFrame(), ElementsAre("bar 5000", "view 0 5000"));
    EXPECT_THAT(InNextFrame(), IsEmpty());

    // A scroll bar keeps exactly the value that was set, until something else moves the content.
    for (const float value : {0.1f, 1 / 3.0f, 0.7f}) {
        View->SetVelocity({0, 500});
        BarY->SetValue(value);
        EXPECT_NEAR(Y(), 110 * (1 - value), 1e-4f);
        EXPECT_EQ(View->Velocity().y, 0);
        EXPECT_THAT(Seen(), testing::SizeIs(1));
        EXPECT_THAT(InNextFrame(), ElementsAre("view 0 " + Text(value)));
        EXPECT_EQ(BarY->Value(), value);
    }
    const float y = Y();
    BarY->SetValue(0.7f);
    View->SetNormalizedPosition(RectAxis::Vertical, NAN);
    BarY->SetValue(NAN);
    EXPECT_EQ(Y(), y);
    EXPECT_THAT(InNextFrame(), IsEmpty());

    // A new size of the content is reported, too. If a listener then moves the content, that is reported in the next frame.
    View->OnValueChanged.Add([this](Vector2) { SetY(0); });
    Content->SetSizeDelta({200, 370});
    EXPECT_THAT(InNextFrame(), ElementsAre("bar 8500", "view 0 8500"));
    EXPECT_THAT(InNextFrame(), ElementsAre("bar 10000", "view 0 10000"));
    EXPECT_THAT(InNextFrame(), IsEmpty());
}

TEST_F(ScrollRectTest, FollowsAFingerGlidesAndComesToRest) {
    Content->SetSizeDelta({200, 5000});
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    for (int i = 1; i <= 6; ++i) {
        InputFeed::FingerMove(1, Middle + Vector2{0, 10.0f * i});
        Loop.Run();
        EXPECT_NEAR(Y(), 10 * i, 1e-3f);
    }
    EXPECT_EQ(Content->AnchoredPosition().x, 0);
    InputFeed::FingerUp(1);
    Loop.Run();
    EXPECT_GT(View->Velocity().y, 300);
    const float released = Y();
    float last = released - 1;
    int frames = 0;
    while (View->Velocity().y != 0 && ++frames < 1000) {
        EXPECT_GT(Y(), last);
        last = Y();
        Loop.Run();
    }
    EXPECT_LT(frames, 300);
    const float rest = Y();
    Loop.Run(10);
    EXPECT_EQ(Y(), rest);

    // A press stops content that glides. Without inertia, content doesn't glide at all.
    View->SetVelocity({0, 500});
    Loop.Run();
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    const float held = Y();
    Loop.Run(5);
    EXPECT_EQ(Y(), held);
    InputFeed::FingerUp(1);
    View->SetVelocity({0, 500});
    View->SetInertia(false);
    Loop.Run(5);
    EXPECT_EQ(Y(), held);
    View->SetInertia(true);
    EXPECT_EQ(View->Velocity().y, 0);
}

// At any frame rate, content glides about as far as the finger's speed suggests.
TEST_F(ScrollRectTest, ASwipeGoesAsFarOnSlowFrames) {
    Content->SetSizeDelta({200, 100'000});
    for (const int framesPerSecond : {60, 30, 20, 10})
        for (const float swipeSeconds : {0.07f, 0.15f})
            for (const float landsAt : {0.0f, 0.3f, 0.6f, 0.9f}) {  // parts of a frame
                SCOPED_TRACE(testing::Message() << framesPerSecond << " a second, swipe " << swipeSeconds << ", at " << landsAt);
                Clock::SetFixedFrameTime(1.0 / framesPerSecond);
                SetY(0);
                InputFeed::FingerDown(1, Middle);
                // The screen reports the finger 120 times a second. Each frame takes over what has come since the last one.
                constexpr float Way = 150;
                const float frame = 1.0f / framesPerSecond;
                float frameEnd = frame * (1 - landsAt);
                for (float time = 0; time < swipeSeconds; time += 1 / 120.0f) {
                    for (; time > frameEnd; frameEnd += frame)
                        Loop.Run();
                    InputFeed::FingerMove(1, Middle + Vector2{0, Way * time / swipeSeconds});
                }
                InputFeed::FingerUp(1, Middle + Vector2{0, Way});
                Loop.Run(5 * framesPerSecond);
                EXPECT_EQ(View->Velocity().y, 0);
                const float expected = Way + 0.5f * Way / swipeSeconds;
                EXPECT_GT(Y(), 0.5f * expected);
                EXPECT_LT(Y(), 2.1f * expected);
            }
}

// The content moves during a drag, as when older messages arrive in a chat: the drag goes on from there, and the jump doesn't count as
// speed.
TEST_F(ScrollRectTest, ADragGoesOnFromWhereTheContentIsMoved) {
    Content->SetSizeDelta({200, 5000});
    SetY(1000);
    InputFeed::FingerDown(1, Middle);
    for (int i = 1; i <= 6; ++i) {
        InputFeed::FingerMove(1, Middle + Vector2{0, 10.0f * i});
        Loop.Run();
    }
    EXPECT_NEAR(Y(), 1060, 1e-3f);
    Content->SetSizeDelta({200, 6000});
    SetY(2060);
    Loop.Run();
    EXPECT_NEAR(Y(), 2060, 1e-3f);
    InputFeed::FingerMove(1, Middle + Vector2{0, 70});
    Loop.Run();
    EXPECT_NEAR(Y(), 2070, 1e-3f);
    InputFeed::FingerUp(1);
    Loop.Run();
    EXPECT_GT(View->Velocity().y, 200);
    EXPECT_LT(View->Velocity().y, 600);

    // More content is added at the end, beyond which a finger has pulled: the content keeps its place, and follows the
    // finger without resistance.
    Content->SetSizeDelta({200, 260});
    SetY(110);
    View->StopMovement();
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    InputFeed::FingerMove(1, Middle + Vector2{0, 60});
    Loop.Run();
    const float pulled = Y();
    EXPECT_LT(pulled, 110 + 40);
    Content->SetSizeDelta({200, 1000});
    InputFeed::FingerMove(1, Middle + Vector2{0, 70});
    Loop.Run();
    EXPECT_NEAR(Y(), pulled + 10, 1e-3f);

    // The drag goes on when the view is disabled and enabled again.
    View->SetEnabled(false);
    View->SetEnabled(true);
    InputFeed::FingerMove(1, Middle + Vector2{0, 80});
    Loop.Run();
    EXPECT_NEAR(Y(), pulled + 20, 1e-3f);
}

TEST_F(ScrollRectTest, OfTwoThumbsTheNewerLeads) {
    Content->SetSizeDelta({200, 5000});
    const Vector2 left = Middle - Vector2{50, 0}, right = Middle + Vector2{50, 0};
    const auto drag = [this](int finger, Vector2 to) {
        InputFeed::FingerMove(finger, to);
        Loop.Run();
    };
    InputFeed::FingerDown(1, left);
    Loop.Run();
    drag(1, left + Vector2{0, 50});
    InputFeed::FingerDown(2, right);
    Loop.Run();
    drag(2, right + Vector2{0, 20});
    EXPECT_NEAR(Y(), 70, 1e-3f);
    drag(1, left + Vector2{0, 90});  // the older finger moves nothing now
    EXPECT_NEAR(Y(), 70, 1e-3f);
    // When the newer finger is lifted, the other one moves the content on from where it is.
    InputFeed::FingerUp(2);
    Loop.Run();
    drag(1, left + Vector2{0, 100});
    EXPECT_NEAR(Y(), 80, 1e-3f);
    InputFeed::FingerDown(2, right);
    Loop.Run();
    drag(2, right + Vector2{0, 20});
    InputFeed::FingerUp(1);
    Loop.Run();
    for (int i = 2; i <= 6; ++i)
        drag(2, right + Vector2{0, 20.0f * i});
    EXPECT_NEAR(Y(), 200, 1e-3f);
    InputFeed::FingerUp(2);
    Loop.Run();
    EXPECT_GT(View->Velocity().y, 800);
}

TEST_F(ScrollRectTest, ATapThatStopsItIsNoClick) {
    Content->SetSizeDelta({200, 5000});
    RectTransform& row = AddRect("row", {}, {200, 5000}, Content);
    row.GetSceneObject().AddComponent<Image>();
    row.GetSceneObject().AddComponent<Button>()->OnClick.Add([] { See("click"); });
    for (const float speed : {2000.0f, 100.0f}) {
        View->SetVelocity({0, speed});
        Loop.Run();
        InputFeed::FingerDown(1, Middle);
        Loop.Run();
        EXPECT_EQ(View->Velocity().y, 0);
        Seen();
        InputFeed::FingerUp(1);
        Loop.Run();
        EXPECT_EQ(std::ranges::count(Happened(), "click"), speed < 1000);
    }
}

TEST_F(ScrollRectTest, AFingerOnAControlInItStopsIt) {
    Content->SetSizeDelta({200, 5000});
    RectTransform& row = AddRect("row", {}, {200, 5000}, Content);
    row.GetSceneObject().AddComponent<Image>();
    row.GetSceneObject().AddComponent<Slider>();  // takes drags itself
    View->SetVelocity({0, 500});
    Loop.Run(5);
    EXPECT_GT(Y(), 30);
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    const float held = Y();
    Loop.Run(5);
    EXPECT_EQ(Y(), held);
}

TEST_F(ScrollRectTest, AFingerOnARowThatLiesOnItsSideMovesWhatItMovesAlong) {
    View->SetHorizontal(false);
    RectTransform& row = AddRect("row", {}, {200, 260}, Content);
    row.GetSceneObject().AddComponent<Image>();
    RectTransform& cards = AddRect("cards", {}, {500, 260}, &row);
    ScrollRect* const inner = row.GetSceneObject().AddComponent<ScrollRect>();
    inner->SetContent(&cards);
    inner->SetVertical(false);
    const auto drag = [&](Vector2 way) {
        const float x = cards.AnchoredPosition().x, y = Y();
        InputFeed::FingerDown(1, Middle);
        Loop.Run();
        InputFeed::FingerMove(1, Middle + way);
        Loop.Run();
        const Vector2 moved{cards.AnchoredPosition().x - x, Y() - y};
        InputFeed::FingerUp(1);
        Loop.Run(100);
        return moved;
    };
    EXPECT_EQ(drag({5, 40}), Vector2(0, 40));
    EXPECT_EQ(drag({-40, 5}), Vector2(-40, 0));
    inner->SetHorizontal(false);
    EXPECT_EQ(drag({5, 40}), Vector2(0, 0)) << "it is there to hear of all drags";
    inner->SetHorizontal(true);
    View->SetEnabled(false);
    EXPECT_NEAR(drag({5, 40}).x, 5, 0.01) << "nothing else wants it";
}

TEST_F(ScrollRectTest, ReturnsExactlyFromBeyondItsEnds) {
    for (const bool inertia : {true, false}) {
        SCOPED_TRACE(inertia);
        View->SetInertia(inertia);
        InputFeed::FingerDown(1, Middle);
        Loop.Run();
        InputFeed::FingerMove(1, Middle - Vector2{0, 10});
        Loop.Run();
        InputFeed::FingerMove(1, Middle - Vector2{0, 60});
        Loop.Run(20);
        const float pulled = Y();
        EXPECT_LT(pulled, -10);
        EXPECT_GT(pulled, -40);  // against resistance
        EXPECT_EQ(BarY->Value(), 1);
        InputFeed::FingerUp(1);
        Loop.Run();
        // Content that a finger catches on its way back stays under the finger.
        InputFeed::FingerDown(1, Middle);
        InputFeed::FingerMove(1, Middle - Vector2{0, 5});
        Loop.Run();
        EXPECT_NEAR(Y(), pulled, 3);
        InputFeed::FingerUp(1);
        Loop.Run(60);
        EXPECT_EQ(Y(), 0);
        EXPECT_EQ(Normalized(), 1);
        EXPECT_EQ(View->Velocity().y, 0);
        EXPECT_THAT(InNextFrame(), IsEmpty());
    }
    SetY(130);
    Loop.Run(60);
    EXPECT_EQ(Y(), 110);
    // The content is far out of view, as after most of it was removed: it returns from the view's edge, not all the way.
    SetY(5000);
    Loop.Run();
    EXPECT_LT(Y(), 110 + 150);
    Loop.Run(60);
    EXPECT_EQ(Y(), 110);
    // Content that glides beyond an end springs back, also when frames are long.
    Clock::SetFixedFrameTime(0.25);
    View->SetInertia(true);
    SetY(50);
    View->SetVelocity({0, 2000});
    for (int i = 0; i < 10; ++i) {
        Loop.Run();
        EXPECT_LT(Y(), 110 + 75);
    }
    EXPECT_EQ(Y(), 110);
    Clock::SetFixedFrameTime(1.0 / 60);
    View->SetMovement(ScrollMovement::Clamped);
    SetY(130);
    Loop.Run();
    EXPECT_EQ(Y(), 110);
}

// While a list returns from beyond its end, items are added there, and the content is moved so that the same items stay in view. It stays
// where it was moved.
TEST_F(ScrollRectTest, AReturnEndsWhereTheContentIsMovedInside) {
    SetY(-40);
    Loop.Run(3);
    EXPECT_GT(View->Velocity().y, 50);
    Content->SetSizeDelta({200, 460});
    SetY(Y() + 200);
    const float y = Y();
    Loop.Run(5);
    EXPECT_EQ(Y(), y);
    EXPECT_EQ(View->Velocity().y, 0);
}

TEST_F(ScrollRectTest, ADragThatIsNeverEndedEndsWithItsPointer) {
    // A card in the list may pass its drag on to the view, and never call OnEndDrag.
    auto pointer = std::make_shared<PointerEvent>();
    pointer->Position = Middle;
    pointer->IsDragging = true;
    View->OnBeginDrag(*pointer);
    pointer->Position = Middle + Vector2{0, -60};
    View->OnDrag(*pointer);
    Loop.Run(5);
    EXPECT_LT(Y(), -10);
    pointer->IsDragging = false;
    Loop.Run(60);
    EXPECT_EQ(Y(), 0);

    // Only the left mouse button drags.
    pointer->Button = PointerButton::Right;
    pointer->IsDragging = true;
    View->OnBeginDrag(*pointer);
    pointer->Position = Middle;
    View->OnDrag(*pointer);
    EXPECT_EQ(Y(), 0);
}

TEST_F(ScrollRectTest, StandsStillWhileDisabled) {
    View->SetEnabled(false);
    InputFeed::FingerDown(1, Middle);
    InputFeed::FingerMove(1, Middle + Vector2{0, 50});
    Loop.Run(2);
    EXPECT_EQ(Y(), 0);
    SetY(55);
    BarY->SetValue(0.9f);
    Loop.Run();
    EXPECT_EQ(Y(), 55);
    EXPECT_EQ(BarY->Value(), 0.9f);
    View->SetNormalizedPosition(RectAxis::Vertical, 0);
    EXPECT_EQ(Y(), 110);
    Content->SetSizeDelta({200, 300});
    EXPECT_NEAR(BarY->Size(), 0.5769f, 1e-4f);
    View->SetEnabled(true);
    EXPECT_EQ(BarY->Size(), 0.5f);  // at once, so that start hooks read the right size
    SetY(150);
    Loop.Run();
    EXPECT_EQ(BarY->Value(), 0);
}

TEST_F(ScrollRectTest, TellsBeforeAllOtherLateHooks) {
    Witness* const witness = Witness::Create("list");
    witness->SetLoud();
    Loop.Run();
    SetY(55);
    EXPECT_THAT(InNextFrame(), ElementsAre("list updates", "bar 5000", "view 0 5000", "list updates late"));
}

TEST_F(ScrollRectTest, MovingThePanelIsNoScrolling) {
    // In the hierarchy, a mask is between the view and the content, and the content is mirrored and scaled.
    RectTransform& mask = AddRect("mask", {1, 2}, {200, 150}, Rect);
    Content->SetParent(&mask, false);
    Content->SetLocalScale({-0.5f, 2, 1});
    SetY(30);
    Loop.Run(60);
    EXPECT_NEAR(BarY->Value(), 1 - (30 + 2) / (520 - 150.0f), 1e-5f);
    Seen();
    for (int i = 0; i < 50; ++i) {
        Rect->SetAnchoredPosition({7.3f * i, 0.1f * i});
        Rect->SetLocalScale(Vector3::One * (1 + 0.01f * i));
        EXPECT_THAT(InNextFrame(), IsEmpty());
    }
    // With a scale of 0, no positions can be computed: no listener is called, and the content stays where it is.
    mask.SetLocalScale({0, 0, 0});
    EXPECT_THAT(InNextFrame(), IsEmpty());
    View->SetNormalizedPosition({0.5f, 0.5f});
    EXPECT_EQ(Y(), 30);
}

TEST_F(ScrollRectTest, ListenersMayCloseTheView) {
    const Ref<SceneObject> panel = &Rect->GetSceneObject();
    BarY->OnValueChanged.Add([panel](float) { DestroyNow(panel.Get()); });
    SetY(55);
    EXPECT_THAT(InNextFrame(), ElementsAre("bar 5000"));
    BarY->SetValue(0.1f);  // has nothing to scroll any more
    Loop.Run();
}

TEST_F(ScrollRectTest, MovesWithTheWheelAndWithItsBar) {
    InputFeed::MouseMove(Middle);
    InputFeed::MouseWheel({0, -1});
    Loop.Run();
    EXPECT_EQ(Y(), 40);
    InputFeed::MouseWheel({0, -9});
    Loop.Run();
    EXPECT_EQ(Y(), 110);

    RectTransform& track = AddRect("track", {200, 0}, {20, 100});
    RectTransform& handle = AddRect("handle", {}, {0, 0}, &track);
    handle.SetAnchors({0, 0}, {1, 1});
    handle.GetSceneObject().AddComponent<Image>();
    Scrollbar* const bar = track.GetSceneObject().AddComponent<Scrollbar>();
    bar->SetDirection(TrackDirection::BottomToTop);
    bar->SetHandle(&handle);
    View->SetVerticalBar(bar);
    Loop.Run();
    EXPECT_NEAR(handle.Size().y, 57.69f, 0.01f);
    EXPECT_NEAR(handle.AnchorMin().y, 0, 1e-6f);
    // A finger drags the handle up to the end of the track.
    const Vector2 grip = Middle + Vector2{200, -40};
    InputFeed::FingerDown(1, grip);
    Loop.Run();
    EXPECT_EQ(Y(), 110);
    InputFeed::FingerMove(1, grip + Vector2{0, 42.31f / 2});
    Loop.Run();
    EXPECT_NEAR(Y(), 55, 0.1f);
    InputFeed::FingerMove(1, grip + Vector2{0, 90});
    Loop.Run();
    EXPECT_EQ(Y(), 0);
    EXPECT_EQ(bar->Value(), 1);
}

namespace {

// Sends fingers to the view, and computes which of them leads and how far it has to pull the content.
struct Fingers {
    struct Finger {
        int Number;
        Vector2 Press, Before, Now;
        bool IsDragging = false, Lifts = false;
    };
    std::vector<Finger> Down;  // in the order of landing
    std::vector<int> Pulling;  // the leading one last
    int Landed = 0;

    void Land(Vector2 at) {
        Down.push_back({++Landed, at, at, at});
        InputFeed::FingerDown(Landed, at);
    }
    void Move(Finger& finger, Vector2 way) {
        finger.Now += way;
        InputFeed::FingerMove(finger.Number, finger.Now);
    }
    void Lift(Finger& finger) {
        finger.Lifts = true;
        InputFeed::FingerUp(finger.Number);
    }

    // How far the content is pulled in the next frame.
    Vector2 Pull(float threshold) {
        Vector2 pulled;
        for (Finger& finger : Down) {
            const Vector2 way = finger.Now - std::exchange(finger.Before, finger.Now);
            finger.IsDragging |= !Exactly(way, {}) && (finger.Now - finger.Press).Length() >= threshold;
            if (finger.IsDragging && !Exactly(way, {})) {
                if (!std::ranges::count(Pulling, finger.Number))
                    Pulling.push_back(finger.Number);
                if (Pulling.back() == finger.Number)
                    pulled += way;
            }
            if (finger.Lifts)
                std::erase(Pulling, finger.Number);
        }
        std::erase_if(Down, [](const Finger& finger) { return finger.Lifts; });
        return pulled;
    }
};

}  // namespace

// Random fingers drag at changing frame rates, while other code moves and resizes the content, and disables and enables the view.
TEST_F(ScrollRectTest, FollowsTheLeadingFingerWhateverHappens) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 4000);
    const auto some = [](float most) { return Vector2{Random::Float(-most, most), Random::Float(-most, most)}; };
    constexpr float FastestMove = 60, ShortestFrame = 1 / 60.0f;
    Fingers fingers;
    for (int round = 1; round <= rounds; ++round) {
        SCOPED_TRACE(round);
        const float framesPerSecond[] = {60, 30, 20};
        Clock::SetFixedFrameTime(1 / framesPerSecond[Random::Integer(0, 3)]);
        if (fingers.Down.size() < 3 && Random::Integer(0, 8) == 0)
            fingers.Land(Middle + some(70));
        for (Fingers::Finger& finger : fingers.Down) {
            if (Random::Integer(0, 3) > 0)
                fingers.Move(finger, some(FastestMove / 2));
            if (Random::Integer(0, 12) == 0)
                fingers.Lift(finger);
        }
        if (Random::Integer(0, 20) == 0)
            Content->SetAnchoredPosition(Content->AnchoredPosition() + some(3000));
        if (Random::Integer(0, 20) == 0)
            Content->SetSizeDelta({Random::Float(0, 1000), Random::Float(0, 5000)});
        if (Random::Integer(0, 100) == 0) {
            View->SetEnabled(false);
            View->SetEnabled(true);
            fingers.Pulling.clear();
        }
        if (Random::Integer(0, 200) == 0)
            View->SetMovement(static_cast<ScrollMovement>(Random::Integer(0, 3)));

        const Vector2 before = Content->AnchoredPosition();
        const Vector2 pulled = fingers.Pull(5);
        Loop.Run();
        if (!fingers.Pulling.empty())
            ASSERT_LE(View->Velocity().Length(), 2 * FastestMove / ShortestFrame);
        if (!fingers.Pulling.empty() && View->Movement() == ScrollMovement::Unrestricted) {
            const Vector2 moved = Content->AnchoredPosition() - before;
            ASSERT_NEAR(moved.x, pulled.x, 0.01f);
            ASSERT_NEAR(moved.y, pulled.y, 0.01f);
        }
        if (round % 1000 == 0) {
            for (Fingers::Finger& finger : fingers.Down)
                fingers.Lift(finger);
            fingers.Pull(5);
            View->SetMovement(ScrollMovement::Elastic);
            Loop.Run(400);
            ASSERT_EQ(View->Velocity(), Vector2());
            ASSERT_GE(Normalized(), 0);
            ASSERT_LE(Normalized(), 1);
        }
    }
}
