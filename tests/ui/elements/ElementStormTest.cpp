/*
 * Puts many kinds of elements on one screen and lets scripts do random things to them for many
 * rounds, to see that no order of calls, errors and destruction breaks the program. One string
 * holds the layout, another the script with the list of deeds and the callback that does further
 * deeds from within. Each round runs some deeds, sometimes adds typing or a tap, and then runs a
 * frame. Single results aren't compared; at the end, enough calls must have succeeded and no
 * destroyed object may still be kept.
 */
#include "engine/frame/Clock.h"
#include "engine/input/InputFeed.h"
#include "tests/Fuzz.h"
#include "tests/ui/controls/ControlScreen.h"

#include <gmock/gmock.h>

// Scripts call functions of many kinds of elements at random, also from within the callbacks of these. They also hide,
// move, copy and destroy any parts of the screen.

namespace {

// The three waiting elements are inactive and serve as templates for the displays and the list.
// Strings such as "typed" refer to other elements by name. The names must match the paths that the
// script looks up with Find. The displays have short times, at most half a second, so that their
// items come and go within a few frames.
constexpr const char* Everything = R"(
    Repeat(1, function()
        local function At(x, y) return RectTransform {AnchoredPosition = {x, y}, SizeDelta = {120, 90}} end
        local function Waiting(name) return Object(name) {Active = false, RectTransform, Text} end
        return {
            Waiting "hint", Waiting "prize", Waiting "item",
            Object "field" {
                At(-400, 150), Image, ReInputField {TextComponent = "typed"}, CaretPosRecorder, UICharLimit {CharLimit = 9},
                Object "typed" {At(0, 0), Text},
            },
            Object "words" {At(-250, 150), EmojiText {IsHandleHref = true}, TextAlphaAdapter, ResetWidth {m_IsMutil = true}},
            Object "small" {At(-100, 150), ShrinkText {BestFit = true, BestFitMin = 4, BestFitMax = 20}},
            Object "frame" {
                At(50, 150), PreferredAutoSize {FindImage = true, FindText = true, ApplyWidth = true, NeedUpdate = true},
                AdjustRotateUIObj {horObjs = {{uiRt = "picture"}}, verObjs = {{uiRt = "small"}}},
                Object "picture" {At(0, 0), Image}, Object "line" {At(0, 0), Text {Text = "line"}},
            },
            Object "choice" {
                At(200, 150), Image, Dropdown {Caption = "chosen", Template = "choices"}, DropDownHelper,
                Object "chosen" {At(0, 0), Text},
                Object "choices" {At(0, -90), Image, Object "entry" {At(0, 0), Image, DropdownItem {Caption = "caption"}, Object "caption" {At(0, 0), Text}}},
            },
            Object "hints" {At(-400, 0), UIDisplayOneByOne {Prefab = "hint", MiniInterval = 0.1, AutoRecycleTime = 0.3}},
            Object "prizes" {At(-250, 0), UIReplaceDisplayItem {Prefab = "prize", MaxCount = 2, RemainSeconds = 0.5, MinSeconds = 0.1}},
            Object "time" {At(-100, 0), Text, CountDownTimer},
            Object "cards" {At(50, 0), SmoothTranslateSortObj, Object "a" {At(0, 0)}, Object "b" {At(9, 0)}, Object "c" {At(0, 9)}},
            Object "items" {At(200, 0), GridLayoutGroup, PrefabHelper {prefabObj = "item", hasGrid = true}},
            Object "floor" {
                At(350, 0), Canvas, Object "above" {At(0, 0), SortingLayerController {orderOpValue = 1}},
                Object "sparks" {SortingLayerController {layerSettingType = "Effect"}, ParticleSystem},
            },
            Object "switch" {At(0, 0), UI_MaskScreenSwitch_Update {m_ImageMask = "mask"}, Object "mask" {At(0, 0), Image}},
        }
    end))";

