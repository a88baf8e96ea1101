/*
 * Checks how PanelManager opens panels from resources or packs, places them under the UI canvas
 * and closes them again. The first tests call it from C++ with local content, for which the
 * callback comes before CreatePanel returns; those of PanelScriptTest go through Lua and a pack,
 * whose loading has to be finished by FinishLoads. A path stays taken from its creation until
 * ClosePanelUI or Clear, so each test that opens a panel repeatedly must close it in between. Two
 * tests compare the heap before and after many rounds to find what closed panels leave behind.
 */
#include "client/ui/fitting/UpdateMatchWidthOrHeight.h"
#include "client/ui/panels/LuaBehaviour.h"
#include "client/ui/panels/PanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "engine/device/Screen.h"
#include "engine/events/CanvasCaster.h"
#include "engine/object/Layers.h"
#include "engine/pack/Resources.h"
#include "engine/ui/Canvas.h"
#include "tests/Logged.h"
#include "tests/assets/packs/GameWithPacks.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"

#include <malloc.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr const char* Logo = "UIPrefab/Logo";

// Creates a panel. Returns what the callback got, or null if it wasn't called.
SceneObject* Create(const std::string& path, bool fromLocal = true) {
    // The callback writes to this local variable by reference, so the helper suits only loads that
    // call back before CreatePanel returns.
    SceneObject* created = nullptr;
    PanelManager::CreatePanel(path, [&](SceneObject* panel) { created = panel; }, fromLocal);
    return created;
}

TEST(PanelManager, APathHasOnePanelUntilItIsClosed) {
    FrameLoop loop;
    const PackedContent content(
        {{"resources/UIPrefab/Logo.lua", "return Object 'Template' {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}}}"}});
    ASSERT_TRUE(Resources::Open(content.Out())) << content.Messages;
    Logged errors(Log::Level::Warning);
    SceneObject* const panel = Create(Logo);
    ASSERT_TRUE(panel);
    // The object in the content is called Template: the panel takes its name from the end of the
    // path. The error below, about a second panel, still uses the name in the content.
    EXPECT_EQ(panel->Name(), "Logo");
    EXPECT_EQ(panel->Layer(), Layers::UI);
    EXPECT_EQ(panel->Parent(), &UIManager::GetInst()->GetSceneObject());
    EXPECT_TRUE(panel->GetComponent<LuaBehaviour>());
    // The size is settled by the layout, which needs the frame loop.
    loop.Run(2);
    EXPECT_EQ(RectTransform::Of(&panel->GetTransform())->Size().x, UIManager::ManualWidth);

    EXPECT_EQ(Create(Logo), nullptr);
    EXPECT_EQ(Create("UIPrefab/None"), nullptr);
    EXPECT_THAT(errors.Take(), ElementsAre("error: Template panel has existed that can NOT create again",
                                           "error: PanelManager::LoadPrefab::InvalidPrefab, path=UIPrefab/None, local=True"));
    PanelManager::ClosePanelUI(panel, true);
    // Closing a panel twice does no harm, and no frame runs before the path is used again: closing
    // frees it at once.
    PanelManager::ClosePanelUI(panel, true);
    SceneObject* const next = Create(Logo);
    ASSERT_TRUE(next);

    DestroyNow(next);  // the path still counts as used, since ClosePanelUI wasn't called
    EXPECT_EQ(Create(Logo), nullptr);
    // Null is ignored and frees no path. It takes Clear to forget the panel that was destroyed
    // directly.
    PanelManager::ClosePanelUI(nullptr);
    PanelManager::Clear();
    PanelManager::CreatePanel(Logo, nullptr, true);
    // The one error is from the refused Create above. After Clear, the path could be used again,
    // and a null callback is accepted.
    EXPECT_EQ(errors.Take().size(), 1u);
    PanelManager::Clear();
    // Objects of cleared panels leave the canvas when the loop runs, so count them after a frame.
    loop.Run();
    EXPECT_EQ(UIManager::GetInst()->GetSceneObject().ChildCount(), 0);
}

