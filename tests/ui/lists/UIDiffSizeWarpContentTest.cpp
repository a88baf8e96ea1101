#include "client/ui/lists/UIDiffSizeWarpContent.h"

#include "engine/base/Random.h"
#include "engine/input/InputFeed.h"
#include "tests/Fuzz.h"
#include "tests/ui/lists/ListPanel.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

namespace {

class DiffSizeList : public ListPanel {
protected:
    DiffSizeList() { BuildChat(); }
    void BuildChat() {
        Build<UIDiffSizeWarpContent>();
        Run("list.spacing = Vector2(5, 10) list.onInitializeItemLua = hear");
    }
    // Drags from the middle of the view, so many pixels up or, with a negative number, down.
    void Drag(float way) {
        InputFeed::FingerDown(1, Middle);
        Loop.Run();
        for (const float part : {0.5f, 1.0f}) {  // the list is told of the drag when half the way is done
            InputFeed::FingerMove(1, Middle + Vector2{0, part * way});
            Loop.Run();
        }
        InputFeed::FingerUp(1);
        Loop.Run();
    }
};

}  // namespace

TEST_F(DiffSizeList, ShowsWhatIsInView) {
    Run("list.needMoveTop = false for i, height in ipairs{100, 50, 80} do list:AddItem(i - 1, Vector2(200, height)) end");
    EXPECT_EQ(Heard(), "row0 0, row1 1, row2 2");
    EXPECT_EQ(Rows(), "row0@0 row1@110 row2@170");
    EXPECT_EQ(View->Content()->SizeDelta(), Vector2(200, 260));
    ScrollTo(0, 119);
    EXPECT_EQ(Rows(), "row0@0 row1@110 row2@170");
    ScrollTo(0, 120);
    EXPECT_EQ(Rows(), "row1@110 row2@170");
    ScrollTo(0, 500);
    EXPECT_EQ(Rows(), "row0@0 row1@110 row2@170") << "beyond all";
    EXPECT_EQ(Heard(), "row0 0");

    // Scripts may change items directly. An item is placed by its index.
    Run("list.lstData[0].itemSize = Vector2(200, 20) list.lstData[2].index = 0 list:Refresh()");
    EXPECT_EQ(Rows(), "row0@0 row2@0 row1@30");
    Run("list.lstData[0].itemSize = Vector2(200, 90)");
    ScrollTo(0, 110);
    EXPECT_EQ(Rows(), "row2@0 row1@100") << "sizes count at once";
    ScrollTo(0, 0);
    EXPECT_EQ(Run("return list.lstData[1].ItemPoolCtrl.Name .. list.lstData.Count"), "row13");

    // A thousand items need only a few objects. With needMoveTop, new items are scrolled into view.
    Run("list.needMoveTop = true for i = 3, 999 do list:AddItem(i, Vector2(200, 40)) end");
    EXPECT_EQ(View->Content()->AnchoredPosition().y, View->Content()->SizeDelta().y - 150);
    EXPECT_THAT(Rows(), HasSubstr("row999"));
    EXPECT_LE(View->Content()->ChildCount(), 8);

    // Short items behind a long one come into view before the long one has left.
    Run("list.needMoveTop = false list:ClearItems() list:AddItem(0, Vector2(200, 300)) for i = 1, 20 do list:AddItem(i, Vector2(200, 20)) end");
    ScrollTo(0, 290);
    EXPECT_THAT(Rows(), AllOf(HasSubstr("row5@430"), Not(HasSubstr("row8@"))));
    Run("list:ClearItems() for i = 0, 999 do list:AddItem(i, Vector2(200, 40)) end");

    // The view becomes larger, as when the player turns the screen.
    ScrollTo(0, 60);
    EXPECT_THAT(Rows(), Not(HasSubstr("@450")));
    RectTransform::OfOrMake(View->GetSceneObject()).SetSizeDelta({200, 400});
    Loop.Run();
    EXPECT_THAT(Rows(), HasSubstr("@450"));

    // Scripts can fill the list anew, and scroll it back to where the player was.
    for (int i = 0; i < 2; ++i) {
        Run("list.needMoveTop = false list:ClearItems() for i = 0, 999 do list:AddItem(i, Vector2(200, 40)) end");
        ScrollTo(0, 500);
        EXPECT_THAT(Rows(), HasSubstr("row10@500"));
    }

    Heard();
    Run("list:SetSelf({name = 'chat'}) list:ClearItems()");
    EXPECT_EQ(Rows(), "");
    EXPECT_EQ(View->Content()->SizeDelta(), Vector2(200, 0));
    EXPECT_EQ(View->Content()->AnchoredPosition(), Vector2());
    Run("list:AddItem(0, Vector2(200, 40), 5) list:AddItem(0, Vector2(200, 40), 1)");
    EXPECT_EQ(Heard(), "chat row0 0");
    EXPECT_THAT(Run("list:AddItem(0)"), HasSubstr("invalid arguments to method: UIDiffSizeWarpContent.AddItem"));
}

