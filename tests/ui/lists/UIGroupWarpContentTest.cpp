/*
 * Drives a list of foldable groups through Lua scripts and simulated fingers, and checks what the
 * player would see. The fixture builds the list and sets hear as its fill callback. A test then
 * calls Init, which has to come before other changes to the groups, and opens groups with
 * ClickHeader or SetGroupOpen. Rows() gives the headers and items with their places, while Heard()
 * gives the callbacks since it was last asked, so a bare Heard() discards earlier ones. The last
 * test makes random changes and then checks that a fresh Init still gives a correct list.
 */
#include "client/ui/lists/UIGroupWarpContent.h"

#include "engine/base/Random.h"
#include "engine/input/InputFeed.h"
#include "tests/Fuzz.h"
#include "tests/ui/lists/ListPanel.h"

using testing::HasSubstr;

namespace {

// A list of groups in a view 150 units high. Headers are 30 units high, items 40, with gaps of 10.
class FoldingList : public ListPanel {
protected:
    FoldingList() { BuildGroups(); }
    void BuildGroups() {
        Build<UIGroupWarpContent>();
        // Items follow each other every 50 units and closed headers every 40, the gap of 10
        // included. viewPixel equals the height of the view.
        Give(R"({"cellHeight": 40, "headerHeight": 30, "heightSpace": 10, "viewPixel": 150, "goHeaderPrefab": )" +
             ToText(Templates[1].Id()) + "}");
        Run("list.onInitializeItemLua = hear");
    }
};

}  // namespace

TEST_F(FoldingList, OpensAndClosesGroups) {
    EXPECT_THAT(Run("list:AddHeader(1) return 'done'"), testing::Not("done")) << "before the first Init";
    Run("list:Init({2, 0, 3})");
    EXPECT_EQ(Heard(), "head head 0 false, head head 1 false, head head 2 false");
    EXPECT_EQ(Rows(), "head@0 head@40 head@80");
    EXPECT_EQ(View->Content()->SizeDelta(), Vector2(200, 110));
    // Items are numbered through all groups, open or closed. With counts of 2, 0 and 3, item 2 is
    // the first of group 2, as the empty group 1 takes no number. Item 5 is past the end and gives
    // -1 twice.
    EXPECT_EQ(Run("local all = '' for i = -1, 5 do all = all .. list:GetItemGroupId(i) .. ',' .. list:GetItemIndexInGroup(i) .. ' ' end "
                  "return all"),
              "0,-1 0,0 0,1 2,0 2,1 2,2 -1,-1 ");

    Run("list:ClickHeader(2)");
    EXPECT_EQ(Heard(), "head head 2 true, row row 2 false");
    EXPECT_EQ(Rows(), "head@0 head@40 head@80 row@120");
    EXPECT_EQ(View->Content()->SizeDelta().y, 110 + 150);
    // Group 0 grows from 2 items to 3, so the first item of group 2 now has the number 3. The
    // table given to AddInitFunction becomes the callback's first argument.
    Run("list:AddItem(0, 1) list:AddInitFunction({name = 'mail'}) list:RefreshGroup(2)");
    EXPECT_EQ(Heard(), "mail row row 3 false, mail head head 2 true") << "its number is another one";
    // The first call takes all three items of group 2. The second then has nothing to remove, and
    // there is no group 9, so both must change nothing.
    Run("list:DelItem(2, 3) list:DelItem(2, 1) list:AddItem(9, 1)");
    EXPECT_EQ(Rows(), "head@0 head@40 head@80");
    // A header with a count of -1 is still added, as group 3 with 0 items. Group 4 doesn't exist,
    // so its count is -1.
    Run("list:SetGroupOpen(0, true) list:AddHeader(-1)");
    EXPECT_EQ(Rows(), "head@0 row@40 row@90 row@140");
    EXPECT_EQ(Run("return list:GetGroupCount(3) .. list:GetGroupCount(4)"), "0-1");
    EXPECT_THAT(Run("list:ClickHeader(-1) return 'done'"), testing::Not("done"));
    EXPECT_THAT(Run("list:RefreshGroup(7) return 'done'"), testing::Not("done"));
    EXPECT_THAT(Run("list:AddItem(1)"), HasSubstr("no overload for method takes '2' arguments"));

    // The error comes while the second header is filled. It has to reach the caller of Init, yet
    // the third header must still be placed.
    Run("list.onInitializeItemLua = function(_, row, _, index) if index == 1 and not failed then failed = true error('torn') end end");
    EXPECT_THAT(Run("list:Init({1, 1, 1})"), HasSubstr("torn"));
    EXPECT_EQ(Rows(), "head@0 head@40 head@80");
}

