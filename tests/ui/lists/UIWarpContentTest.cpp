/*
 * Drives a list of equally large cells through Lua scripts, fingers and the wheel, and checks
 * which items have objects and where the list comes to rest. The fixture builds the list with one
 * item per line and sets hear as its fill callback. Init sets the number of items, and scrolling
 * then hands the objects of lines that left the view to lines that enter it. Many changes fill the
 * rows again in the next frame, so tests run the loop before they read Heard(), which also empties
 * its record. The last test makes random changes and checks that the list recovers.
 */
#include "client/ui/lists/UIWarpContent.h"

#include "client/assets/pools/PoolModule.h"
#include "engine/base/Random.h"
#include "engine/input/InputFeed.h"
#include "engine/ui/GridLayoutGroup.h"
#include "tests/Fuzz.h"
#include "tests/ui/lists/ListPanel.h"

using testing::HasSubstr;

namespace {

// Lines are 50 units apart, and three are in view.
class GridList : public ListPanel {
protected:
    GridList() { BuildGrid(); }
    void BuildGrid(bool isOnContent = false) {
        Build<UIWarpContent>(isOnContent);
        Give(R"({"arrangement": 1, "cellWidth": 60, "cellHeight": 40, "cellHeightSpace": 10, "viewCount": 4, "visibleCount": 3})");
        Run("list.onInitializeItemLua = hear");
    }
};

}  // namespace

TEST_F(GridList, HasObjectsOnlyForLinesInView) {
    Run("list:Init(10000)");
    // The refused call must leave the list of 10000 as it was: the callbacks heard next are those
    // of the first Init alone.
    EXPECT_EQ(Run("list:Init(2 ^ 31 - 1)"), "A list can't have 2147483647 items");
    EXPECT_EQ(Heard(), "row0 0, row1 1, row2 2, row3 3");
    EXPECT_EQ(Rows(), "row0@0 row1@50 row2@100 row3@150");
    Loop.Run();
    EXPECT_EQ(Heard(), "row0 0, row1 1, row2 2, row3 3") << "all are filled again in the first frame";
    // There is no gap after the last line, hence the 10 units less.
    EXPECT_EQ(View->Content()->SizeDelta(), Vector2(200, 10000 * 50 - 10));
    ScrollTo(0, 125);
    EXPECT_EQ(Heard(), "row4 4, row5 5");
    EXPECT_EQ(Rows(), "row2@100 row3@150 row4@200 row5@250");
    EXPECT_EQ(Run("return list.GetCurrentScrollPerLineIndex"), "2");
    ScrollTo(0, 9999 * 50);
    EXPECT_EQ(Rows(), "row9999@499950");
    EXPECT_LE(View->Content()->ChildCount(), 5);
    // Above the top, the first line must stay 0 and not become negative.
    ScrollTo(0, -500);
    EXPECT_EQ(Rows(), "row0@0 row1@50 row2@100 row3@150");
    EXPECT_EQ(View->Content()->Child(0)->Name(), "row0");

    Heard();
    Run("list.maxPerLine = 3 list:AddInitFunction({name = 'bag'}) list:Init(8) list:setUpdateRectItem(1)");
    EXPECT_THAT(Heard(), HasSubstr("bag row7 7"));
    EXPECT_EQ(Rows(), "row3@50 row6@100 row4@110 row7@160 row5@170");
    EXPECT_EQ(Run("local p = list:getLocalPositionByIndex(5) return p.x .. ' ' .. p.y"), "120 -50");
}

