#include "engine/controls/ScrollRect.h"

#include "engine/controls/Scrollbar.h"
#include "engine/events/EventSystem.h"
#include "engine/events/PointerEvent.h"
#include "engine/input/InputFeed.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiUpdate.h"
#include "tests/frame/Witness.h"
#include "tests/ui/Screen.h"

#include <cmath>

using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

namespace {

std::string Text(float value) { return std::to_string(std::lround(value * 10000)); }

// A view 200 x 150 units large, a unit being a pixel, onto content 260 units high that hangs on its top.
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
    View->SetMovement(ScrollMovement::Unrestricted);  // stays where it is put
    const struct { float Y, Position, Bar; } cases[] = {
        {-10, 1.0909f, 1}, {0, 1, 1}, {0.009f, 1, 1}, {55, 0.5f, 0.5f}, {109.995f, 0, 0}, {110, 0, 0}, {121, -0.1f, 0}};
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
    SetY(-10);  // pulled down: a short chat loads its history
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

    // A bar keeps exactly what it was given, until the content moves otherwise.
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

    // Sizes count, too, and a listener may move the content again.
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
        InputFeed::FingerMove(1, Middle + Vector2{30, 10.0f * i});
        Loop.Run();
        EXPECT_NEAR(Y(), 10 * (i - 1), 1e-3f);  // from where the drag began
    }
    EXPECT_EQ(Content->AnchoredPosition().x, 0);  // no room sideways, but it can be pulled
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

    // A press stops it, and a view without inertia doesn't glide.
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
        // Caught on its way back it stays under the finger.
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
    View->SetMovement(ScrollMovement::Clamped);
    SetY(130);
    Loop.Run();
    EXPECT_EQ(Y(), 110);
}

// Items were put in front of the ones in view: the list stays on these.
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
    // A card in the list hands its drag on, until it is dragged itself.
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

    // Other buttons do nothing.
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
    EXPECT_EQ(BarY->Size(), 0.5f);  // before any start hook reads it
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
    // A mask of its own size stands between view and content, and the content is turned over.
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
    // Gone for a moment: nothing makes sense, and nothing breaks.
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
    // Dragged up to the end of the track.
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