TEST_F(DiffSizeList, StaysWithItsNewestItemWhateverItHadBefore) {
    const std::string fill = "for i = 0, 99 do list:AddItem(i, Vector2(200, 40)) end";
    Run(fill);
    View->SetVelocity({0, -2000});
    Loop.Run(3);
    Run("list:ClearItems() " + fill);
    Loop.Run(5);
    EXPECT_EQ(View->Content()->AnchoredPosition().y, 100 * 50 - 150);
}

TEST_F(DiffSizeList, LiesOnItsSide) {
    Run("list.layout = Layout.Horizontal for i = 0, 9 do list:AddItem(i, Vector2(60, 40)) end");
    EXPECT_EQ(Rows(), "row0@0 row1@65 row2@130 row3@195 row4@260 row5@325");
    EXPECT_EQ(View->Content()->SizeDelta(), Vector2(650, 150));
    ScrollTo(-59, 0);
    EXPECT_THAT(Rows(), HasSubstr("row0@0"));
    ScrollTo(-60, 0);
    EXPECT_EQ(Rows(), "row1@65 row2@130 row3@195 row4@260 row5@325 row6@390");
    EXPECT_FALSE(View->IsVertical());

    // Items that are added at the end of a horizontal list don't move it up or down.
    Run("view.HorizontalBar = view.VerticalBar list.onLoadNewItemLua = function() list:AddItem(0, Vector2(60, 40), 2) end");
    ScrollTo(0, 0);
    InputFeed::MouseMove(Middle);
    InputFeed::MouseWheel({-1, 0});
    Wait(0.3);
    EXPECT_EQ(Run("return list.lstData.Count"), "11");
    EXPECT_EQ(View->Content()->AnchoredPosition().y, 0);
}

TEST_F(DiffSizeList, NeedsAViewThatTellsOfDrags) {
    Set("other", Add<Image>("other")->GetSceneObject().AddComponent<UIDiffSizeWarpContent>());
    SceneObject::Find("other")->AddComponent<ScrollRect>();
    EXPECT_EQ(Run("return tostring(other._ScrollRect) .. tostring(other._Content) .. list._Content.Name"), "nilnilcontent");
    EXPECT_THAT(Run("other:AddItem(0, Vector2(1, 1)) return 'done'"), Not("done"));
    EXPECT_THAT(Run("other:ClearItems() return 'done'"), Not("done"));
    // Scripts can call the view's callbacks themselves, also with nil.
    EXPECT_EQ(Run("list:AddItem(0, Vector2(1, 1)) view.OnPointerDownWithParam(nil) view.OnPointerUpWithParam(nil)"), "");
}