TEST_F(GridList, FollowsItsData) {
    Run("list:Init(3)");
    Loop.Run();
    Heard();
    // Inserting at 1 moves the later items, but at once just the added object is filled, with the
    // last index. The next frame fills all four, so that each row shows its new item.
    Run("list:AddItem(1)");
    EXPECT_EQ(Heard(), "row3 3") << "the new one is the last";
    Loop.Run();
    EXPECT_EQ(Heard(), "row0 0, row1 1, row2 2, row3 3");
    // The list has items 0 to 3, so the first four calls name places that don't exist and do
    // nothing. AddItem(4) is valid, as the index may equal the count, but its line is below the
    // four that have objects.
    Run("list:AddItem(5) list:DelItem(4) list:DelItem(-1) list:UpdateItem(7) list:AddItem(4) list:DelItem(4)");
    Loop.Run();
    EXPECT_EQ(Heard(), "");
    // The remaining rows are in place at once, while their contents follow in the next frame.
    Run("list:DelItem(0)");
    EXPECT_EQ(Rows(), "row0@0 row1@50 row2@100");
    Loop.Run();
    EXPECT_EQ(Heard(), "row0 0, row1 1, row2 2");
    EXPECT_EQ(View->Content()->SizeDelta().y, 140);
    Run("list:ClearItems()");
    EXPECT_EQ(Rows(), "");
    Run("list:AddItem(0) list:AddItem(1) list:DelItem(0)");
    EXPECT_EQ(Rows(), "row0@0");

    // A script may add an item while it fills a row.
    Run(R"(
        local words = {'a', 'b', 'c'}
        list.onInitializeItemLua = function(row, index)
            if index == 1 and #words == 3 and isOpen then
                table.insert(words, 1, 'new')
                list:AddItem(0)
            end
            row.Name = words[index + 1]
        end
        list:Init(3)
    )");
    // The fill after Init must be over before isOpen is set, so that the insertion happens in a
    // fill that UpdateItem brings about. As words then has four entries, it happens once.
    Loop.Run();
    Run("isOpen = true list:UpdateItem(0)");
    Loop.Run(2);
    EXPECT_EQ(Rows(), "new@0 a@50 b@100 c@150");
    Run("list.onInitializeItemLua = hear");

    // Scripts can fill the list anew, and scroll it back to where the player was.
    Run("list:Init(30)");
    ScrollTo(0, 500);
    // Init goes back to the top, so the rows have to follow the second scroll too, although it
    // ends at the same 500 as the first.
    Run("list:Init(30)");
    ScrollTo(0, 500);
    EXPECT_EQ(Rows(), "row10@500 row11@550 row12@600 row13@650");
    // Scripts may destroy the rows themselves before they fill the list again.
    Run("for i = content.ChildCount - 1, 0, -1 do SceneObject.DestroyNow(content:Child(i).SceneObject) end list:Init(3)");
    EXPECT_EQ(Rows(), "row0@0 row1@50 row2@100");

    // The end of a battle clears the pools of PoolModule. Those of lists aren't among them, so the rows stay.
    Run("list:Init(9)");
    PoolModule::Instance().Release();
    PoolModule::Instance().Clear(true);
    EXPECT_EQ(Rows(), "row0@0 row1@50 row2@100 row3@150");
    // Rows that scripts have made inactive are used again for other items.
    Run("list.onInitializeItemLua = function(row) row:SetActive(false) end");
    // If inactive rows weren't used again, nine rounds would leave at least nine children.
    Run("for _ = 1, 9 do list:ClearItems() list:AddItem(0) end");
    EXPECT_LT(View->Content()->ChildCount(), 9);
    // Just the component goes and the content stays, so the list itself has to remove its rows,
    // also those it keeps for later use.
    DestroyNow(View->GetSceneObject().GetComponent<UIWarpContent>());
    Loop.Run(2);
    EXPECT_EQ(View->Content()->ChildCount(), 0);
}

TEST_F(GridList, BeginsAtRestWhateverItHadBefore) {
    Run("list:Init(1000)");
    View->SetVelocity({0, 2000});
    Loop.Run(3);
    // Init has to stop the movement as well as reset the position, or the remaining velocity would
    // carry the new list away from the top.
    Run("list:Init(500)");
    Loop.Run(5);
    EXPECT_EQ(View->Content()->AnchoredPosition().y, 0);
}

TEST_F(GridList, GoesOnAfterAScriptFailed) {
    Run("list.onInitializeItemLua = function(row, index) if index == 1 and not failed then failed = true error('torn') end end");
    // The error reaches the caller of Init, but the rows after the failed one must still be
    // placed.
    EXPECT_THAT(Run("list:Init(9)"), HasSubstr("torn"));
    EXPECT_EQ(Rows(), "row0@0 row1@50 row2@100 row3@150");
}

