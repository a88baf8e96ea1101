#include "client/ui/elements/PrefabHelper.h"

#include "engine/ui/GridLayoutGroup.h"
#include "tests/ui/elements/ElementPanel.h"

using testing::HasSubstr;

namespace {

class ItemList : public ElementPanel {
protected:
    ItemList() {
        List = Place<PrefabHelper>("list", R"({"prefabObj": )" + Template("thing") + "}");
        Run("list.onInitializeItemLua = function(...) hear(...) end");
    }
    // Calls CheckAndCreateObjs with these arguments. Returns index and extra value of each item that the script has
    // filled, and then the indices of the active children: "0 7, 1 7 | 0 1".
    std::string Make(const std::string& count) {
        const std::string error = Run("list:CheckAndCreateObjs(" + count + ")");
        std::string heard = Heard();
        for (std::size_t at; (at = heard.find("thing(Clone) ")) != heard.npos;)
            heard.erase(at, 13);
        return error + heard + " | " + Active(List->GetSceneObject());
    }

    PrefabHelper* List;
};

}  // namespace

TEST_F(ItemList, UsesItsItemsAgain) {
    SceneObject::Find("GUIRoot")->FindChild("thing")->SetActive(true);
    EXPECT_EQ(Make("5"), "0 0, 1 0, 2 0, 3 0, 4 0 | 0 1 2 3 4");
    EXPECT_EQ(Make("2, 7"), "0 7, 1 7 | 0 1");
    EXPECT_EQ(Make("7"), "0 0, 1 0, 2 0, 3 0, 4 0, 5 0, 6 0 | 0 1 5 6") << "what was hidden stays hidden when others are made";
    EXPECT_EQ(Make("7, 9.8"), "0 9, 1 9, 2 9, 3 9, 4 9, 5 9, 6 9 | 0 1 2 3 4 5 6");
    EXPECT_EQ(Run("list:SetSelf({name = 'bag'}) list:UpdateItem(6)"), "");
    EXPECT_EQ(Heard(), "bag thing(Clone) 6 9");
    EXPECT_EQ(Make("0"), " | ");
    EXPECT_THAT(Run("list:UpdateItem(7)"), HasSubstr("no item 7"));
    EXPECT_EQ(Run("list:SetSelf(nil) list.onInitializeItemLua = nil"), "");
    EXPECT_EQ(Make("1"), " | 0");
    EXPECT_THAT(Run("list:CheckAndCreateObjs()"), HasSubstr("invalid arguments to method: PrefabHelper.CheckAndCreateObjs"));

    SceneObject& first = *List->GetSceneObject().Child(0);
    first.GetTransform().SetLocalPosition({5, 6, 7});
    first.GetTransform().SetLocalScale({2, 2, 2});
    Run("list:ResetObjPos(100)");
    EXPECT_EQ(first.GetTransform().LocalPosition(), Vector3());
    EXPECT_EQ(first.GetTransform().LocalScale(), Vector3(1, 1, 1));
}

TEST_F(ItemList, GoesOnBehindAnItemThatAScriptCannotFill) {
    Run("list.onInitializeItemLua = function(_, index) if index == 1 then error('torn') end hear(index) end");
    for (const auto& [count, filled] : {std::pair("4", "0, 2, 3"), {"3", "0, 2"}, {"6", "0, 2, 3, 4, 5"}}) {
        EXPECT_THAT(Run(std::string("list:CheckAndCreateObjs(") + count + ")"), HasSubstr("torn"));
        EXPECT_EQ(Heard(), filled);
    }
}

TEST_F(ItemList, BecomesAsLongAsItsCells) {
    auto* const grid = List->GetSceneObject().AddComponent<GridLayoutGroup>();
    grid->SetCellSize({50, 20});
    const struct {
        Vector2 Spacing;
        int Count;
        Vector2 Size;
    } cases[] = {{{0, 5}, 4, {100, 95}}, {{0, 5}, 0, {100, -5}}, {{0, 0}, 3, {100, 60}}, {{5, 0}, 4, {215, 100}}, {{5, 5}, 4, {100, 100}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.Spacing));
        RectTransform& rect = RectTransform::OfOrMake(List->GetSceneObject());
        rect.SetSizeDelta({100, 100});
        grid->SetSpacing(c.Spacing);
        Run("list.hasGrid = false list:CheckAndCreateObjs(" + ToText(c.Count) + ")");
        EXPECT_EQ(rect.SizeDelta(), Vector2(100, 100));
        Run("list.hasGrid = true list:CheckAndCreateObjs(" + ToText(c.Count) + ")");
        EXPECT_EQ(rect.SizeDelta(), c.Size);
    }
    EXPECT_EQ(Run("return list.Grid ~= nil"), "True");
}

// A script may take items away, or the list itself, while it fills them.
TEST_F(ItemList, SurvivesWhatItsScriptDestroys) {
    Make("4");
    Run("list.onInitializeItemLua = function(item, index) hear(index) if index == 1 then Object.DestroyNow(item) end end");
    EXPECT_EQ(Run("list:CheckAndCreateObjs(4)"), "");
    Loop.Run();
    EXPECT_EQ(List->GetSceneObject().ChildCount(), 3);
    Run("list.onInitializeItemLua = function(item) Object.DestroyNow(item.Transform.Parent.SceneObject) end");
    EXPECT_NE(Run("list:CheckAndCreateObjs(3)"), "");
    Loop.Run();
    EXPECT_FALSE(SceneObject::Find("list"));
}