TEST_F(DiffSizeList, GetsMoreAtBothEnds) {
    Run(R"(
        for i = 0, 4 do list:AddItem(i, Vector2(200, 40)) end
        list.onLoadHistoryItemLua = function()
            hear('history?')
            for i, height in ipairs{40, 60, 50} do list:AddItem(i - 1, Vector2(200, height), 0) end
        end
        list.onHistoryAddLua = function() hear('history', list.lstData.Count) end
        list.onLoadNewItemLua = function() hear('news?') end
        list.onNewItemAddLua = function() hear('news', list.lstData.Count) end
    )");
    ScrollTo(0, 50);
    Heard();
    Drag(-20);
    EXPECT_EQ(Heard(), "") << "there is more above";
    ScrollTo(0, 0);
    View->StopMovement();
    View->SetInertia(false);
    Drag(-30);
    EXPECT_EQ(Heard(), "history?");
    const float before = View->Content()->AnchoredPosition().y;
    Drag(-30);
    Loop.Run(2);
    EXPECT_THAT(Heard(), HasSubstr("history 8"));
    EXPECT_NEAR(View->Content()->AnchoredPosition().y, before - 30 + 180 - 15, 0.001) << "what was in view still is";
    EXPECT_EQ(Run("local all = '' for i = 0, 7 do all = all .. list.lstData[i].index end return all"), "01234567");
    EXPECT_EQ(Run("return list.lstData[1].itemSize.y"), "60");

    // News that scripts add after onLoadNewItemLua has returned wait for the next drag at the bottom, at least a second
    // later. This drag doesn't call the function.
    ScrollTo(0, 1000);
    Drag(30);
    EXPECT_THAT(Heard(), HasSubstr("news?"));
    Run("list:AddItem(0, Vector2(200, 70), 2) list:AddItem(1, Vector2(200, 40), 2)");
    Drag(30);
    Wait(1);
    EXPECT_EQ(Heard().find("news"), std::string::npos);
    Drag(30);
    const float end = View->Content()->AnchoredPosition().y;
    Wait(0.3);
    EXPECT_EQ(Run("return list.lstData[9].index"), "9");
    EXPECT_THAT(Heard(), HasSubstr("news 10"));
    EXPECT_EQ(View->Content()->AnchoredPosition().y, end + 15 + 80);

    // A turn of the wheel at the top moves the list by 40 units, and history is added. What was in view still is.
    ScrollTo(0, 0);
    InputFeed::MouseMove(Middle);
    InputFeed::MouseWheel({0, 1});
    Wait(0.3);
    EXPECT_THAT(Heard(), HasSubstr("history?, history 13"));
    EXPECT_EQ(View->Content()->AnchoredPosition().y, 180 - 40);

    // If the list is pulled further than the new items are long, it stays where it is. One item has the index INT_MAX,
    // which the list has to raise without undefined behaviour.
    Run("list.lstData[12].index = 2 ^ 31 - 1 list.onLoadHistoryItemLua = function() list:AddItem(0, Vector2(200, 10), 0) end");
    Wait(1);
    ScrollTo(0, 0);
    Drag(-80);
    const float pulled = View->Content()->AnchoredPosition().y;
    Wait(0.3);
    EXPECT_EQ(Run("return list.lstData.Count"), "14");
    EXPECT_EQ(View->Content()->AnchoredPosition().y, pulled);
}

TEST_F(DiffSizeList, AsksForMoreWhereTheWheelTurns) {
    const auto heardAfterSteps = [this](float steps) {
        InputFeed::MouseWheel({0, steps});
        Wait(1.1f);
        return Heard();
    };
    Run("list.onLoadHistoryItemLua = function() hear('history?') end list.onLoadNewItemLua = function() hear('news?') end "
        "list:AddItem(0, Vector2(200, 40))");
    InputFeed::MouseMove(Middle);
    Wait(0.1f);
    Heard();
    EXPECT_EQ(heardAfterSteps(1), "history?") << "a short list is at both ends";
    EXPECT_EQ(heardAfterSteps(-1), "news?");
    Run("for i = 1, 9 do list:AddItem(i, Vector2(200, 40)) end");
    Wait(0.1f);
    Heard();
    EXPECT_EQ(heardAfterSteps(-1), "news?");
    EXPECT_EQ(heardAfterSteps(1).find('?'), std::string::npos) << "away from the end";
}