TEST_F(GridList, ScrollsToItems) {
    Run("list:Init(20)");
    const auto place = [&](const std::string& call) {
        Run("list:" + call);
        Loop.Run();
        return View->Content()->AnchoredPosition().y;
    };
    // 20 lines of 50 units, less the last gap, in a view of 150: 840 can be scrolled, which counts as 17 steps.
    EXPECT_NEAR(place("AimAtFirstPos(5)"), 840 * 200.0 / 850, 0.01);
    EXPECT_THAT(Rows(), HasSubstr("row3@150"));
    EXPECT_NEAR(place("AimAtEndPos(5)"), 840 * 100.0 / 850, 0.01);
    EXPECT_NEAR(place("AimAtCenterPos(5)"), 840 * 150.0 / 850, 0.01);
    // Item 20 would need 19 of the 17 steps, so the place is limited to the end of the list.
    EXPECT_NEAR(place("AimAtFirstPos(20)"), 840, 0.01);
    EXPECT_NEAR(place("AimAtFirstPos(21)"), 840, 0.01) << "there is none";
    EXPECT_NEAR(place("AimAtFirstPos(1)"), 0, 0.01);
    EXPECT_NEAR(place("SetItemInView(3)"), 0, 0.01);
    // The sixth item is at 250 and ends at 290. The list moves just far enough for that edge to
    // meet the lower edge of the view: 290 - 150 = 140. The third ends at 140 and needed no move.
    EXPECT_NEAR(place("SetItemInView(6)"), 100 + 190 - 150, 0.01);
    Run("list:ResetPos()");
    EXPECT_EQ(View->Content()->LocalPosition().y, 0);
    EXPECT_EQ(Run("return list.GetCurrentScrollPerLineIndex"), "0");
    Run("list:Init(3)");
    EXPECT_NEAR(place("AimAtFirstPos(2)"), 0, 0.01) << "all are in view";
    // 3 items less this visibleCount is more than an int can hold, so the number of steps must not
    // be calculated in plain int.
    Give(R"({"visibleCount": -2147483648})");
    EXPECT_NEAR(place("AimAtFirstPos(2)"), 0, 0.01);
}

TEST_F(GridList, StandsStillForGoodWhenItBeginsShort) {
    auto* const grid = View->Content()->GetSceneObject().AddComponent<GridLayoutGroup>();
    // The second Init has far more items than fit, but must not turn the view's scrolling or its
    // image's raycasts on again.
    Run("list:Init(5) list:Init(20)");
    EXPECT_TRUE(grid->IsEnabled());
    EXPECT_FALSE(View->IsEnabled());
    EXPECT_FALSE(View->GetSceneObject().GetComponent<Image>()->IsRaycastTarget());
}

TEST_F(GridList, TellsOfPressAndRestAndSnaps) {
    Give(R"({"CanLerp": true, "lerpType": 1})");
    Run("list:Init(30) list.onBeginDragLua = function() hear('press') end list.onStopLua = function(v) hear('rest', v > 0.5) end");
    Loop.Run(2);
    Heard();
    InputFeed::FingerDown(1, {3, 3});
    Loop.Run(2);
    EXPECT_EQ(Heard(), "press");
    View->Content()->SetAnchoredPosition({0, 120});
    InputFeed::FingerUp(1);
    Loop.Run(40);
    EXPECT_THAT(Heard(), HasSubstr("rest true"));
    EXPECT_NEAR(View->Content()->AnchoredPosition().y, 100, 0.1);
    EXPECT_TRUE(View->HasInertia());

    HoldWithTwo(Middle, {0, 20}, [&] { return View->Content()->AnchoredPosition().y; });

    // At its end, the list rests there and not on an item, also when it was pulled beyond the end.
    View->SetMovement(ScrollMovement::Elastic);
    // 30 items are 1490 units long, so the list ends at 1490 - 150 = 1340. The nearest line to
    // 1330 is at 1350, beyond that end, so snapping to lines alone would never come to rest.
    for (const float place : {1330.0f, 1400.0f}) {
        View->Content()->SetAnchoredPosition({0, place});
        Loop.Run(60);
        EXPECT_NEAR(View->Content()->AnchoredPosition().y, 1340, 0.1);
        EXPECT_TRUE(View->HasInertia());
    }

    // A list that scripts scroll as soon as it is filled stays where they want it.
    BuildGrid();
    Give(R"({"CanLerp": true, "lerpType": 1})");
    // The script scrolls before the first frame after Init, so nothing that the list does in that
    // frame may take it back to the top.
    Run("list:Init(30) content.AnchoredPosition = Vector2(0, 100)");
    Loop.Run(40);
    EXPECT_NEAR(View->Content()->AnchoredPosition().y, 100, 0.1);

    // The view itself moves, as when a player resizes the window. That doesn't scroll the list.
    View->GetTransform().SetLocalPosition({0, 70, 0});
    Loop.Run(40);
    EXPECT_NEAR(View->Content()->AnchoredPosition().y, 100, 0.1);

    // The component may also be on the content instead of the view: a wheel still scrolls the list.
    BuildGrid(true);
    Give(R"({"CanLerp": true, "lerpType": 1})");
    View->Content()->GetSceneObject().AddComponent<Image>();
    Run("list:Init(30)");
    Loop.Run(2);
    const Vector3 pixel = Eye->WorldToScreenPoint(View->GetTransform().Position());
    InputFeed::MouseMove({pixel.x, pixel.y});
    InputFeed::MouseWheel({0, -1});
    Loop.Run(40);
    EXPECT_NEAR(View->Content()->AnchoredPosition().y, 50, 0.1);
}

