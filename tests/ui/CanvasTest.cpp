/*
 * Checks how canvases are scaled, placed and sorted, and which elements they find at a point of
 * the screen. The tests change the objects around Surface, the canvas asked by default, run
 * UiUpdate where sizes and places have to be worked out, and compare the hits, which come
 * front-most first. After changes of parent, order or switches, hits are often asked for without
 * another update, because such changes have to count at once.
 */
#include "engine/device/Screen.h"
#include "engine/object/Class.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/UiUpdate.h"
#include "tests/ui/Screen.h"

using testing::ElementsAre;

namespace {

// In the right half of the screen, hits go through this component's element to what lies behind.
class Hole : public Behaviour, public RaycastFilter {
public:
    // Keeps the camera it is given, so that a test can compare it. 667 is half of the screen's
    // width of 1334.
    bool IsRaycastLocationValid(Vector2 screenPoint, Camera* camera) override {
        Seen = camera;
        return screenPoint.x < 667;
    }
    Camera* Seen = nullptr;

private:
    static const Class<Hole> s_Class;
};
const Class<Hole> Hole::s_Class("Hole", [](Builder<Hole>& c) { c.Base<Behaviour>(); });

}  // namespace

class Canvas_ : public UiTest {
protected:
    // Returning true keeps the visit going, so that all hits are collected and not just the
    // front-most.
    std::vector<std::string> HitsAt(Vector2 point, const Canvas* canvas = nullptr) const {
        std::vector<std::string> names;
        (canvas ? canvas : Surface)->VisitHits(point, [&](Graphic& graphic) {
            names.push_back(graphic.Name());
            return true;
        });
        return names;
    }
};

TEST_F(Canvas_, FillsEveryScreenAndNeverDriftsAwayWithTheCameraItCarries) {
    struct Case {
        int Width, Height;
        float Match;
        Vector2 Size;
        float Scale;
    };
    // With match 1 the canvas is 750 units high: 2340 * 750 / 1080 = 1625 is its width. With match
    // 0 it is 1334 wide: 768 * 1334 / 1024 = 1000.5 is its height. The camera sees 7.5 world units
    // from top to bottom, and the scale is that divided by the height in units.
    for (const Case& c : {Case{1334, 750, 1, {1334, 750}, 0.01f}, Case{2340, 1080, 1, {1625, 750}, 0.01f},
                          Case{1024, 768, 0, {1334, 1000.5f}, 7.5f / 1000.5f}, Case{1024, 768, 1, {1000, 750}, 0.01f}}) {
        SCOPED_TRACE(std::to_string(c.Width) + " x " + std::to_string(c.Height));
        Screen::SetResolution(c.Width, c.Height);
        Scaler->SetMatchWidthOrHeight(c.Match);
        // The canvas is placed before a camera that hangs below it, so an error could add up from
        // pass to pass. Five passes have to leave it where it was.
        for (int frame = 0; frame < 5; ++frame)
            UiUpdate::Run();
        EXPECT_NEAR(Root->Size().x, c.Size.x, 0.001f);
        EXPECT_NEAR(Root->Size().y, c.Size.y, 0.001f);
        EXPECT_FLOAT_EQ(Surface->GetTransform().LocalScale().x, c.Scale);
        EXPECT_EQ(Surface->GetTransform().Position(), Vector3());
        EXPECT_NEAR(Eye->GetTransform().Position().z, -1000 * c.Scale, 1e-5f);
        // The root reaches exactly to the corners of the screen.
        EXPECT_TRUE(Root->ContainsScreenPoint({1, 1}, Eye));
        EXPECT_TRUE(Root->ContainsScreenPoint({static_cast<float>(c.Width - 1), static_cast<float>(c.Height - 1)}, Eye));
        EXPECT_FALSE(Root->ContainsScreenPoint({-1, 10}, Eye));
        EXPECT_FALSE(Root->ContainsScreenPoint({10, static_cast<float>(c.Height + 1)}, Eye));
    }
}

TEST_F(Canvas_, StandsBeforeItsCameraAndOnlyMovesInTheLayoutPass) {
    Eye->GetTransform().SetParent(nullptr, false);
    Eye->GetTransform().SetPosition({5, 0, 0});
    Eye->GetTransform().SetEulerAngles({0, 90, 0});
    Surface->SetPlaneDistance(20);
    EXPECT_EQ(Surface->GetTransform().Position(), Vector3());
    UiUpdate::Run();
    // After its turn by 90 degrees, the camera at x = 5 looks along x, so a distance of 20 puts
    // the canvas at 25.
    EXPECT_LT(Distance(Surface->GetTransform().Position(), {25, 0, 0}), 1e-4f);
    EXPECT_LT(Distance(Surface->GetTransform().Forward(), {1, 0, 0}), 1e-4f);
}