// The list parts keeps objects after they are destroyed, until build makes a new one, so deeds
// also meet dead objects. A deed whose element is gone raises an error, which try catches, and
// done counts only those that went through. The callback act does one more deed at depths 0, 1 and
// 2 and then stops, which bounds the recursion. It raises its own error after depth is lowered
// again, as otherwise depth would stay too high and nested deeds would cease. The functions build
// and storm are global because later chunks call them.
constexpr const char* Storm = R"(
    local parts = {}
    local function collect(object)
        parts[#parts + 1] = object
        for i = 0, object.Transform.ChildCount - 1 do collect(object.Transform:Child(i).SceneObject) end
    end
    local function any(list) return list[random(#list)] end
    local function part(name, class) return screen.Transform:Find(name):GetComponent(class) end

    local texts = {'', 'a <a href=b>c</a>', '[hi] <color=#ff8800>gold</color>', '火 \240\159\152\128', 'two words', ('long '):rep(9)}
    local deeds = {
        function() part('field', ReInputField).Text = any(texts) end,
        function() part('field', ReInputField):Activate() end,
        function() part('field', ReInputField).Text = part('field', CaretPosRecorder):GetEmojiString(part('field', ReInputField).Text, '[hi]') end,
        function() part('words', EmojiText).Text = any(texts) end,
        function() part('words', EmojiText).Color = Color(1, 1, 1, random(9) / 9) end,
        function() part('small', ShrinkText).Text = any(texts) end,
        function() part('frame', PreferredAutoSize):ForceUpdate() end,
        function() part('frame', RectTransform).SizeDelta = Vector2(random(200), random(200)) end,
        function() part('choice', DropDownHelper):AddOption(any(texts), random(2) == 1, random(2) == 1) end,
        function() part('choice', DropDownHelper):SetValue(random(5) - 2) end,
        function() part('hints', UIDisplayOneByOne):ShowOne() end,
        function() part('hints', UIDisplayOneByOne):Recycle(any(parts)) end,
        function() part('prizes', UIReplaceDisplayItem):AddOne() end,
        function() part('prizes', UIReplaceDisplayItem):ForceHide(any(parts)) end,
        function() part('time', CountDownTimer):StartTimer(random(3) - 1, 1) end,
        function() part('cards', SmoothTranslateSortObj):SmoothTranslateSort(random(2) == 1) end,
        function() part('items', PrefabHelper):CheckAndCreateObjs(random(6) - 1, 0) end,
        function() part('items', PrefabHelper):UpdateItem(random(6) - 1) end,
        function() part('floor/above', SortingLayerController):SetLayerSelf() end,
        function() part('floor/sparks', SortingLayerController):SetLayerSelf() end,
        function() part('switch', UI_MaskScreenSwitch_Update):TryPlay(act) end,
        function() any(parts):SetActive(random(3) > 1) end,
        function() any(parts).Transform:SetParent(any(parts).Transform, false) end,
        function() collect(SceneObject.Copy(any(parts), screen.Transform)) end,
        function() if random(6) == 1 then any(parts):Destroy() end end,
        function() if random(6) == 1 then Object.DestroyNow(any(parts)) end end,
        function() if random(3) == 1 then error('storm') end end,
    }
    local depth = 0
    heard, done = 0, 0
    local function try()
        if pcall(any(deeds)) then done = done + 1 end
    end
    function act(item)
        heard = heard + 1
        if type(item) == 'userdata' and random(4) == 1 then pcall(Object.DestroyNow, item) end
        if depth > 2 then return end
        depth = depth + 1
        try()
        depth = depth - 1
        if random(9) == 1 then error('storm') end
    end
    Str = {DeleteInvalidChar = function(text) act() return (text:gsub('<', '')) end}

    function build(new)
        screen, parts = new, {}
        collect(screen)
        part('field', ReInputField).OnValueChanged:Add(act)
        part('field', ReInputField).OnEndEdit:Add(act)
        part('words', EmojiText).HrefClickAction = act
        part('choice', DropDownHelper).OnOptionsChanged = act
        part('hints', UIDisplayOneByOne).OnShowItem = act
        part('prizes', UIReplaceDisplayItem).OnShowNext = act
        part('prizes', UIReplaceDisplayItem).OnHide = act
        part('time', CountDownTimer).OnTimerFinished = act
        part('time', CountDownTimer).OnTimerProgressUpdated = act
        part('items', PrefabHelper).onInitializeItemLua = act
    end
    function storm() for _ = 1, random(6) do try() end end
)";

class ElementStorm : public ControlScreen {};

}  // namespace

TEST_F(ElementStorm, NothingBreaks) {
    const int rounds = FuzzSetting("OMNI_FUZZ_ROUNDS", 2000);
    Open(Everything);
    // The deeds look up random as a global when they run, so it must be set before the first
    // storm. Seeding makes the draws repeatable.
    ASSERT_EQ(Run("math.randomseed(" + ToText(FuzzSetting("OMNI_FUZZ_SEED", 1)) + ") random = math.random"), "");
    ASSERT_EQ(Run(Storm), "");
    // Copies are made from this loaded object, so what the storm does to one screen isn't carried
    // over to the next.
    const SceneObject* const original = Resources::Load<SceneObject>("Screen");
    // The frames range from a smooth one to a stall of two seconds, which is longer than any time
    // set in the displays, so several deadlines can pass in a single frame.
    constexpr double FrameSeconds[] = {1 / 60.0, 1 / 20.0, 0.25, 2};
    for (int round = 0; round < rounds; ++round) {
        // The screen itself is among the parts, so a deed may destroy it. It is also replaced
        // every 50 rounds, since moved, copied and missing parts pile up and more and more deeds
        // would fail.
        if (!Screen || round % 50 == 0) {
            DestroyNow(Screen.Get());
            Screen = SceneObject::Copy(original, Root);
            Set("new", Screen.Get());
            // On a fresh copy each element is in its place, so an error here means that the layout
            // and the script don't match.
            ASSERT_EQ(Run("build(new)"), "");
        }
        Run("storm()");
        if (round % 3 == 0)
            InputFeed::Text("a[");
        if (round % 5 == 0) {
            // The taps wander over an area of 1334 by 750 and depend on the round alone, not on
            // the seed. Round 40 taps at 1480 % 1334 = 146 and 2120 % 750 = 620.
            InputFeed::FingerDown(1, {static_cast<float>(round * 37 % 1334), static_cast<float>(round * 53 % 750)});
            InputFeed::FingerUp(1);
        }
        Clock::SetFixedFrameTime(FrameSeconds[round % 4]);
        Loop.Run();
    }
    // As errors are caught, a storm in which nearly every deed failed would otherwise pass
    // unnoticed. A round tries one to six deeds, and callbacks add more, so both counts should
    // exceed the number of rounds.
    EXPECT_EQ(Run("return heard > " + ToText(rounds) + " and done > " + ToText(rounds)), "True");
    DestroyNow(Screen.Get());
    Run("screen, new, parts = nil collectgarbage()");
    Loop.Run(2);
    EXPECT_EQ(ObjectTable::KeptDestroyed(), std::vector<std::string>());
}
