/*
 * Checks that a ScrollViewLayout brings the item nearest to a fixed anchor exactly onto it after a
 * drag, a turn of the wheel or a jump by index. The fixture fills the list with ten items and logs
 * the index at which the list rests. The tests move the list by fed input or Lua calls, run frames
 * until it has settled, and compare the log with the offset of the content. Heard empties the log,
 * so a check covers only what came after the one before it.
 */
#include "client/ui/carousels/ScrollViewLayout.h"

#include "engine/base/Random.h"
#include "engine/events/PointerEvent.h"
#include "engine/input/InputFeed.h"
#include "tests/Fuzz.h"
#include "tests/ui/lists/ListPanel.h"

using testing::HasSubstr;

namespace {

// A list whose items are 50 units apart, with the anchor at the first one. 100 of these units are one world unit.
class AnchoredList : public ListPanel {
protected:
    AnchoredList() {
        Build<ScrollViewLayout>();
        RectTransform& anchor = AddRect("anchor", {}, {10, 10}, RectTransform::Of(&View->GetTransform()));
        // The anchor is a child of the view, not of the content, so it stays in place while the
        // items scroll past it.
        anchor.SetPosition(View->Content()->Position());
        Give(R"({"CanLerp": true, "lerpType": 1, "scroll": )" + ToText(View->Id()) + R"(, "anchorObject": )" +
             ToText(anchor.GetSceneObject().Id()) + R"(, "LayoutParent": )" + ToText(View->Content()->Id()) + R"(, "itemPrefab": )" +
             ToText(Templates[0].Id()) + "}");
        View->Content()->SetSizeDelta({200, 500});
        // Item n lies 50 * n below the content's origin, so it is at the anchor when Place is 50 *
        // n: item 2 at 100, item 3 at 150. place counts in the global n, which has to be reset
        // before a list is filled anew.
        Run("n = 0 function place(item) item.Transform.LocalPosition = Vector3(0, -50 * n, 0) item.Name = 'i' .. n n = n + 1 end "
            "for i = 1, 10 do list:Create(place) end list:SetRefreshFunc(function() hear('rests', list.anchorIndex) end)");
        Loop.Run(2);
    }
    float Place() const { return View->Content()->AnchoredPosition().y; }
};

}  // namespace

TEST_F(AnchoredList, RestsWithAnItemOnTheAnchor) {
    EXPECT_EQ(Heard(), "rests 0");
    Run("list.startDragFunc = function() hear('drag') end");
    Press("view");
    const Vector3 pixel = Eye->WorldToScreenPoint(View->GetTransform().Position());
    // Six moves of 20 pull the content up by 120. Item 2 at 100 is then 20 away and item 3 at 150
    // is 30 away, so the list goes back to item 2.
    for (int i = 1; i <= 6; ++i) {
        InputFeed::FingerMove(1, {pixel.x, pixel.y + 20.0f * static_cast<float>(i)});
        Loop.Run();
    }
    Loop.Run(4);
    EXPECT_EQ(Heard(), "drag");
    EXPECT_NEAR(Place(), 120, 1);
    Release();
    Loop.Run(40);
    EXPECT_EQ(Heard(), "rests 2");
    EXPECT_NEAR(Place(), 100, 0.01);
    EXPECT_TRUE(View->HasInertia());
    EXPECT_EQ(Run("return list:getClosestIndex()"), "2");

    // The finger lifts while the list still moves, just when an item is at the anchor.
    Press("view");
    // The finger returns to where it pressed, so item 2 is at the anchor again when it lifts, but
    // the list still has speed from these moves.
    for (const float way : {12.0f, 8.0f, 4.0f, 0.0f}) {
        InputFeed::FingerMove(1, {pixel.x, pixel.y + way});
        Loop.Run();
    }
    Release();
    Loop.Run(40);
    EXPECT_EQ(Heard(), "drag, rests 2");
    EXPECT_NEAR(Place(), 100, 0.01);

    InputFeed::MouseMove({pixel.x, pixel.y});
    InputFeed::MouseWheel({0, -1});
    Loop.Run(40);
    EXPECT_EQ(Heard(), "rests 3");
    EXPECT_NEAR(Place(), 150, 0.01);
    InputFeed::MouseWheel({0, 1});
    Loop.Run(40);
    EXPECT_EQ(Heard(), "rests 2");

    HoldWithTwo({pixel.x, pixel.y}, {0, 20}, [&] { return Place(); });
    EXPECT_EQ(Heard(), "drag, drag, rests 3");
    Run("list:LerpToIndex(2)");

    // The view becomes inactive during a drag.
    Press("view");
    // From item 2 the drag leads to about 100 + 70 = 170, nearer to item 3 at 150 than to item 4
    // at 200. The finger lifts while the view is hidden, so the list can settle only after it is
    // shown again.
    InputFeed::FingerMove(1, {pixel.x, pixel.y + 70});
    Loop.Run();
    View->GetSceneObject().SetActive(false);
    InputFeed::FingerUp(1);
    Loop.Run(2);
    View->GetSceneObject().SetActive(true);
    Loop.Run(40);
    EXPECT_EQ(Heard(), "drag, rests 3");
    EXPECT_NEAR(Place(), 150, 0.01);
}

