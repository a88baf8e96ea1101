/*
 * Checks how controls work with listeners from outside: a behaviour written in C++ and functions
 * written in Lua. The first test clicks a button whose listener lacks a reference it needs. The
 * others run script text in the fixture, where listeners record what they hear, and compare that
 * record, or the last value heard, with the expected one.
 */
#include "engine/controls/Button.h"
#include "engine/events/PointerEvent.h"
#include "engine/events/SendEvent.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Text.h"
#include "tests/Logged.h"
#include "tests/frame/Witness.h"
#include "tests/script/ScriptFixture.h"

#include <gmock/gmock.h>

namespace {

class Stall : public Behaviour {
public:
    // Uses Price without a check, so a click reaches the missing reference itself.
    void Sell() { Price->SetText("sold"); }

private:
    static const Class<Stall> s_Class;
    Ref<Text> Price;
};

const Class<Stall> Stall::s_Class("Test.Stall", [](Builder<Stall>& c) {
    c.Base<Behaviour>();
    c.Needed("Price", &Stall::Price);
});

}  // namespace

TEST(ControlErrors, NameWhatThePanelOfAButtonLacks) {
    const FrameLoop loop;
    SceneObject* const panel = SceneObject::Create("Market");
    SceneObject* const object = SceneObject::Create("Buy");
    object->SetParent(panel);
    object->AddComponent<Button>()->OnClick.Add(panel->AddComponent<Stall>(), &Stall::Sell);
    // Has to exist before the click, because the listener fails while SendEvent runs.
    Logged log(Log::Level::Exception);
    PointerEvent event;
    SendEvent(object, &PointerClickHandler::OnPointerClick, event);
    EXPECT_THAT(log.Take(), testing::ElementsAre(testing::HasSubstr("The Test.Stall of \"Market\" has no Price.")));
}

// Scripts create controls, change them, and get their events.
TEST_F(ScriptFixture, WorkWithControls) {
    ASSERT_EQ(Run(R"(
        Heard = {}
        local function hear(...) Heard[#Heard + 1] = table.concat({...}, " ") end
        local function add(name, class)
            local object = SceneObject.New(name)
            object:AddComponent("Image")
            return object:AddComponent(class)
        end
        local button = add("button", "Button")
        button.OnClick:Add(function() hear("click") end)
        button.OnClick:Raise()
        button:OnPointerClick(PointerEvent.New())
        button.Interactable = false
        button:OnPointerClick(PointerEvent.New())
        local colors = button.Colors
        colors.Disabled = Color(1, 0, 0, 1)
        button.Colors = colors
        hear(tostring(button.Colors.Disabled.g), tostring(button:CanBeUsed()))
        button.Transition = Transition.SpriteSwap
        local sprites = button.Sprites
        sprites.Pressed = nil
        button.Sprites = sprites

        local group = SceneObject.New("group"):AddComponent("ToggleGroup")
        for _, name in ipairs{"a", "b"} do
            local toggle = add(name, "Toggle")
            toggle.Group = group
            toggle.OnValueChanged:Add(function(on) hear(name, tostring(on)) end)
            toggle.IsOn = true
        end
        local slider = add("slider", "Slider")
        slider.OnValueChanged:Add(function(value) hear("slider", value) end)
        slider.Value = 3

        View = add("view", "ScrollRect")
        local content = SceneObject.New("content"):AddComponent("RectTransform")
        content:SetParent(View.Transform, false)
        content.SizeDelta = Vector2(100, 300)
        View.Content = content
        View.VerticalBar = add("bar", "Scrollbar")
        View.OnValueChanged:Add(function(value) hear("view", value.y) end)
        View.VerticalPosition = 1
        hear(content.AnchoredPosition.y, View.Velocity.y)
        View.VerticalBar.Value = 0.5
        hear(content.AnchoredPosition.y)
        hear(tostring(View.NormalizedPosition.y), tostring(View:GetComponent(ScrollRect) == View))
    )"),
              "");
    // The third click is missing because the button wasn't interactable. Switching "b" on first
    // switches "a" off, and the slider cuts 3 down to 1. At its top the content of height 300
    // stands at -100, and at half way it stands at 0. The view has no entry, as moving it by code
    // or by its bar raises no event within the script.
    EXPECT_EQ(Run("return table.concat(Heard, ', ')"), "click, click, 0 false, a true, a false, b true, slider 1, -100 0, 0, 0.5 true");
}

// The first listener corrects the control's value. The last value that the second listener gets has to be the corrected one.
TEST_F(ScriptFixture, HearLastWhatAControlIs) {
    // Choice is global because a later Run uses it. Its three entries make both 1 and 2 valid
    // values.
    Run("function add(class) return SceneObject.New(class):AddComponent(class) end Choice = add('Dropdown') "
        "for _ = 1, 3 do Choice:Append({DropdownEntry.New()}) end");
    // For the slider, 0.7 calls the first listener, which sets 0.5 and so starts a second event
    // inside the first. If the outer event then still told the second listener 0.7, "last" would
    // be wrong. The correction ends by itself, since setting a value that the control already has
    // raises nothing.
    for (const auto& [control, member, keeps, given, expected] :
         {std::tuple("add('Slider')", "Value", "0.5", "0.7", "0.5"),
          {"add('Toggle')", "IsOn", "false", "true", "false"},
          {"Choice", "Value", "1", "2", "1"},
          {"add('InputField')", "Text", "'no'", "'yes'", "no"}})
        EXPECT_EQ(Run(std::string("local control, last = ") + control + " control.OnValueChanged:Add(function() control." + member + " = " +
                      keeps + " end) control.OnValueChanged:Add(function(value) last = value end) control." + member + " = " + given +
                      " return tostring(last)"),
                  expected)
            << control;
}
