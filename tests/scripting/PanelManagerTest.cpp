/*
 * Opens and closes panels built from packed prefabs, first through the C++ interface and then from
 * Lua. CreatePanel hands the panel to a callback before it returns, which the helper Create turns
 * into a return value; null means that the callback didn't run. A path stays taken until its panel
 * is closed or the manager is cleared, so a loop has to close its panel before the next Create.
 */
#include "client/framework/AppFacade.h"
#include "client/scripting/LuaBehaviour.h"
#include "client/scripting/LuaManager.h"
#include "client/scripting/PanelManager.h"
#include "client/scripting/UIManager.h"
#include "client/ui/UpdateMatchWidthOrHeight.h"
#include "engine/device/Screen.h"
#include "engine/events/CanvasCaster.h"
#include "engine/object/Layers.h"
#include "engine/pack/Pack.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Canvas.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

#include <malloc.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* Logo = "UIPrefab/Logo";

// What the callback got, if it ran.
SceneObject* Create(const std::string& path, bool fromLocal = true) {
    SceneObject* created = nullptr;
    PanelManager::CreatePanel(path, [&](SceneObject* panel) { created = panel; }, fromLocal);
    return created;
}

TEST(PanelManager, APathHasOnePanelUntilItIsClosed) {
    FrameLoop loop;
    const PackedContent content({{"resources/UIPrefab/Logo.lua", "return Object 'Template' {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}}}"}});
    ASSERT_TRUE(Resources::Open(content.Out())) << content.Messages;
    Logged errors(Log::Level::Warning);
    SceneObject* const panel = Create(Logo);
    ASSERT_TRUE(panel);
    // The name is the end of the path, while the prefab's root is named Template; the message
    // about a second panel below uses the latter.
    EXPECT_EQ(panel->Name(), "Logo");
    EXPECT_EQ(panel->Layer(), Layers::UI);
    EXPECT_EQ(panel->Parent(), &UIManager::GetInst()->GetSceneObject());
    EXPECT_TRUE(panel->GetComponent<LuaBehaviour>());
    loop.Run(2);
    EXPECT_EQ(RectTransform::Of(&panel->GetTransform())->Size().x, UIManager::ManualWidth);

    EXPECT_EQ(Create(Logo), nullptr);
    EXPECT_EQ(Create("UIPrefab/None"), nullptr);
    EXPECT_THAT(errors.Take(), ElementsAre("error: Template panel has existed that can NOT create again",
                                           "error: PanelManager::LoadPrefab::InvalidPrefab, path=UIPrefab/None, local=True"));
    PanelManager::ClosePanelUI(panel, true);
    // A second close of the same panel has to do nothing; the path is then free, as the next
    // Create shows.
    PanelManager::ClosePanelUI(panel, true);
    SceneObject* const next = Create(Logo);
    ASSERT_TRUE(next);

    DestroyNow(next);  // by somebody who should not
    // The manager still holds the path although its object is gone, so nothing is created until
    // Clear.
    EXPECT_EQ(Create(Logo), nullptr);
    PanelManager::ClosePanelUI(nullptr);
    PanelManager::Clear();
    PanelManager::CreatePanel(Logo, nullptr, true);
    // The failed Create, closing null, clearing and creating without a callback give one message
    // between them.
    EXPECT_EQ(errors.Take().size(), 1u);
    PanelManager::Clear();
    loop.Run();
    EXPECT_EQ(UIManager::GetInst()->GetSceneObject().ChildCount(), 0);
}

TEST(PanelManager, PanelsCoverTheMiddleOfVeryWideScreens) {
    FrameLoop loop;
    // The bars are built inactive, and their offsets are read below with no frame after Create, so
    // they have to be aligned by the time Create returns.
    const PackedContent content({{"resources/UIPrefab/Logo.lua", R"(
        local function bar(align)
            return Object(align) {Active = false, AutoAdjustAllScreen {Align = align},
                                  RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}}}
        end
        return Object "Logo" {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}},
                              bar "NONE", bar "LEFT", bar "RIGHT", bar "LEFT_AND_RIGHT"})"}});
    ASSERT_TRUE(Resources::Open(content.Out())) << content.Messages;
    // With the canvas 750 units high, 2400 by 1080 is 2400 * 750 / 1080 = 1666.67 wide. The panel
    // stays at 1500, which leaves 166.67, or 83.33 on each side. 2160 by 1080 is exactly 1500
    // wide, so nothing is left over. 1920 by 1080 would come to 1333.33, but there the width is
    // held at 1334 instead.
    const struct {
        int Width, Height;
        float PanelWidth, Inset;
    } cases[] = {{1920, 1080, 1334, 0}, {2160, 1080, 1500, 0}, {2400, 1080, 1500, 83.333f}};
    UIManager::GetInst();
    UIManager::UICanvasObj()->AddComponent<UpdateMatchWidthOrHeight>();
    for (const auto& [width, height, panelWidth, inset] : cases) {
        Screen::SetResolution(width, height, false);
        // The canvas has to take in the new resolution before the panel is made, hence the frames.
        loop.Run(2);
        SceneObject* const panel = Create(Logo);
        const auto edges = [&](const char* name) {
            const auto* const rect = RectTransform::Of(&panel->FindChild(name)->GetTransform());
            return std::pair(rect->OffsetMin().x, rect->OffsetMax().x);
        };
        const auto near = [](float left, float right) { return testing::Pair(testing::FloatNear(left, 0.01f), testing::FloatNear(right, 0.01f)); };
        EXPECT_NEAR(RectTransform::Of(&panel->GetTransform())->Size().x, panelWidth, 0.01) << width;
        EXPECT_NEAR(panel->GetTransform().LocalPosition().x, 0, 0.01) << width;
        EXPECT_THAT(edges("NONE"), near(0, 0));
        EXPECT_THAT(edges("LEFT"), near(-inset, -inset));
        EXPECT_THAT(edges("RIGHT"), near(inset, inset));
        // The anchors lie at the panel's edges, so -83.33 and 83.33 widen the bar to the whole
        // 1666.67, while LEFT and RIGHT shift it at the same width.
        EXPECT_THAT(edges("LEFT_AND_RIGHT"), near(-inset, inset));
        // Without this the path would be taken in the next round, and Create would give null.
        PanelManager::ClosePanelUI(panel);
    }
}