TEST(PanelManager, PanelsCoverTheMiddleOfVeryWideScreens) {
    FrameLoop loop;
    // The bars are inactive, to show that their edges are adjusted even before they are first
    // shown.
    const PackedContent content({{"resources/UIPrefab/Logo.lua", R"(
        local function bar(align)
            return Object(align) {Active = false, AutoAdjustAllScreen {Align = align},
                                  RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}, SizeDelta = {0, 0}}}
        end
        return Object "Logo" {RectTransform {AnchorMin = {0, 0}, AnchorMax = {1, 1}},
                              bar "NONE", bar "LEFT", bar "RIGHT", bar "LEFT_AND_RIGHT"})"}});
    ASSERT_TRUE(Resources::Open(content.Out())) << content.Messages;
    const struct {
        int Width, Height;
        // 2160 x 1080 is filled by exactly 1500 units, so the height is 1080 / 2160 * 1500 = 750.
        // At 2400 x 1080 the screen is then 2400 / 1080 * 750 = 1666.67 units wide. The panel
        // stays at 1500, and half of the remaining 166.67 is the inset of 83.33 on each side.
        float PanelWidth, Inset;
    } cases[] = {{1920, 1080, 1334, 0}, {2160, 1080, 1500, 0}, {2400, 1080, 1500, 83.333f}};
    UIManager::GetInst();
    UIManager::UICanvasObj()->AddComponent<UpdateMatchWidthOrHeight>();
    const auto check = [&](const SceneObject* panel, float panelWidth, float inset) {
        const auto edges = [&](const char* name) {
            const auto* const rect = RectTransform::Of(&panel->FindChild(name)->GetTransform());
            return std::pair(rect->OffsetMin().x, rect->OffsetMax().x);
        };
        const auto near = [](float left, float right) {
            return testing::Pair(testing::FloatNear(left, 0.01f), testing::FloatNear(right, 0.01f));
        };
        EXPECT_NEAR(RectTransform::Of(&panel->GetTransform())->Size().x, panelWidth, 0.01);
        EXPECT_NEAR(panel->GetTransform().LocalPosition().x, 0, 0.01);
        EXPECT_THAT(edges("NONE"), near(0, 0));
        // Equal offsets move a bar without changing its width; the last bar keeps its middle and
        // grows by the inset at both ends.
        EXPECT_THAT(edges("LEFT"), near(-inset, -inset));
        EXPECT_THAT(edges("RIGHT"), near(inset, inset));
        EXPECT_THAT(edges("LEFT_AND_RIGHT"), near(-inset, inset));
    };
    for (const auto& [width, height, panelWidth, inset] : cases) {
        SCOPED_TRACE(width);
        Screen::SetResolution(width, height);
        loop.Run(2);
        SceneObject* const panel = Create(Logo);
        // Checked without running a frame: a new panel must have its final size at once, or it
        // would be seen to jump.
        check(panel, panelWidth, inset);
        for (const auto& other : cases) {  // a phone that folds
            Screen::SetResolution(other.Width, other.Height);
            loop.Run(2);
            check(panel, other.PanelWidth, other.Inset);
        }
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
        // Two frames after opening let the panel be laid out, and two after closing let its
        // objects go before the heap is measured.
        for (int i = 0; i < 10; ++i) {
            SceneObject* const panel = Create(Logo);
            loop.Run(2);
            PanelManager::ClosePanelUI(panel);
            loop.Run(2);
        }
        return mallinfo2().uordblks;
    };
    for (int i = 0; i < 5; ++i)
        openAndClose();  // lists and pools grow to their usual sizes
    // Measured after 60 panels. The 9 rounds below and the one in the last check open 100 more, so
    // the limit is 100 * 32 = 3200 bytes of growth.
    const std::size_t before = openAndClose();
    for (int i = 0; i < 9; ++i)
        openAndClose();
    // If panels left anything behind, it would be 32 bytes at least for each of the hundred. Some freed memory counts
    // as used, since malloc keeps it in caches.
    EXPECT_LT(openAndClose(), before + 100 * 32);
}

