/*
 * Builds a small shop page from layout files written in Lua, with several scripted elements on it,
 * and checks that they work together in the running game. The files are given to the game as
 * strings beside some of its own. The test loads the page, copies it below the root of the UI,
 * drives each element from a script, lets a frame pass and then reads texts and sizes back in one
 * line.
 */
#include "client/ui/panels/UIManager.h"
#include "engine/object/Class.h"
#include "tests/assets/packs/GameWithPacks.h"

namespace {

std::map<std::string, std::string> ShopFiles() {
    std::map<std::string, std::string> files =
        FilesOfTheGame({"parts/Controls.lua", "resources/Shapes/Disc.png", "resources/Shapes/Round.lua", "resources/Shapes/Thin.lua"});
    // The timer on the page takes its unit letters from these strings, which is why its text ends
    // up as 2d01h02m05s.
    files["lua/Config/string.en/StringConfig_Interface.json"] = R"({"id": [16, 17, 18, 19], "string": ["s", "m", "h", "d"]})";
    files["shop/Good.lua"] = R"(local Controls = require 'parts/Controls'
        return Controls.Frame('Good', {0, 0, 120, 60}, Controls.Shade) {
            Controls.Whole 'Name' {ShrinkText {Alignment = 'MiddleCenter', BestFit = true, BestFitMax = 30, Color = Controls.Ink}},
        })";
    // The offset of 40 is what the test finds again as the difference between the hint's width and
    // the preferred width of its words.
    files["shop/Hint.lua"] = R"(local Controls = require 'parts/Controls'
        return Controls.Frame('Hint', {0, 0, 200, 60}, Controls.Sun) {
            ResetWidth {m_IsMutil = true, m_Offset = 40, m_High = 60},
            Controls.Whole 'Words' {Text {Alignment = 'MiddleCenter', FontSize = 26, Color = Controls.Ink}},
        })";
    // Prefabs are named by their paths, and each display makes its items from them. Goods is only
    // 10 high here; its grid has one column, so three goods make it 3 * 60 + 2 * 10 = 200 high.
    // Prizes has room for three, so the fourth one that the test asks for has to wait.
    files["shop/Shop.lua"] = R"(local Controls = require 'parts/Controls'
        return Controls.Whole 'Shop' {
            Image {Color = Controls.Paper},
            Controls.Label('Left', {40, 20, 500, 60}, '', 40) {CountDownTimer {isChinese = true, timeFormat = 'SecondDay'}},
            Controls.Area('Goods', {40, 100, 260, 10}) {
                GridLayoutGroup {CellSize = {120, 60}, Spacing = {0, 10}, Constraint = 'FixedColumnCount', ConstraintCount = 1},
                PrefabHelper {prefabObj = 'shop/Good', hasGrid = true},
            },
            Controls.Area('Hints', {500, 300, 400, 60}) {UIDisplayOneByOne {Prefab = 'shop/Hint', MiniInterval = 1}},
            Controls.Area('Prizes', {900, 100, 200, 400}) {
                GridLayoutGroup {CellSize = {200, 60}, Spacing = {0, 10}},
                UIReplaceDisplayItem {Prefab = 'shop/Hint', MaxCount = 3, RemainSeconds = 5, MinSeconds = 1},
            },
            Controls.Area('Cards', {700, 600, 100, 100}) {
                SmoothTranslateSortObj {m_cardOffset = -200},
                Controls.Frame('A', {0, 0, 120, 90}, Controls.Green), Controls.Frame('B', {0, 0, 120, 90}, Controls.Green),
            },
        })";
    return files;
}

class GameWithShop : public GameWithPacks {
protected:
    GameWithShop() : GameWithPacks(ShopFiles()) {}
};

}  // namespace

TEST_F(GameWithShop, MakesItsPageOfLayoutsAndScripts) {
    State->Globals().Set("root", &UIManager::GetInst()->GetTransform());
    // The callback runs when the load is finished, so Shop exists only after FinishLoads. It is a
    // global because the later scripts are separate chunks.
    Run("VantorFramework.ResourceManager.LoadPrefabAsync('Shop', function(shop) shop = SceneObject.Copy(shop, root) Shop = shop.Transform end)");
    FinishLoads();
    Loop.Run(2);
    // Callbacks are set before the calls that create items, since these fill in the texts.
    // PrefabHelper counts items from 0 and Lua tables from 1, hence names[i + 1].
    EXPECT_EQ(Run(R"(
        local function at(path, class) return Shop:Find(path):GetComponent(class) end
        at('Left', CountDownTimer):SetTime(2 * 86400 + 3725)
        local names = {'Apple', 'A very long name', 'Honey'}
        local goods = at('Goods', PrefabHelper)
        goods.onInitializeItemLua = function(item, i) item.Transform:Find('Name'):GetComponent(Text).Text = names[i + 1] end
        goods:CheckAndCreateObjs(#names)
        local hints = at('Hints', UIDisplayOneByOne)
        hints.OnShowItem = function(item) item.Transform:Find('Words'):GetComponent(Text).Text = 'You have 1000 coins now.' end
        hints:ShowOne()
        local prizes = at('Prizes', UIReplaceDisplayItem)
        prizes.OnShowNext = function(item) item.Transform:Find('Words'):GetComponent(Text).Text = '+1' end
        for i = 1, 4 do prizes:AddOne() end
        at('Cards', SmoothTranslateSortObj):SmoothTranslateSort(true)
    )"),
              "");
    Loop.Run();
    // Child(1) is the second good, whose long name needs two lines in its cell of 120 by 60.
    EXPECT_EQ(Run(R"(
        local text = Shop:Find('Left'):GetComponent(Text).Text
        local long = Shop:Find('Goods'):Child(1):Find('Name'):GetComponent(ShrinkText).VisibleLines
        local hint = Shop:Find('Hints/Hint(Clone)')
        local width = hint.SizeDelta.x - hint:Find('Words'):GetComponent(Text).PreferredWidth
        return text .. ', ' .. long .. ' lines, ' .. width .. ' wider, ' .. Shop:Find('Goods').SizeDelta.y .. ' high, ' ..
               Shop:Find('Prizes').ChildCount .. ' prizes, B at ' .. Shop:Find('Cards/B').LocalPosition.x
    )"),
              "2d01h02m05s, 2 lines, 40 wider, 200 high, 3 prizes, B at -52");
}
