/*
 * Checks that a scroll view with a PageScrollTool comes to rest on whole pages and that its
 * markers follow. The fixture builds the view, its bar and the parent of the markers, passes their
 * ids to the tool as JSON and sets Lua callbacks that log markers and keep the name of the
 * selected one. The tests call the tool from Lua or feed it input, run frames so that the view can
 * glide, and then compare its place and markers. The fixture makes no pages itself, so InitPages
 * must run before a page can be expected.
 */
#include "client/ui/carousels/PageScrollTool.h"

#include "client/ui/lists/ReScrollRect.h"
#include "engine/base/Random.h"
#include "engine/controls/Scrollbar.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "engine/object/FieldJson.h"
#include "tests/Fuzz.h"
#include "tests/ui/panels/ScriptPanel.h"

using testing::HasSubstr;

namespace {

// Pages 200 units wide, side by side, with a marker for each.
class PagedView : public ScriptPanel {
protected:
    PagedView() {
        RectTransform& view = Add<Image>("view", {}, {200, 100})->GetRectTransform();
        View = view.GetSceneObject().AddComponent<ReScrollRect>();
        // The content is three views wide and can scroll by 600 - 200 = 400 units, which is two
        // pages. Place therefore doubles the normalized position: 0.5 is page 1 and 1 is page 2.
        RectTransform& content = AddRect("content", {}, {600, 100}, &view);
        View->SetContent(&content);
        View->SetVertical(false);
        Bar = Add<Scrollbar>("bar", {0, -60}, {200, 10}, &view);
        View->SetHorizontalBar(Bar.Get());
        RectTransform& marker = AddRect("marker", {300, 0}, {10, 10});
        Markers = &AddRect("markers", {0, -80}, {200, 20});
        AddRect("old", {}, {10, 10}, Markers.Get());
        auto* const pages = view.GetSceneObject().AddComponent<PageScrollTool>();
        FieldJson::Read(Json::Parse(R"({"bottomParent": )" + ToText(Markers.Id()) + R"(, "bottomPrefab": )" +
                                    ToText(marker.GetSceneObject().Id()) + "}"),
                        Class<PageScrollTool>::Info(), pages);
        Set("pages", pages);
        Set("bar", Bar.Get());
        Set("view", View.Get());
        Set("markers", Markers.Get());
        // shown is a global because Shown reads it in a later Run. The second callback changes it
        // only for the selected marker, so the others can't overwrite it.
        Run(R"(
            pages.onInitBottomItemLua = function(marker, index) marker.Name = 'm' .. index hear(marker) end
            shown = ''
            pages.OnShowBottomItemLua = function(marker, index, isSelected) if isSelected then shown = marker.Name end end
        )");
        Loop.Run();
    }
    std::string Shown() { return Run("return shown"); }
    // Where the content is, in pages.
    float Place() const { return View->NormalizedPosition(RectAxis::Horizontal) * 2; }
    Ref<ReScrollRect> View;
    Ref<Scrollbar> Bar;
    Ref<RectTransform> Markers;
};

}  // namespace