TEST_F(FoldingList, KeepsTheHeaderOfAnOpenGroupInView) {
    Run("list:Init({1000, 5}) list:ClickHeader(0)");
    ScrollTo(0, 500);
    // The item at 490 ends at 530, so it is still partly in view. The header has left its own
    // place at 0 and sits at the scroll position.
    EXPECT_EQ(Rows(), "row@490 head@500 row@540 row@590 row@640");
    // The end of the group pushes the header out of view.
    ScrollTo(0, 50010);
    EXPECT_EQ(Rows(), "row@49990 head@50000 head@50040");
    // The last item and the pushed header both end at 50030, so neither is in view one unit
    // further down.
    ScrollTo(0, 50031);
    EXPECT_EQ(Rows(), "head@50040");
    EXPECT_LE(View->Content()->ChildCount(), 12);
    Run("list:ResetPos()");
    Loop.Run();
    EXPECT_EQ(Rows(), "head@0 row@40 row@90 row@140");
    // The sum covers both groups: 2147483647 + 1000 + 5. It doesn't fit in an int, and the refused
    // call must leave the counts as they were.
    EXPECT_EQ(Run("list:AddItem(0, 2 ^ 31 - 1)"), "A list can't have 2147484652 items");
    // A hovering header would now be at 31. Without topHover it stays at 0 and ends at 30.
    Give(R"({"topHover": false})");
    ScrollTo(0, 31);
    EXPECT_EQ(Rows(), "head@0 row@40 row@90 row@140") << "out of view";

    // Two lists with the same templates have their own rows.
    const Ref<ScrollRect> first = View;
    BuildGroups();
    Run("list:Init({1})");
    DestroyNow(&View->GetSceneObject());
    View = first;
    EXPECT_EQ(Rows(), "head@0 row@40 row@90 row@140");
}

TEST_F(FoldingList, ChangesWhileARowGoes) {
    Run(R"(
        list:Init({20, 20})
        list.onInitializeItemLua = written(function() end)
        list:ClickHeader(0)
        content:Child(0):GetComponent(InputField).OnEndEdit = function()  -- the row leaves the view while the player writes in it
            calm = true
            list:Init({20, 20, 20})
            list:ClickHeader(0)
        end
    )");
    // Init replaces the groups and closes them while the list is still handling this scroll. The
    // callback opens group 0 again, so the rows have to be those of the new groups at 600.
    ScrollTo(0, 600);
    EXPECT_EQ(Run("return tostring(calm)"), "true");
    EXPECT_EQ(Rows(), "row@590 head@600 row@640 row@690 row@740");
}

TEST_F(FoldingList, TellsOfPressAndRest) {
    Run("list:Init({1}) list.onBeginDragLua = function() hear('press') end list.onStopLua = function() hear('rest') end");
    Loop.Run(2);
    Heard();
    InputFeed::FingerDown(1, {3, 3});
    InputFeed::FingerDown(2, {30, 3});
    Loop.Run(2);
    EXPECT_EQ(Heard(), "") << "two fingers are no press";
    InputFeed::FingerUp(2);
    Loop.Run(3);
    EXPECT_EQ(Heard(), "press");
    InputFeed::FingerUp(1);
    Loop.Run(3);
    EXPECT_EQ(Heard(), "rest");
}

// The list's callbacks change its groups or destroy rows at random, or throw.
TEST_F(FoldingList, StandsWhateverScriptsDo) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    // The group runs from -1 to 4, so some calls name a group that doesn't exist, and Init
    // sometimes gets a negative count.
    const char* const begin = R"(
        act = storm(function()
            local what, group, count = math.random(17), math.random(-1, 4), math.random(0, 9)
            if what < 3 then list:AddItem(group, count)
            elseif what < 5 then list:DelItem(group, count)
            elseif what == 5 then list:AddHeader(count)
            elseif what < 8 then list:Init({count, group, count})
            elseif what < 11 then list:ClickHeader(group)
            elseif what == 11 then list:SetGroupOpen(group, count < 5)
            elseif what == 12 then list:RefreshAll()
            elseif what == 13 then list:RefreshGroup(group)
            elseif what == 14 then SceneObject.DestroyNow(content:Child(count).SceneObject)
            elseif what == 15 and count == 0 then SceneObject.DestroyNow(list.SceneObject) end
            return what == 16
        end)
        list.onInitializeItemLua, list.onBeginDragLua, list.onStopLua = written(act), act, act
    )";
    Run(begin);
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round > 0; --round) {
        // A script has destroyed the list. The callbacks went with it, so the new list needs them
        // set again.
        if (!View) {
            BuildGroups();
            Run(begin);
        }
        switch (Random::Integer(0, 6)) {
        case 0: InputFeed::FingerDown(1, Middle); break;
        case 1: InputFeed::FingerUp(1); break;
        case 2: View->Content()->SetAnchoredPosition({0, Random::Float(-50, 900)}); break;
        case 3: Run("act()"); break;
        default: Loop.Run();
        }
    }
    if (!View)
        BuildGroups();
    // Lua fills missing values with nil, so this also removes the press and rest callbacks.
    Run("calm, list.onInitializeItemLua, list.onBeginDragLua, list.onStopLua = true, hear list:Init({9, 9}) list:ClickHeader(0)");
    ScrollTo(0, 0);
    EXPECT_EQ(Rows(), "head@0 row@40 row@90 row@140");
    // The random rounds may have left finger 1 down, so it is lifted after the list is gone. No
    // destroyed object may be kept after that.
    DestroyNow(&View->GetSceneObject());
    InputFeed::FingerUp(1);
    Loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
