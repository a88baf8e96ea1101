/*
 * Lets random script calls loose on a screen that holds many kinds of components, and checks that
 * the program and its script state survive. The first test opens the screen, gives its class and
 * object names to a ScriptStorm, and then alternates script calls, touches and frames, with a new
 * screen whenever the old one is gone. The second builds screens whose events set off further
 * events, and checks that such chains are cut off with a message in the log and that the
 * EventSystem still works afterwards.
 */
#include "engine/events/CanvasCaster.h"
#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "engine/object/Class.h"
#include "tests/Fuzz.h"
#include "tests/script/ScriptStorm.h"
#include "tests/ui/controls/ControlScreen.h"

// A hostile update may bring scripts that change, replace and destroy anything, in the middle of any callback from a screen. The screen may
// be useless afterwards, but the program goes on.

namespace {

// Rows and digits have scripts, which run in the middle of copying, hiding and destroying such an object.
constexpr const char* Everything = R"(
    Repeat(1, function()
        local function At(x, y) return RectTransform {AnchoredPosition = {x, y}, SizeDelta = {120, 90}} end
        local function Row(name) return Object(name) {RectTransform {SizeDelta = {100, 30}}, Image, VantorFramework.LuaBehaviour, UI_Loading_Update, Object "text" {RectTransform, Text}} end
        local function List(name, x, y, kind)
            return Object(name) {
                At(x, y), Image, ReScrollRect {Content = name .. " rows", VerticalBar = name .. " bar"}, kind,
                Object(name .. " rows") {RectTransform {AnchorMin = {0, 1}, AnchorMax = {0, 1}, Pivot = {0, 1}, SizeDelta = {100, 300}}},
                Object(name .. " bar") {RectTransform, Image, Scrollbar},
            }
        end
        return {
            Row "row", Row "head", VantorFramework.LuaBehaviour, UI_Loading_Update,
            List("plain", -500, 150, UIWarpContent {
                scrollRect = "plain", content = "plain rows", goItemPrefab = "row", arrangement = "Vertical", cellHeight = 30, cellWidth = 100,
            }),
            List("groups", -350, 150, UIGroupWarpContent {
                scrollRect = "groups", content = "groups rows", goItemPrefab = "row", goHeaderPrefab = "head", cellHeight = 30, headerHeight = 20,
            }),
            List("chat", -200, 150, UIDiffSizeWarpContent {itemPrefab = "row"}),
            List("pages", -50, 150, PageScrollTool {bottomParent = "marks", bottomPrefab = "row"}),
            Object "marks" {RectTransform},
            List("layout", 100, 150, ScrollViewLayout {
                scroll = "layout", anchorObject = "marks", itemPrefab = "row", LayoutParent = "layout rows", CanLerp = true,
            }),
            Object "wheel" {
                At(250, 150), Image, UIRingWrapContent {m_Content = "spokes", m_ItemPrefab = "row", m_Radius = 90, m_OneItemAngle = 30},
                Object "spokes" {RectTransform},
            },
            Object "cards" {
                At(400, 150), ReScrollRect, EnhancedScrollView2D {scrollRect = "cards"},
                Row "a", Row "b", Row "c", Row "d", Row "e",
            },
            Object "ring" {EnhancedScrollView, Object "x" {BoxCollider}, Object "y" {BoxCollider}, Object "z" {BoxCollider}},
            Object "hints" {At(-500, 0), UIDisplayOneByOne {Prefab = "row", MiniInterval = 0.1, AutoRecycleTime = 0.3}},
            Object "prizes" {At(-350, 0), UIReplaceDisplayItem {Prefab = "row", MaxCount = 2, RemainSeconds = 0.5, MinSeconds = 0.1}},
            Object "items" {At(-200, 0), GridLayoutGroup, PrefabHelper {prefabObj = "row", hasGrid = true}},
            Object "digits" {At(-50, 0), UIImageText {RawImg = "digit"}, Object "digit" {RectTransform, Image, VantorFramework.LuaBehaviour, UI_Loading_Update}},
            Object "words" {At(100, 0), TextPic {Text = "<a href=b>c</a> <quad name=x size=9>"}, TextAlphaAdapter},
            Object "time" {At(250, 0), Text, CountDownTimer},
            Object "slot" {At(400, 0), UI_Item_Container {BottomImage = "plate", TopMarkImage = "mark"}, Object "plate" {RectTransform}, Object "mark" {RectTransform}},
            Object "choice" {
                At(-500, -150), Image, Dropdown {Caption = "chosen", Template = "choices"}, DropDownHelper, Object "chosen" {At(0, 0), Text},
                Object "choices" {At(0, -90), Image, Object "entry" {At(0, 0), Image, DropdownItem {Caption = "caption"}, Object "caption" {At(0, 0), Text}}},
            },
            Object "field" {At(-350, -150), Image, ReInputField {TextComponent = "typed"}, CaretPosRecorder, UICharLimit {CharLimit = 9}, Object "typed" {At(0, 0), Text}},
            Object "button" {At(-200, -150), Image, Button, Motiva.uButtonScale, SoundID, LongPressEventTrigger},
            Object "tabs" {
                RectTransform, TabNavigator {_Selectable = {"one", "two"}, FirstSelect = "one"},
                Object "one" {At(-50, -150), Image, Button, TabItem {TabPage = "items"}}, Object "two" {At(50, -150), Image, Button, TabItem {TabPage = "marks"}},
            },
            Object "drag" {At(150, -150), Image, Motiva.MyDragObject, UIDragCtrl},
            Object "stick" {
                At(300, -150), UI_Joystick_Ctrl {Image_Bg = "base", Image_Fg = "knob", Image_Point = "arrow"},
                Object "base" {RectTransform, Image, Object "arrow" {RectTransform, Image}, Object "knob" {RectTransform, Image}},
            },
            Object "switch" {At(450, -150), Image, Toggle, Motiva.ToggleActiveObjects {actives = {"cards", "chat"}, inactives = {"plain", "hints"}}},
            Object "bar" {At(0, -250), Image, Slider {Fill = "fill"}, Motiva.uSliderColors, Object "fill" {RectTransform, Image}},
            Object "tweens" {
                At(0, 250), Image, Motiva.uTweenScale {duration = 0.1}, Motiva.uTweenAlpha {duration = 0}, Motiva.uTweenPosition {style = "Loop"},
                DelayTimeRemove, EventForward {Target = "button"}, EventPass,
            },
        }
    end))";