TEST_F(PagedView, RestOnAPageAfterADrag) {
    Run("pages:InitPages(3)");
    EXPECT_EQ(Heard(), "m0, m1, m2");
    EXPECT_EQ(Shown(), "m0");
    Run("pages:OnBottomClick(0)");
    Loop.Run(20);
    EXPECT_NEAR(Place(), 0, 1e-4f);
    // Way is the length of the drag in pages, positive towards later ones, and Page is where the
    // view must rest. A row starts where the one before it ended: 0.3 from page 0 falls back to 0,
    // 0.7 goes on to 1, and 0.8 within one frame leads from 1 to 2.
    const struct {
        float Way;
        int Frames;
        float Page;
    } drags[] = {{0.3f, 4, 0}, {0.7f, 4, 1},  {0.3f, 4, 1}, {0.8f, 1, 2},
                 {0.2f, 4, 2}, {-0.9f, 1, 1}, {-3, 4, 1}};  // pulled beyond page 0, the view returns to its last target, page 1
    for (const auto& drag : drags) {
        SCOPED_TRACE(drag.Way);
        Drag(Middle, {-200 * drag.Way, 0}, drag.Frames);
        Loop.Run(40);
        EXPECT_NEAR(Place(), drag.Page, 1e-4f);
        EXPECT_EQ(Shown(), "m" + ToText(drag.Page));
    }

    // A step of the wheel moves the view by less than a page. Then the view goes on to the next page.
    InputFeed::MouseMove(Middle);
    // A notch up goes back a page, one down or to the right goes on. From page 1, where the drags
    // ended, the notches lead to 0, again 0 as there is no page before it, then 1, 2 and 1.
    for (const auto& [notch, page] :
         std::vector<std::pair<Vector2, float>>{{{0, 1}, 0}, {{0, 1}, 0}, {{0, -1}, 1}, {{1, 0}, 2}, {{0, 1}, 1}}) {
        InputFeed::MouseWheel(notch);
        Loop.Run(40);
        EXPECT_NEAR(Place(), page, 1e-4f);
    }

    // The wheel turns to a neighbour of the page that the bar shows, also when a script has moved the bar there.
    Run("pages:SetSelectPage(0) bar.Value = 1");
    Loop.Run();
    // The bar stands at its end, page 2, while page 0 is selected. A notch up from 2 gives 1;
    // counted from the selected page, the view would end at 0.
    InputFeed::MouseWheel({0, 1});
    Loop.Run(40);
    EXPECT_NEAR(Place(), 1, 1e-4f);

    HoldWithTwo(Middle, {-40, 0}, [&] { return Place(); });
    EXPECT_NEAR(Place(), 1, 1e-4f);

    // The view becomes inactive during a drag, between two pages.
    InputFeed::FingerDown(1, Middle);
    Loop.Run();
    // The finger ends 90 units from its start, 90 / 200 = 0.45 of a page, so page 1 is still the
    // nearest when the view is hidden.
    for (const float way : {50.0f, 90.0f}) {
        InputFeed::FingerMove(1, Middle - Vector2{way, 0});
        Loop.Run();
    }
    View->GetSceneObject().SetActive(false);
    InputFeed::FingerUp(1);
    Loop.Run();
    View->GetSceneObject().SetActive(true);
    Loop.Run(40);
    EXPECT_NEAR(Place(), 1, 1e-4f);
}

TEST_F(PagedView, FollowButtonsAndMarkers) {
    Run("pages:InitPages(3) pages:OnBottomClick(0)");
    Loop.Run(20);
    // The right button goes back and the left one goes on. At page 0 the right click has nowhere
    // to go, and the left click then leads to page 1.
    Run("pages:OnRightClick() pages:OnLeftClick()");
    Loop.Run(40);
    EXPECT_NEAR(Place(), 1, 1e-4f);
    EXPECT_EQ(Shown(), "m1");
    Run("pages:OnBottomClick(2)");
    EXPECT_EQ(Shown(), "m2") << "at once";
    Loop.Run(2);
    EXPECT_GT(Place(), 1.1f);
    EXPECT_LT(Place(), 1.9f) << "it glides";
    Loop.Run(40);
    Run("pages:OnLeftClick()");
    Loop.Run(20);
    EXPECT_NEAR(Place(), 2, 1e-4f) << "there is no further one";
    EXPECT_THAT(Run("pages:OnBottomClick(3) return 'done'"), testing::Not("done"));
    EXPECT_THAT(Run("pages:SetSelectPage(7) pages:OnRightClick() return 'done'"), testing::Not("done"));
    Loop.Run(20);
    EXPECT_NEAR(Place(), 2, 1e-4f);
}