TEST_F(AnchoredList, JumpsToItems) {
    Heard();
    Run("list:LerpToIndex(4)");
    EXPECT_NEAR(Place(), 200, 0.01);
    Loop.Run(5);
    EXPECT_EQ(Heard(), "") << "it rests already";
    EXPECT_THAT(Run("list:LerpToIndex(10)"), HasSubstr("\"content\" has no child 10."));
    EXPECT_NEAR(Place(), 200, 0.01);

    // The new first item raises the indexes of the others by one. Shortly after, the list returns to the index of the
    // last LerpToIndex, where another item is now.
    Run("list:LerpToIndex(2) list:CreateWithGameobject(head, function(item) item.Transform.LocalPosition = Vector3(0, 50, 0) end)");
    EXPECT_THAT(View->Content()->Child(0)->Name(), HasSubstr("head"));
    EXPECT_NEAR(Place(), 100, 0.01);
    // The children are now head at 50, i0 at 0 and i1 at -50. Index 2 means i1, so the content
    // goes from 100 to 50.
    Loop.Run(3);
    EXPECT_NEAR(Place(), 50, 0.01);
    Run("local r = list:Reposition() list:LerpToIndex(3)");
    Loop.Run(3);
    EXPECT_NEAR(Place(), 100, 0.01) << "nobody started it";
    // The call fails only after the item has been added: ten items, head and this one make 12.
    EXPECT_THAT(Run("list:Create(nil) return 'done'"), testing::Not("done"));
    EXPECT_EQ(View->Content()->ChildCount(), 12) << "the item is there";
}

TEST_F(AnchoredList, RestsInLongFramesAndWithoutItems) {
    Heard();
    Clock::SetFixedFrameTime(0.25);
    Loop.Run(2);
    // The content is moved and the end of a drag reported directly, without a finger. 130 is 20
    // from item 3 and 30 from item 2.
    View->Content()->SetAnchoredPosition({0, 130});
    View->GetSceneObject().GetComponent<ScrollViewLayout>()->OnEndDrag(*std::make_shared<PointerEvent>());
    Loop.Run(20);
    EXPECT_EQ(Heard(), "rests 3");
    EXPECT_NEAR(Place(), 150, 0.01);
    while (View->Content()->ChildCount())
        DestroyNow(&View->Content()->Child(0)->GetSceneObject());
    EXPECT_EQ(Run("return list:getClosestIndex()"), "-1");
    // Without items the end of a drag still reaches the refresh callback, with -1 as the index.
    View->GetSceneObject().GetComponent<ScrollViewLayout>()->OnEndDrag(*std::make_shared<PointerEvent>());
    Loop.Run(2);
    EXPECT_EQ(Heard(), "rests -1");
}

// The callbacks add and destroy items, move or hide the list at random, or throw.
TEST_F(AnchoredList, StandsWhateverScriptsDo) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    // Callbacks create items whose callback is act again, so the number of items is limited to 20.
    // At that limit the values 1 to 3 fall through to LerpToIndex, often with an index that has no
    // item.
    Run(R"(
        act = storm(function()
            local what, where = math.random(12), math.random(-1, 12)
            if what < 3 and content.ChildCount < 20 then list:Create(act)
            elseif what == 3 and content.ChildCount < 20 then list:CreateWithGameobject(head, act)
            elseif what < 6 then list:LerpToIndex(where)
            elseif what == 6 then SceneObject.DestroyNow(content:Child(where).SceneObject)
            elseif what == 7 then view.SceneObject:SetActive(not view.SceneObject.IsActive)
            elseif what == 8 then list:StartRoutine(list:Reposition())
            elseif what == 9 then list.CanLerp = where > 2 end
            return what == 10
        end)
        list.startDragFunc = act list:SetRefreshFunc(act)
    )");
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round > 0; --round) {
        switch (Random::Integer(0, 6)) {
        case 0: Drag(Middle, {0, Random::Float(-200, 200)}, Random::Integer(1, 4)); break;
        case 1: Run("act()"); break;
        case 2: View->GetSceneObject().SetActive(true); break;
        default: Loop.Run();
        }
    }
    View->GetSceneObject().SetActive(true);
    Run("act = function() end list.startDragFunc = nil list:SetRefreshFunc(nil)");
    while (View->Content()->ChildCount())
        DestroyNow(&View->Content()->Child(0)->GetSceneObject());
    Loop.Run(100);  // the list may still be gliding
    // The storm may have left CanLerp false and n at any value. Both are reset, so that the three
    // items lie at 0, -50 and -100 and index 1 rests at 50.
    Run("n = 0 list.CanLerp = true for i = 1, 3 do list:Create(place) end list:LerpToIndex(1)");
    Loop.Run(40);
    EXPECT_NEAR(Place(), 50, 0.01);
    DestroyNow(&View->GetSceneObject());
    Run("collectgarbage()");  // frees routines that scripts made and never started
    Loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