class HostileScreen : public ControlScreen {
protected:
    // Returns the classes of all components on the object and below it, with their base classes, and others that screens use.
    std::set<std::string> Classes(const SceneObject& object) {
        // These are named by hand because walking over the components needn't come across them. As
        // a set, names holds each class once and in sorted order, so the storm gets the same order
        // in each run.
        std::set<std::string> names{
            "SceneObject",
            "EventLink",
            "DelayLuaFun",
            "UITools",
            "VantorFramework.PanelManager",
            "PointerEvent",
            "UI_Waiting_Panel_Manager",
            "UI_FadeInOut_Manager",
            "ListItemData",
            "ZozoRodo.PoolCtrl",
            "Timer"};
        // Follows the base classes up to the one that has none, so that members declared in a base
        // class can be reached under its name too.
        for (Component* const part : object.GetComponentsInChildren(Class<Component>::Info(), true))
            for (const ClassInfo* type = &part->GetClass(); type; type = type->Base)
                names.insert(type->Name);
        return names;
    }
};

}  // namespace

TEST_F(HostileScreen, TheProgramGoesOn) {
    // The parts of this screen find each other by name: List("plain", ...) makes the objects
    // "plain", "plain rows" and "plain bar", and the lists name "row" as the prefab to copy.
    // Whoever renames an object has to change the names that refer to it as well.
    Open(Everything);
    std::vector<std::string> names;
    // An object has one Transform, so this visits each object once. Names may repeat, as each Row
    // has a child called "text".
    for (Component* const part : Screen->GetComponentsInChildren(Class<Transform>::Info(), true))
        names.push_back(part->Name());
    // Classes and names are collected here, while the screen is still whole, since the storm may
    // destroy or rename what they came from.
    const ScriptStorm storm(*ScriptState::Current(), Classes(*Screen), 20, names);
    for (int round = 0; round < FuzzSetting("OMNI_FUZZ_ROUNDS", 80); ++round) {
        // A script may have destroyed the screen, which makes Screen null. It is also replaced
        // every tenth round, so that the storm doesn't spend the remaining rounds on a wreck. That
        // includes round 0, so even the first calls meet a copy.
        if (!Screen || round % 10 == 0) {
            DestroyNow(Screen.Get());
            // Scripts may have destroyed the canvas and the EventSystem of the fixture: so the screen gets a canvas of its own.
            Screen = SceneObject::Copy(Resources::Load<SceneObject>("Screen"));
            Screen->AddComponent<Canvas>();
            Screen->AddComponent<CanvasCaster>();
            // The one from an earlier round may still be alive, and then no second one is added.
            if (!EventSystem::Current())
                SceneObject::Create("Events")->AddComponent<EventSystem>();
        }
        // The message is put together only when the check fails. It asks the script state for its
        // global last.
        ASSERT_NO_THROW(storm.Call(30)) << Run("return last");
        // The remainders keep the touches within 1334 by 750 and spread them the same way in each
        // run. Round 40 touches x = 1480 - 1334 = 146 and y = 2120 - 1500 = 620.
        const Vector2 at{static_cast<float>(round * 37 % 1334), static_cast<float>(round * 53 % 750)};
        // Odd rounds put a finger down and even ones move it. The order is deliberately careless:
        // in round 0 finger 0 is moved and lifted, though it first goes down in round 3.
        round % 2 ? InputFeed::FingerDown(round % 3, at) : InputFeed::FingerMove(round % 3, at);
        if (round % 5 == 0)
            InputFeed::FingerUp(round % 3);
        // Runs one to three frames, so that some calls hit objects in their first frame and others
        // hit them later.
        Loop.Run(1 + round % 3);
    }
    // The script state itself has to be usable after the storm, whatever became of the screen.
    EXPECT_EQ(Run("return 1 + 1"), "2");
}