TEST_F(PagedView, AreLaidOutAnew) {
    Run("pages:InitPages(3) pages:SetSelf({name = 'self'}) pages.onInitBottomItemLua = hear pages.OnShowBottomItemLua = hear");
    Heard();
    Run("pages:InitPages(2)");
    EXPECT_EQ(Heard(), "self marker(Clone) 0, self marker(Clone) 1, self marker(Clone) 0 true, self marker(Clone) 1 false");
    // A frame later the two new markers are alone: the three of the first InitPages and the child
    // "old" from the constructor are gone.
    Loop.Run();
    EXPECT_EQ(Markers->ChildCount(), 2);
    Run("pages:InitPages(1)");
    Heard();
    Run("pages:OnBottomClick(0) pages:OnLeftClick()");
    Loop.Run(40);
    EXPECT_NEAR(Place(), 0, 1e-4f);
    Run("pages:SetSelf(nil) pages:InitPages(0)");
    Loop.Run();
    EXPECT_EQ(Markers->ChildCount(), 0);

    // A callback that throws, and one that calls InitPages again while the markers are made.
    Run("pages.OnShowBottomItemLua = nil pages.onInitBottomItemLua = function(_, index) if index == 1 then error('torn') end end");
    EXPECT_THAT(Run("pages:InitPages(3)"), HasSubstr("torn"));
    // The inner InitPages(4) runs while the outer call is still filling marker 1, and its four
    // markers are the ones that stay. The global "again" keeps the callback from nesting deeper.
    Run("pages.onInitBottomItemLua = function(_, index) if index == 1 and not again then again = true pages:InitPages(4) end end "
        "pages:InitPages(3) pages:OnBottomClick(3)");
    Loop.Run(40);
    EXPECT_EQ(Markers->ChildCount(), 4);
    // Place is 2 at the end of the content however many pages there are, so the last of four pages
    // is there too.
    EXPECT_NEAR(Place(), 2, 1e-4f);
    EXPECT_THAT(Run("bar.SceneObject:AddComponent(PageScrollTool):InitPages(1)"), HasSubstr("does not exist"));
}

// Filling fails at index 1 and showing at index 0, yet InitPages goes through all four markers
// before it raises the first error, "no marker". Marker 1 is shown although it wasn't filled, so
// the text ends in 123.
TEST_F(PagedView, HasAllMarkersThoughAScriptCantFillOne) {
    EXPECT_THAT(Run(R"(
        shown = ''
        pages.onInitBottomItemLua = function(marker, index) assert(index ~= 1, 'no marker') marker.Name = 'm' .. index end
        pages.OnShowBottomItemLua = function(marker, index) assert(index ~= 0, 'no page') shown = shown .. index end
        return select(2, pcall(function() pages:InitPages(4) end)) .. ' ' .. shown
    )"),
                testing::AllOf(HasSubstr("no marker"), testing::EndsWith(" 123")));
    Loop.Run();
    EXPECT_EQ(Markers->ChildCount(), 4);
}

// The callbacks change the pages, hide the view or destroy markers at random, or throw.
TEST_F(PagedView, StandsWhateverScriptsDo) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    // where runs from -1 to 5 and so also names pages and markers that don't exist. As act is both
    // callbacks, InitPages can be entered again from within itself.
    Run(R"(
        act = storm(function()
            local what, where = math.random(12), math.random(-1, 5)
            if what < 4 then pages:InitPages(where)
            elseif what == 4 then pages:OnLeftClick()
            elseif what == 5 then pages:OnRightClick()
            elseif what == 6 then pages:OnBottomClick(where)
            elseif what == 7 then pages:SetSelectPage(where)
            elseif what == 8 then view.SceneObject:SetActive(not view.SceneObject.IsActive)
            elseif what == 9 then SceneObject.DestroyNow(markers:Child(where).SceneObject) end
            return what == 10
        end)
        pages.onInitBottomItemLua, pages.OnShowBottomItemLua = act, act
    )");
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round > 0; --round) {
        switch (Random::Integer(0, 6)) {
        case 0: Drag(Middle, {Random::Float(-400, 400), 0}, Random::Integer(1, 4)); break;
        case 1: Run("act()"); break;
        case 2: View->GetSceneObject().SetActive(true); break;
        default: Loop.Run();
        }
    }
    View->GetSceneObject().SetActive(true);
    Run("pages.onInitBottomItemLua, pages.OnShowBottomItemLua = nil, nil pages:InitPages(3) pages:OnBottomClick(2)");
    Loop.Run(40);
    EXPECT_NEAR(Place(), 2, 1e-4f);
    EXPECT_EQ(Markers->ChildCount(), 3);
    DestroyNow(&View->GetSceneObject());
    Loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