// Screens are opened and closed all day long.
TEST(PanelManager, AClosedPanelLeavesNoMemoryBehind) {
    FrameLoop loop;
    const PackedContent content({{"resources/UIPrefab/Logo.lua", R"(return Object "Logo" {Repeat(50, function(i)
        return Object("Button " .. i) {Image, Button, Object "Caption" {Text {Text = "Buy " .. i}}}
    end)})"}});
    ASSERT_TRUE(Resources::Open(content.Out())) << content.Messages;
    const auto openAndClose = [&] {
        for (int i = 0; i < 10; ++i) {
            SceneObject* const panel = Create(Logo);
            loop.Run(2);
            PanelManager::ClosePanelUI(panel);
            loop.Run(2);
        }
        return mallinfo2().uordblks;
    };
    for (int i = 0; i < 5; ++i)
        openAndClose();  // lists and pools find their sizes
    const std::size_t before = openAndClose();
    // Nine rounds here and a tenth in the expectation make 100 panels; 32 bytes left by each would
    // come to 3200 and fail, since the growth must stay below that.
    for (int i = 0; i < 9; ++i)
        openAndClose();
    // The least that each of a hundred panels could leave. Some freed pieces count as used, since they are kept at hand.
    EXPECT_LT(openAndClose(), before + 100 * 32);
}

class PanelScriptTest : public ScriptFixture {
protected:
    PanelScriptTest() {
        SceneObject::Create("GameManager");
        AppFacade::Instance().AddManager<LuaManager>("LuaManager");
    }

    // Has to stand before Opened: members are made in the order of their declaration, and Opened
    // needs the pack that this one builds.
    const PackedContent Content{{{"shop/Shop.lua", "return Object 'Shop' {RectTransform}"}}};
    Pack* const Opened = Pack::Open(Content.PackFile("shop.vantor3d"));
};

TEST_F(PanelScriptTest, ScriptsGetThePanelAfterItsTableHasHeardOfIt) {
    ASSERT_TRUE(Opened) << Content.Messages;
    // Awake of the table with the panel's name runs before the callback, and the callback gets the
    // last argument of CreatePanel as its first, hence me == self.
    EXPECT_EQ(Run(R"(
        local heard = {}
        Shop = {Awake = function(panel) heard[#heard + 1] = 'Awake ' .. panel.Name end}
        local self = {}
        VantorFramework.PanelManager.CreatePanel('Shop', function(me, panel)
            heard[#heard + 1] = tostring(me == self) .. ' ' .. panel.Name
            Made = panel
        end, self)
        return table.concat(heard, ', '))"),
              "Awake Shop, true Shop");
    // The prefab has no more than a RectTransform, so the canvas and its caster are added when the
    // panel is created.
    EXPECT_EQ(Run("return Made:GetComponent(Canvas).OverridesSorting and Made:GetComponent(CanvasCaster) ~= nil"), "True");
    EXPECT_EQ(Run("VantorFramework.PanelManager.ClosePanelUI(Made)"), "");
    EXPECT_EQ(Run("VantorFramework.PanelManager.CreatePanel('Shop', nil, nil) return SceneObject.Find('Shop') ~= nil"), "True");
    EXPECT_EQ(Run("local m = VantorFramework.PanelManager.GetInst() return m == VantorFramework.PanelManager.GetInst(m.SceneObject)"), "True");
    EXPECT_THAT(Run("VantorFramework.PanelManager.GetInst(nil, nil)"),
                testing::HasSubstr("invalid arguments to method: VantorFramework.PanelManager.GetInst"));
    Logged.clear();
    Run("VantorFramework.PanelManager.CreatePanel('None', function() error('called') end, nil)");
    // The one entry expected is about the prefab, with its name in lower case; a callback that ran
    // would raise its own error.
    ASSERT_EQ(Logged.size(), 1u);
    EXPECT_EQ(Logged[0].Text, "[LoadPrefabAsync]no this prefab:none");
}

}  // namespace