// Each button shows a page that selects the other button, and each cover forwards a click twice to the next cover.
TEST_F(HostileScreen, EventsThatLeadToEachOtherComeToAnEnd) {
    // The covers form a ring: i % 60 + 1 leads from cover 1 to cover 2 and from cover 60 back to
    // cover 1. With two forwards on each cover the events double at every step, to 2, 4 and 8, so
    // once around would make 2 to the power of 60. A limit on the depth alone wouldn't bring that
    // to an end in any useful time. The pages have two panels each for the same reason.
    Open(R"(
        Repeat(1, function()
            local function Panel(other) return UI_Activation_Panel {btn_confirm = other, btn_cancel = other, btn_cancel_bg = other, input = "field"} end
            local function Page(name, other) return Object(name) {Active = false, RectTransform, Panel(other), Panel(other)} end
            local all = {
                Object "field" {RectTransform, Image, InputField}, Page("first page", "second"), Page("second page", "first"),
                Object "first" {RectTransform, Image, Button, TabItem {TabPage = "first page"}},
                Object "second" {RectTransform, Image, Button, TabItem {TabPage = "second page"}},
            }
            for i = 60, 1, -1 do
                local function Forward() return EventForward {Target = "cover " .. i % 60 + 1} end
                all[#all + 1] = Object("cover " .. i) {RectTransform, Image, Forward(), Forward()}
            end
            return all
        end))");
    // Selecting first shows its page, whose panels select second, whose page selects first again.
    Run("EventSystem.Current.Selected = first");
    EXPECT_THAT(Logged().back().Text, testing::HasSubstr("Events lead to more events without end."));
    // Cover 1 is added last, as the loop counts down, so it lies on top of the covers that share
    // its place.
    Tap("cover 1");
    // The message has to name EventForward too, so that whoever reads the log can find the cause.
    EXPECT_THAT(Logged().back().Text, testing::AllOf(testing::HasSubstr("Events lead"), testing::HasSubstr("EventForward")));
    // A chain that was cut off must not leave the EventSystem stuck, so an ordinary selection has
    // to work again.
    Run("EventSystem.Current.Selected = field");
    EXPECT_EQ(See("EventSystem.Current.Selected.Name"), "field");
}