TEST_F(GridList, SaysWhatIsMissing) {
    Give(R"({"content": 0})");
    // Init reports the missing content in the log, with the name of the view's object, so the test
    // reads the last entry there.
    Run("list:Init(3)");
    EXPECT_THAT(Logged().back().Text, HasSubstr("异常:请检测<view>对象上UIWarpContent对应ScrollRect、Content、GoItemPrefab"));
}

// The list's callbacks change the list or destroy rows at random, or throw.
TEST_F(GridList, StandsWhateverScriptsDo) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    // The indices go up to 30 and are often past the end of the list, and maxPerLine can become 0,
    // which must not end in a division by zero. One outcome switches the list off or on, and a
    // rare one destroys it.
    const char* const begin = R"(
        act = storm(function()
            local what, where = math.random(18), math.random(0, 30)
            if what < 4 then list:AddItem(where)
            elseif what < 6 then list:DelItem(where)
            elseif what == 6 then list:ClearItems()
            elseif what < 9 then list:Init(where)
            elseif what == 9 then list:Refresh()
            elseif what == 10 then list:UpdateItem(where)
            elseif what == 11 then list:setUpdateRectItem(where)
            elseif what == 12 then list:AimAtCenterPos(where)
            elseif what == 13 then list.maxPerLine = math.random(0, 4)
            elseif what == 14 then SceneObject.DestroyNow(content:Child(where % 4).SceneObject)
            elseif what == 15 then list.SceneObject:SetActive(not list.SceneObject.IsActive)
            elseif what == 16 and where == 0 then SceneObject.DestroyNow(list.SceneObject) end
            return what == 17
        end)
        list.onInitializeItemLua, list.onBeginDragLua, list.onStopLua = written(act), act, act
    )";
    Run(begin);
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round > 0; --round) {
        if (!View) {
            BuildGrid();
            Run(begin);
        }
        switch (Random::Integer(0, 7)) {
        case 0: InputFeed::FingerDown(1, Middle); break;
        case 1: InputFeed::FingerUp(1); break;
        // A script may have switched the list off. Without this step, it could stay inactive for
        // many rounds and the frames would test little.
        case 2: View->GetSceneObject().SetActive(true); break;
        case 3: View->Content()->SetAnchoredPosition({0, Random::Float(-50, 900)}); break;
        case 4: Run("act()"); break;
        default: Loop.Run();
        }
    }
    if (!View)
        BuildGrid();
    // The random rounds may end with the list inactive or with another maxPerLine. Both are set
    // back, as the places below need one item per line. The two callbacks without a value become
    // nil.
    View->GetSceneObject().SetActive(true);
    Run("calm, list.maxPerLine, list.onInitializeItemLua, list.onBeginDragLua, list.onStopLua = true, 1, hear list:Init(30)");
    ScrollTo(0, 500);
    EXPECT_EQ(Rows(), "row10@500 row11@550 row12@600 row13@650");
    DestroyNow(&View->GetSceneObject());
    // Finger 1 may still be down from the random rounds. It is lifted when its target no longer
    // exists, which has to work too.
    InputFeed::FingerUp(1);
    Loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