TEST_F(Canvas_, AnOverlayLiesOnThePixelsAndOneOfTheWorldStaysAsItIs) {
    Surface->SetMode(CanvasMode::Overlay);
    Screen::SetResolution(2668, 1500);
    UiUpdate::Run();
    // The screen is twice 1334 x 750, so the scale is 2 while the size in units stays. The middle
    // of the screen is the pixel (1334, 750).
    EXPECT_EQ(Surface->GetTransform().Position(), Vector3(1334, 750));
    EXPECT_EQ(Surface->GetTransform().LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(Root->Size(), Vector2(1334, 750));

    SceneObject* sign = SceneObject::Create("sign");
    auto* canvas = sign->AddComponent<Canvas>();
    canvas->SetMode(CanvasMode::World);
    sign->AddComponent<CanvasScaler>();
    sign->GetTransform().SetLocalScale({0.02f, 0.02f, 0.02f});
    UiUpdate::Run();
    EXPECT_EQ(sign->GetTransform().LocalScale(), Vector3(0.02f, 0.02f, 0.02f));
    EXPECT_EQ(canvas->GetRectTransform().Size(), Vector2(100, 100));
    EXPECT_EQ(canvas->ScaleFactor(), 1);
}

TEST_F(Canvas_, TheScalerBlendsBetweenWidthAndHeight) {
    const Vector2 screen{1334 * 4, 750};
    // The screen is 4 times as wide as the reference and just as high. The blend goes by powers:
    // halfway it is 4^0.5 * 1^0.5 = 2, where a plain mean would give 2.5.
    for (const auto& [match, factor] : {std::pair{0.0f, 4.0f}, {0.5f, 2.0f}, {1.0f, 1.0f}}) {
        Scaler->SetMatchWidthOrHeight(match);
        EXPECT_FLOAT_EQ(Scaler->FactorFor(screen), factor);
    }
}

TEST_F(Canvas_, NestedOnesReadTheValuesAboveUntilTheyOverrideThem) {
    Surface->SetSortingOrder(7);
    auto* nested = Add<Canvas>("nested");
    nested->SetSortingOrder(100);
    // The 100 is kept, but has no effect until the canvas overrides sorting.
    EXPECT_EQ(nested->SortingOrder(), 7);
    EXPECT_EQ(nested->WorldCamera(), Eye);
    EXPECT_EQ(nested->Mode(), CanvasMode::Camera);
    nested->SetOverridesSorting(true);
    EXPECT_EQ(nested->SortingOrder(), 100);
    EXPECT_EQ(nested->Root(), Surface);
}

TEST_F(Canvas_, FindsWhatThePointerHitsFrontMostFirst) {
    Image* back = Add<Image>("back");
    Image* front = Add<Image>("front");
    Add<Image>("aside", {300, 0});
    Image* child = Add<Image>("child of back", {}, {10, 10}, &back->GetRectTransform());
    UiUpdate::Run();
    EXPECT_THAT(HitsAt(Middle), ElementsAre("front", "child of back", "back"));
    // The child is 10 wide and so reaches 5 to each side; a point 20 aside misses it, but still
    // hits its parent.
    EXPECT_THAT(HitsAt(Middle + Vector2{20, 0}), ElementsAre("front", "back"));

    back->GetTransform().GetSceneObject().SetAsLastSibling();
    EXPECT_THAT(HitsAt(Middle), ElementsAre("child of back", "back", "front")) << "without another layout pass";
    child->SetRaycastTarget(false);
    front->GetSceneObject().SetActive(false);
    EXPECT_THAT(HitsAt(Middle), ElementsAre("back"));
    back->SetEnabled(false);
    EXPECT_THAT(HitsAt(Middle), ElementsAre());
    front->GetSceneObject().SetActive(true);
    Destroy(&back->GetSceneObject());
    EXPECT_THAT(HitsAt(Middle), ElementsAre("front"));
}

TEST_F(Canvas_, MasksGroupsAndFiltersKeepThePointerAway) {
    RectTransform& window = AddRect("window", {}, {100, 100});
    RectTransform& list = AddRect("list", {}, {400, 400}, &window);
    Add<Image>("entry", {}, {300, 300}, &list);
    auto* mask = window.GetSceneObject().AddComponent<RectMask>();
    UiUpdate::Run();
    EXPECT_THAT(HitsAt(Middle + Vector2{40, 0}), ElementsAre("entry"));
    // The window reaches 50 to each side, so 40 is inside and 60 is cut off, although the entry
    // itself reaches 150. Once the window is 200 wide, 60 is inside again, without another layout
    // pass.
    EXPECT_THAT(HitsAt(Middle + Vector2{60, 0}), ElementsAre());
    window.SetSizeDelta({200, 100});
    EXPECT_THAT(HitsAt(Middle + Vector2{60, 0}), ElementsAre("entry"));
    window.SetSizeDelta({100, 100});
    mask->SetEnabled(false);
    EXPECT_THAT(HitsAt(Middle + Vector2{60, 0}), ElementsAre("entry"));

    auto* group = list.GetSceneObject().AddComponent<CanvasGroup>();
    group->SetBlocksRaycasts(false);
    EXPECT_THAT(HitsAt(Middle), ElementsAre());
    group->SetBlocksRaycasts(true);

    auto* hole = list.GetSceneObject().FindChild("entry")->AddComponent<Hole>();
    EXPECT_THAT(HitsAt(Middle + Vector2{1, 0}), ElementsAre());
    EXPECT_EQ(hole->Seen, Eye);
    EXPECT_THAT(HitsAt(Middle - Vector2{1, 0}), ElementsAre("entry"));
}

TEST_F(Canvas_, ElementsBelongToTheNearestCanvasWhereverTheyGo) {
    auto* nested = Add<Canvas>("nested");
    Image* image = Add<Image>("image", {}, {100, 100}, &nested->GetRectTransform());
    Add<Image>("other");
    for (const bool overrides : {false, true}) {
        nested->SetOverridesSorting(overrides);
        UiUpdate::Run();
        // A nested canvas keeps its elements to itself whether it overrides sorting or not, so
        // Surface doesn't report them.
        EXPECT_THAT(HitsAt(Middle), ElementsAre("other"));
        EXPECT_THAT(HitsAt(Middle, nested), ElementsAre("image"));
    }
    image->GetTransform().SetParent(Root);
    EXPECT_THAT(HitsAt(Middle), ElementsAre("image", "other"));
    EXPECT_THAT(HitsAt(Middle, nested), ElementsAre());
    image->GetTransform().SetParent(nullptr);
    EXPECT_THAT(HitsAt(Middle), ElementsAre("other"));
    image->GetTransform().SetParent(&nested->GetTransform());
    nested->SetEnabled(false);
    EXPECT_THAT(HitsAt(Middle), ElementsAre("other")) << "a canvas that is switched off hides what is on it";
    // Only the canvas component goes. Its object and the image stay, and the image lies behind
    // "other" because its branch comes earlier in the tree.
    DestroyNow(nested);
    EXPECT_THAT(HitsAt(Middle), ElementsAre("other", "image")) << "without it, the canvas above takes over";
}

TEST_F(Canvas_, OneThatMovesBelowASwitchedOffCanvasIsGoneUntilItComesBack) {
    auto* off = Add<Canvas>("off");
    off->SetEnabled(false);
    auto* moving = Add<Canvas>("moving");
    moving->SetOverridesSorting(true);
    Add<Image>("image", {}, {100, 100}, &moving->GetRectTransform());
    // The move back at the end of a round is checked at the start of the next, so it takes two
    // rounds to see the canvas return.
    for (int round = 0; round < 2; ++round) {
        UiUpdate::Run();
        EXPECT_THAT(HitsAt(Middle, moving), ElementsAre("image"));
        moving->GetTransform().SetParent(&off->GetTransform());
        UiUpdate::Run();
        EXPECT_THAT(HitsAt(Middle, moving), ElementsAre());
        moving->GetTransform().SetParent(Root);
    }
}

TEST_F(Canvas_, KnowsWhichOfTwoElementsLiesOnTop) {
    auto* lower = Add<Canvas>("lower");
    auto* upper = Add<Canvas>("upper");
    Image* onLower = Add<Image>("on lower", {}, {100, 100}, &lower->GetRectTransform());
    Image* onUpper = Add<Image>("on upper", {}, {100, 100}, &upper->GetRectTransform());
    const auto isUpperInFront = [&] {
        UiUpdate::Run();
        // Exactly one of the two elements is in front, so asking both ways round must give
        // different answers.
        EXPECT_NE(Canvas::IsInFront(*onLower, *onUpper), Canvas::IsInFront(*onUpper, *onLower));
        return Canvas::IsInFront(*onUpper, *onLower);
    };
    EXPECT_TRUE(isUpperInFront());
    upper->SetOverridesSorting(true);
    lower->SetOverridesSorting(true);
    // While the sorting orders are equal, the place in the tree decides, also between canvases
    // that override sorting. A higher order then outweighs the place.
    EXPECT_TRUE(isUpperInFront());
    lower->GetSceneObject().SetAsLastSibling();
    EXPECT_FALSE(isUpperInFront());
    upper->SetSortingOrder(1);
    EXPECT_TRUE(isUpperInFront());
}