class PanelScriptTest : public GameWithPacks {
protected:
    PanelScriptTest()
        : GameWithPacks({{"shop/Shop.lua", R"(return Object "Shop" {RectTransform, Repeat(20, function(i)
              return Object("Button " .. i) {Image, Button, Object "Caption" {Text {Text = "Buy " .. i}}}
          end)})"}}) {}
};

TEST_F(PanelScriptTest, ScriptsGetThePanelAfterItsTableHasHeardOfIt) {
    // The callback gets the last argument of CreatePanel, here `self`, ahead of the panel. Awake
    // must be noted first, so that a callback finds a panel that its script has already set up.
    Run(R"(
        Heard = {}
        Shop = {Awake = function(panel) Heard[#Heard + 1] = 'Awake ' .. panel.Name end}
        local self = {}
        VantorFramework.PanelManager.CreatePanel('Shop', function(me, panel)
            Heard[#Heard + 1] = tostring(me == self) .. ' ' .. panel.Name
            Made = panel
        end, self))");
    FinishLoads();
    EXPECT_EQ(Run("return table.concat(Heard, ', ')"), "Awake Shop, true Shop");
    // The content of Shop has neither a Canvas nor a CanvasCaster at its root, so both come from
    // opening it as a panel.
    EXPECT_EQ(Run("return Made:GetComponent(Canvas).OverridesSorting and Made:GetComponent(CanvasCaster) ~= nil"), "True");
    EXPECT_EQ(Run("VantorFramework.PanelManager.ClosePanelUI(Made)"), "");
    // No FinishLoads here: with the pack still open, the panel exists as soon as the call returns.
    EXPECT_EQ(Run("VantorFramework.PanelManager.CreatePanel('Shop', nil, nil) return SceneObject.Find('Shop') ~= nil"), "True")
        << "its pack is still there";
    EXPECT_EQ(
        Run("local m = VantorFramework.PanelManager.GetInst() return m == VantorFramework.PanelManager.GetInst(m.SceneObject)"), "True");
    EXPECT_THAT(Run("VantorFramework.PanelManager.GetInst(nil, nil)"),
                testing::HasSubstr("invalid arguments to method: VantorFramework.PanelManager.GetInst"));
    // For a missing panel the callback isn't called. Its error would otherwise be listed next to
    // the one about the prefab.
    Run("VantorFramework.PanelManager.CreatePanel('None', function() error('called') end, nil)");
    EXPECT_THAT(Errors(), ElementsAre("[LoadPrefabAsync]no this prefab:none"));
}

TEST_F(PanelScriptTest, APanelOpenedAThousandTimesTakesNoMore) {
    struct Taken {
        std::size_t Bytes;
        std::vector<std::string> Packs;
    };
    // The numbers of rounds are multiples of ten, so each call ends just after a change of scenes
    // and the results can be compared.
    const auto openAndClose = [&](int times) {
        for (int i = 0; i < times; ++i) {
            Run(R"(VantorFramework.PanelManager.CreatePanel('Shop', function(self, panel) Panel = panel end, nil))");
            FinishLoads();
            Loop.Run();
            // Setting Panel to nil matters: a script that still held the closed panel would keep
            // it from being collected.
            Run("VantorFramework.PanelManager.ClosePanelUI(Panel) Panel = nil");
            if (i % 10 == 9)
                ChangeScenesForLong();  // the pack is closed, too
        }
        Loop.Run(2);
        // Objects with a finalizer are freed in the cycle after the one that finalizes them, hence
        // two collections.
        Run("collectgarbage() collectgarbage()");
        EXPECT_THAT(Errors(), IsEmpty());
        return Taken{mallinfo2().uordblks, OpenPacks()};
    };
    openAndClose(10);
    // The first ten rounds above fill caches and aren't measured. The declarators are evaluated in
    // order, so `before` is taken ahead of the 980 rounds.
    const Taken before = openAndClose(10), after = openAndClose(980);
    EXPECT_EQ(after.Packs, before.Packs);
    // An object or the record of a pack takes more than 100 bytes. Some freed memory counts as used, since malloc keeps it in caches.
    EXPECT_LT(after.Bytes, before.Bytes + 980 * 100);
}

}  // namespace
