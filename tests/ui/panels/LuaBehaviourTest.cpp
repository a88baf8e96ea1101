/*
 * Checks, with a simulated finger and Lua snippets, how a panel's LuaBehaviour ties controls to
 * script functions and when it lets go of them. Bound functions note their arguments with `hear`,
 * and `Heard` hands out the notes taken since it was last asked, so an expected string fixes both
 * what was called and in which order. In these strings, `sound` comes from the Audio table of the
 * fixture and `after` from the panel's AfterTrigger. Script clicks share a pause in which further
 * taps are dropped, which is why HeardAtTap waits before it taps.
 */
#include "client/ui/LongPressEventTrigger.h"
#include "client/ui/panels/LuaBehaviour.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/input/InputFeed.h"
#include "tests/ui/panels/ScriptPanel.h"

namespace {

class LuaBehaviourTest : public ScriptPanel {
protected:
    // Taps a control half a second after everything else. Returns what scripts noted.
    std::string HeardAtTap(const std::string& control) {
        // Outlasts the pause that an earlier click may have started. Without it the tap could be
        // dropped, and an empty result would say nothing about the binding.
        Wait(0.5);
        // Throws away the notes of earlier steps, so that the result tells of this tap alone.
        Heard();
        Tap(control);
        return Heard();
    }
};

TEST_F(LuaBehaviourTest, TheTableOfThePanelsNameHearsOfItsLife) {
    // Awake renames the object, so the later calls show that the table is found once and kept.
    // OnDestroy sets AfterTrigger and then fails, to show that bindings are released after it,
    // whether or not it succeeds.
    Run(R"(
        Shop = {
            Awake = function(go) hear('awake', go) go.Name = 'Renamed' end,
            Start = function(...) hear('start', ...) end,
            OnClick = function(...) hear('click', ...) end,
            OnDestroy = function() hear('end') shop.AfterTrigger = hear error('spilt') end,
        }
        Quiet = {OnDestroy = function() hear('quiet end') end}
    )");
    AddControl<Button>("buy");
    SceneObject* const object = SceneObject::Create("Shop");
    auto* const shop = object->AddComponent<LuaBehaviour>();
    Set("shop", shop);
    EXPECT_EQ(Heard(), "awake Shop");
    // Awake runs within AddComponent, but Start waits for the frame loop. It gets no arguments, or
    // `hear` would note them after the word.
    Loop.Run(2);
    EXPECT_EQ(Heard(), "start");
    AddControl<Button>("sign")->OnClick.SetStored({{shop, "OnClick"}});  // as content stores it
    Tap("sign");
    EXPECT_EQ(Heard(), "click");

    Run("shop:AddClick(buy, function() hear('bought') end)");
    // Keeps the component readable after its object is destroyed, for the look at AfterTrigger
    // below.
    const Keep<LuaBehaviour> kept = shop;
    DestroyNow(object);  // calls Shop.OnDestroy, although the object has another name now; the error in it mustn't keep bindings alive
    EXPECT_EQ(Heard(), "end");
    EXPECT_THAT(Logged().back().Text, testing::HasSubstr("spilt"));
    EXPECT_FALSE(kept->AfterTrigger);
    EXPECT_EQ(HeardAtTap("buy"), "");

    SceneObject* const copy = SceneObject::Copy(SceneObject::Find("sign"));
    copy->SetName("Template");
    // The table Template doesn't exist yet, so this component has no Awake to call. Only the copy
    // made after the next script is heard. Its name ends in "(Clone)", yet it finds the table
    // Template.
    copy->AddComponent<LuaBehaviour>();
    Run("Template = {Awake = function(go) hear('awake', go) end}");
    SceneObject::Copy(copy);  // the template of a panel may have a LuaBehaviour of its own
    EXPECT_EQ(Heard(), "awake Template(Clone)");

    // Quiet has neither Awake nor Start. Their absence mustn't keep OnDestroy from being called.
    SceneObject* const quiet = SceneObject::Create("Quiet");
    quiet->AddComponent<LuaBehaviour>();
    Loop.Run(2);
    DestroyNow(quiet);
    EXPECT_EQ(Heard(), "quiet end");
}

TEST_F(LuaBehaviourTest, ClicksAndChangesReachScriptsWithWhatTheyWereBoundWith) {
    AddControl<Button>("button");
    AddControl<Toggle>("toggle");
    Run("self, data = {name = 'self'}, {name = 'data'} panel.AfterTrigger = function(go) hear('after', go) end");
    // The toggle is tapped once in each case, so its last word alternates: true, false, true and
    // so on. That word is the toggle's new value, not the boolean given to AddClick, which isn't
    // passed on: `self, true` is the fourth case and notes false. A nil given for self or data
    // still takes its place among the arguments.
    const struct {
        const char* Arguments;
        std::string AtClick, AtChange;
    } cases[] = {
        {"", "button", "toggle true"},
        {", false", "button", "toggle false"},
        {", self", "self button", "self toggle true"},
        {", self, true", "self button", "self toggle false"},
        {", self, data", "self button data", "self toggle data true"},
        {", self, data, false", "self button data", "self toggle data false"},
        {", nil, nil, true", "nil button nil", "nil toggle nil true"},
    };
    for (const auto& [arguments, atClick, atChange] : cases) {
        for (const char* control : {"button", "toggle"})
            EXPECT_EQ(Run(std::string("panel:AddClick(") + control + ", hear" + arguments + ")"), "") << arguments;
        // The sound comes before the function of a button, but after that of a toggle.
        // AfterTrigger is last for both.
        EXPECT_EQ(HeardAtTap("button"), "sound, " + atClick + ", after button") << arguments;
        EXPECT_EQ(HeardAtTap("toggle"), atChange + ", sound, after toggle") << arguments;
    }

    // AddClick changes nothing if the function is nil. Otherwise, it replaces all listeners that code has added to the button.
    Run("button:GetComponent(Button).OnClick:Add(function() hear('native') end) panel:AddClick(button, nil)");
    EXPECT_THAT(Logged(), testing::Contains(testing::Field(&Log::Entry::Text, testing::HasSubstr("the function is nil"))));
    // The call with nil left both the script's binding from the last case and the native listener
    // in place. The native one was added later, so it is heard last.
    EXPECT_EQ(HeardAtTap("button"), "sound, nil button nil, after button, native");
    Run("panel:AddClick(button, function() hear('new') end) panel.AfterTrigger = nil");
    EXPECT_EQ(HeardAtTap("button"), "sound, new");
    Run("button:AddComponent(SoundID)");  // played instead of the sound for all buttons
    EXPECT_EQ(HeardAtTap("button"), "new");
    // Neither a control without a binding nor nil may raise an error here, since panels call this
    // while they clean up.
    Run("panel:RemoveClick(button) panel:RemoveClick(nil)");
    EXPECT_EQ(HeardAtTap("button"), "");
}

TEST_F(LuaBehaviourTest, BurstsOfTapsReachScriptsOnce) {
    for (const char* button : {"first", "second", "free"})
        AddControl<Button>(button);
    for (const char* toggle : {"left", "right"})
        AddControl<Toggle>(toggle);
    // With Audio gone, clicks must still work, just without a sound. The third argument, false,
    // exempts `free` from the pause.
    Run(R"(
        Audio = nil
        panel:AddClick(free, hear, false)
        for _, control in ipairs{first, second, left, right} do panel:AddClick(control, hear) end
    )");
    Tap("first");
    Tap("second");  // 0.1 s later
    Tap("left");
    Tap("left");
    Tap("right");
    // `second` falls into the pause that `first` began. The toggles aren't held up by it: the
    // second tap on `left` is dropped, which would have noted false, but `right` is heard right
    // after.
    EXPECT_EQ(Heard(), "first, left true, right true");
    Wait(0.25);
    Tap("free");
    Tap("free");
    // Dropped, although the pause after `first` is long over: the taps on `free` ignore the pause,
    // but start it anew. ClearTime then lets `first` through at once.
    Tap("second");
    Run("DelayLuaFun.ClearTime()");
    Tap("first");
    EXPECT_EQ(Heard(), "free, free, first");
}

TEST_F(LuaBehaviourTest, ReleasedBindingsAreDeadEvenInTheirOwnCall) {
    AddControl<Button>("old");
    AddControl<Button>("new");
    AddControl<Slider>("slider");
    AddControl("held");
    Run(R"(
        panel.AfterTrigger = function(go) hear('after', go) end
        panel:AddClick(old, hear)
        panel:AddValueChange(slider, hear)
        panel:AddLongClick(held, 0.2, hear, hear, hear, {})
        panel:ClearClick()
        panel:AddClick(new, hear)  -- may reuse the memory of the old button's listener
    )");
    EXPECT_EQ(HeardAtTap("old"), "");
    EXPECT_EQ(HeardAtTap("held"), "");
    EXPECT_EQ(Run("slider:GetComponent(Slider).Value = 0.5"), "");
    EXPECT_EQ(Heard(), "");
    // The new binding must work even if its listener lies where the released one was. AfterTrigger
    // isn't a binding of a control, so ClearClick leaves it.
    EXPECT_EQ(HeardAtTap("new"), "sound, new, after new");

    // The function removes all bindings, also that by which it is called, and makes a new one.
    Run(R"(
        panel:AddClick(new, function(go)
            panel:ClearClick()
            collectgarbage()
            panel:AddClick(old, function() hear('other') end)
            hear('closed by', go)
        end)
    )");
    // The collector runs while the function is being called, so the call itself has to hold on to
    // the function and its arguments.
    EXPECT_EQ(HeardAtTap("new"), "sound, closed by new, after new");
    EXPECT_EQ(HeardAtTap("new"), "");
    EXPECT_EQ(HeardAtTap("old"), "sound, other, after old");
    Run("panel:AddClick(new, function(go) Object.DestroyNow(panel.SceneObject) hear('gone') end)");
    // No `after` here: AfterTrigger goes with the destroyed panel, and the running function still
    // gets to its end.
    EXPECT_EQ(HeardAtTap("new"), "sound, gone");
}

TEST_F(LuaBehaviourTest, ReleasedBindingsLetGoOfWhatScriptsGave) {
    AddControl<Button>("button");
    AddControl<Slider>("slider");
    // `given` has weak keys, so it lists values without keeping them alive, and count() tells how
    // many something else still holds. The upvalue `own` gives each call of fun() a function of
    // its own. Without it, Lua may hand out the same one twice and the counts would be too low.
    Run(R"(
        given = setmetatable({}, {__mode = 'k'})
        function new(value) given[value] = true return value end
        function fun() local own = {} return new(function() return own end) end
        function count()
            collectgarbage()
            local left = 0
            for _ in pairs(given) do left = left + 1 end
            return left
        end
    )");
    for (const char* release : {"panel:RemoveClick(button)", "panel:ClearClick()", "panel:AddClick(button, print)"}) {
        Run("panel:AddClick(button, fun(), new{}, new{})");
        EXPECT_EQ(Run("return count()"), "3");
        // The long click replaces the click binding of the same button: 4 functions and 1 table
        // make 5. Had the former 3 values stayed, the count would be 8.
        Run("panel:AddLongClick(button, 1, fun(), fun(), fun(), fun(), new{})");
        EXPECT_EQ(Run("return count()"), "5");
        Run(release);
        EXPECT_EQ(Run("return count()"), "0") << release;
    }
    // A binding also ends when its control is destroyed, as with the rows of a list that stays open for long.
    for (const char* bind : {"AddClick(row, fun())", "AddLongClick(row, 1, fun(), fun(), fun(), fun(), new{})"}) {
        AddControl<Button>("row");
        // Object.Destroy takes effect in the frame loop, hence the two frames below. Setting `row`
        // to nil drops the script's own hold on the control.
        Run(std::string("panel:") + bind + " Object.Destroy(row) row = nil");
        Loop.Run(2);
        EXPECT_EQ(Run("return count()"), "0") << bind;
    }
    // The second function replaces the first, so 1 remains. The next script removes it and adds
    // one for the click and one for AfterTrigger, which makes 2.
    Run("panel:AddValueChange(slider, fun()) panel:AddValueChange(slider, fun())");
    EXPECT_EQ(Run("return count()"), "1");
    Run("panel:RemoveValueChange(slider) panel:AddClick(button, fun()) panel.AfterTrigger = fun()");
    EXPECT_EQ(Run("return count()"), "2");
    DestroyNow(Panel);
    EXPECT_EQ(Run("return count()"), "0");
}

TEST_F(LuaBehaviourTest, AFailingFunctionEndsItsEventOnly) {
    AddControl<Button>("button");
    AddControl<Toggle>("toggle");
    Run(R"(
        panel.AfterTrigger = function(go) hear('after', go) end
        panel:AddClick(button, function() error('torn') end)
        panel:AddClick(toggle, function() error('torn') end)
    )");
    // The toggle's function runs before the sound, so its error stops the sound as well. The
    // button's sound has already been played when its function fails.
    EXPECT_EQ(HeardAtTap("toggle"), "");
    EXPECT_EQ(HeardAtTap("button"), "sound");
    // Asked right after the tap: a click whose function failed leaves no countdown running, so the
    // user can try again at once.
    EXPECT_EQ(Run("return DelayLuaFun.IsInCountDown()"), "False");
    EXPECT_THAT(Logged().back().Text, testing::HasSubstr("torn"));
}

TEST_F(LuaBehaviourTest, SlidersTellEachValueApartFromClicks) {
    AddControl<Slider>("slider");
    AddControl("plain");
    // Each AddValueChange replaces the one before, so `error` is never called, and nil changes
    // nothing. AddClick and RemoveClick on the slider leave its value binding alone. Both values
    // are set within one script and both are heard, so no pause applies to sliders.
    Run(R"(
        local control = slider:GetComponent(Slider)
        panel.AfterTrigger = function(go) hear('after', go) end
        panel:AddValueChange(slider, error)
        panel:AddValueChange(slider, hear)
        panel:AddValueChange(slider, nil)
        panel:AddClick(slider, hear)
        panel:RemoveClick(slider)
        control.Value = 0.25
        control.Value = 0.5
        panel:RemoveValueChange(slider)
        control.Value = 0.75
        panel:AddValueChange(plain, hear)
        panel:AddClick(plain, hear)
        panel:RemoveValueChange(plain)
    )");
    EXPECT_EQ(Heard(), "sound, slider 0.25, after slider, sound, slider 0.5, after slider");
}

TEST_F(LuaBehaviourTest, PressesReachScriptsWithWhatTheyWereBoundWith) {
    AddControl<Button>("button");
    Run(R"(
        data = {name = 'data'}
        panel.AfterTrigger = function(go) hear('after') end
        function long(...) hear('long', ...) end
        function click(...) hear('click', ...) end
        function down(...) hear('down', ...) end
        function up(...) hear('up', ...) end
        panel:AddClick(button, hear)
    )");
    const struct {
        const char* Arguments;
        std::string AtTap, AtHold;  // what scripts note when the button is tapped, and when it is held for 0.4 s
    } cases[] = {
        {"0.19, long", "", "long button, after"},
        {"0.19, 0.08, long", "", "long button, after, long button, after, long button, after"},
        {"0.19, long, click, up, data", "click button data, after, up button data, after",
         "long button data, after, up button data, after"},
        {"0.19, long, click, down, up, data", "down button data, after, click button data, after, up button data, after",
         "down button data, after, long button data, after, up button data, after"},
        {"0.19, long, click, down, up, true", "down button, after, click button, after, up button, after",
         "down button, after, long button, after, up button, after"},
        {"0.19, 0.3, long, click, up, data", "up button data, after", "long button data, after, up button data, after"},
        // With nil in place of `long`, `down` or `up`, only AfterTrigger is called.
        {"0.19, nil, click, nil, nil, false", "after, click button, after, after", "after, after, after"},
    };
    for (const auto& [arguments, atTap, atHold] : cases) {
        EXPECT_EQ(Run(std::string("panel:AddLongClick(button, ") + arguments + ")"), "") << arguments;
        EXPECT_EQ(HeardAtTap("button"), atTap) << arguments;
        // Press runs a frame of 0.05 s itself, which makes 0.4 s with the wait.
        Press("button");
        Wait(0.35);
        Release();
        EXPECT_EQ(Heard(), atHold) << arguments;
    }
    // Nothing to call: the former binding stays.
    Run("panel:AddLongClick(button, 1, nil) panel:AddLongClick(button, 1, nil, nil, nil, data)");
    EXPECT_EQ(HeardAtTap("button"), "after, click button, after, after");
}

TEST_F(LuaBehaviourTest, MisfitsAreTheBindingsErrors) {
    AddControl("go");
    const std::string click = "invalid arguments to method: VantorFramework.LuaBehaviour.AddClick";
    const std::string longClick = "invalid arguments to method: VantorFramework.LuaBehaviour.AddLongClick";
    const struct {
        const char* Call;
        std::string Error;
    } cases[] = {
        {"AddClick(go)", click},
        {"AddClick(go, hear, 1)", click},
        {"AddClick(go, hear, {}, nil)", click},
        {"AddClick(go, hear, {}, {}, true, 1)", click},
        {"AddLongClick(go, 1, hear, hear, hear)", longClick},
        {"AddLongClick(go, 1, hear, hear, hear, hear, 1)", longClick},
        {"AddLongClick(go, 1, {}, hear, hear, hear, {})", longClick},
    };
    for (const auto& [call, error] : cases)
        EXPECT_EQ(Run(std::string("panel:") + call), error) << call;
    // Here the complaint is about a single argument, so the text differs from the one above. The
    // test fixes just that difference, not the wording.
    for (const char* call : {"AddClick(go, 1)", "AddClick(go, hear, {}, {}, 1)", "AddLongClick(go, hear, hear)"})
        EXPECT_THAT(
            Run(std::string("panel:") + call), testing::AllOf(testing::HasSubstr("argument"), testing::Not(testing::StartsWith("invalid"))))
            << call;
}

TEST_F(LuaBehaviourTest, NativeScreensHearEveryClickOfTheirButtons) {
    auto* const button = AddControl<Button>("button");
    auto* const other = AddControl<Button>("other");
    auto* const bound = Panel->GetComponent<LuaBehaviour>();
    Run("panel.AfterTrigger = hear panel:AddClick(button, error) panel:AddClick(other, hear)");
    // Replaces the script's function `error`, which would otherwise fail at the first tap. The
    // null function in the next call leaves `hear` bound to the other button.
    bound->AddClick(&button->GetSceneObject(), [](SceneObject* go) { See(go->Name()); });
    bound->AddClick(&other->GetSceneObject(), nullptr);
    bound->AddClick(Panel, [](SceneObject*) {});  // no button
    bound->AddClick(nullptr, [](SceneObject*) {});
    Seen();
    Tap("button");
    Tap("button");
    Tap("other");
    EXPECT_EQ(Seen().size(), 2u);
    // Native functions get both quick taps and play no sound, but AfterTrigger still follows each.
    // They start no pause either, or the tap on `other` would be dropped. It notes `other` twice,
    // since `hear` is both its function and AfterTrigger.
    EXPECT_EQ(Heard(), "button, button, sound, other, other");

    DestroyNow(bound);
    Tap("button");
    // A native binding outlives the LuaBehaviour through which it was made, unlike those of
    // scripts.
    EXPECT_EQ(Seen().size(), 1u);
    Run("local click = button:GetComponent(Button).OnClick Object.DestroyNow(button) click:Raise()");
    EXPECT_EQ(Seen().size(), 0u) << "there is no button to tell of";
}

}  // namespace