TEST_F(DiffSizeList, KeepsWhatComesLateOutOfAnotherChannel) {
    Run(R"(
        function show(channel, count)
            list.onInitializeItemLua = function(row, index) row.Name = channel .. index end
            list:ClearItems()
            for i = 0, count - 1 do list:AddItem(i, Vector2(200, 40)) end
        end
        list.needMoveTop = false
        list.onLoadHistoryItemLua = function() list:AddItem(0, Vector2(200, 40), 0) end
        show('world', 5)
    )");
    ScrollTo(0, 0);
    Drag(-30);
    Run("show('guild', 2)");
    Wait(1);
    EXPECT_EQ(Rows(), "guild0@0 guild1@50");

    // The channel may also change in the callback that reports added history.
    Run("list.onHistoryAddLua = function() show('friends', 5) end");
    Drag(-30);
    Wait(1);
    EXPECT_EQ(Rows(), "friends0@0 friends1@50 friends2@100 friends3@150 friends4@200");
    EXPECT_EQ(View->Content()->AnchoredPosition(), Vector2());
}

// The list's callbacks change or destroy its items and rows at random, or throw, while a player drags.
TEST_F(DiffSizeList, StandsWhateverScriptsDo) {
    Random::Seed(FuzzSetting("OMNI_FUZZ_SEED", 1));
    Run(R"(
        act = storm(function()
            local what, where = math.random(22), math.random(0, 9)
            local data = list.lstData
            if what < 6 then list:AddItem(where, Vector2(math.random(200), math.random(90)), math.random(0, 2))
            elseif what == 6 then list:ClearItems()
            elseif what < 9 then list:Refresh()
            elseif what == 9 then list.lstData = nil
            elseif what == 10 then list.lstData = {list.lstData[0], list.lstData[0]}
            elseif what == 11 then data[0] = nil
            elseif what == 12 then list.lstTopData = nil
            elseif what == 13 then SceneObject.DestroyNow(data[0].ItemPoolCtrl.SceneObject)
            elseif what == 14 then data[0].ItemPoolCtrl:Release()
            elseif what == 15 then list.SceneObject:SetActive(not list.SceneObject.IsActive)
            elseif what == 16 then list.layout = math.random(0, 1)
            elseif what == 17 then data[0].itemSize = Vector2(0 / 0, 1 / 0)
            elseif what == 18 and math.random(9) == 1 then SceneObject.DestroyNow(list.SceneObject) end
            return what == 19
        end)
        function begin()
            for _, name in ipairs{'onInitializeItemLua', 'onLoadHistoryItemLua', 'onHistoryAddLua', 'onLoadNewItemLua', 'onNewItemAddLua'} do
                list[name] = act
            end
            list.onInitializeItemLua = written(act)
        end
        begin()
    )");
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 3000); round > 0; --round) {
        if (!View) {
            BuildChat();
            Run("begin()");
        }
        const Vector2 finger = Middle + Vector2{0, Random::Float(-100, 100)};
        switch (Random::Integer(0, 8)) {
        case 0: InputFeed::FingerDown(1, finger); break;
        case 1: InputFeed::FingerMove(1, finger); break;
        case 2: InputFeed::FingerUp(1); break;
        case 3: View->GetSceneObject().SetActive(true); break;
        case 4:
        case 5: Run("act()"); break;
        default: Loop.Run();
        }
    }
    if (!View)
        BuildChat();
    // 200000 entries for one item without height, so all of them are in view, and a NaN in the spacing. The list has to
    // measure the entries once, and not again for each of them.
    Run("calm = true list.layout = 0 list:ClearItems() list:AddItem(0, Vector2(200, 0)) local same = {} "
        "for i = 1, 200000 do same[i] = list.lstData[0] end list.spacing = Vector2(0 / 0, 0) list.lstData = same list:Refresh()");
    View->GetSceneObject().SetActive(true);
    Run("calm, list.layout, list.needMoveTop, list.onInitializeItemLua, list.spacing = true, 0, false, hear, Vector2(5, 10) "
        "list:ClearItems() for i = 0, 3 do list:AddItem(i, Vector2(200, 40)) end");
    EXPECT_EQ(Rows(), "row0@0 row1@50 row2@100 row3@150");
    DestroyNow(&View->GetSceneObject());
    InputFeed::FingerUp(1);
    Loop.Run(2);
    EXPECT_THAT(ObjectTable::KeptDestroyed(), testing::IsEmpty());
}
