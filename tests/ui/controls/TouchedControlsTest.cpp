/*
 * Opens small screens of controls and checks how they answer to fingers, the mouse, a key and
 * scripts. A test describes its elements in a Lua text for Open, touches them by name, lets time
 * pass where something is animated, and compares the state with an expected text. That text comes
 * from script functions such as scale, color and active, which read the objects through their
 * globals. A further Open in the same test leaves the earlier screen in place, and the test of the
 * tabs relies on this.
 */
#include "client/ui/controls/TabNavigator.h"

#include "engine/events/EventSystem.h"
#include "engine/input/InputFeed.h"
#include "tests/Logged.h"
#include "tests/ui/controls/ControlScreen.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class TouchedControls : public ControlScreen {
protected:
    // Numbers are cut to three significant digits, so an alpha of 128 / 255 reads 0.502. scale
    // looks at x alone. active lists names in the order of its arguments and ends at the first
    // nil.
    TouchedControls() {
        Run(R"(function scale(object) return ('%.3g'):format(object.Transform.LocalScale.x) end
               function color(object)
                   local c = object:GetComponent(Image).Color
                   return ('%.3g %.3g %.3g %.3g'):format(c.r, c.g, c.b, c.a)
               end
               function active(...)
                   local names = {}
                   for _, object in ipairs {...} do if object.IsActive then names[#names + 1] = object.Name end end
                   return table.concat(names, ' ')
               end)");
    }
    // Moves the mouse over the control, without a press.
    void Hover(const std::string& control) {
        const Vector3 pixel = Eye->WorldToScreenPoint(SceneObject::Find(control)->GetTransform().Position());
        InputFeed::MouseMove({pixel.x, pixel.y});
        Loop.Run();
    }
};

}  // namespace

// Each tween changes its value from 0 to 10 in a second. slides(card) returns the values of all tweens on a card and below it.
TEST_F(TouchedControls, PlayTheTweensOfTheirGroup) {
    // A card has five tweens: three of its own in the groups 0, 0 and 1, one on "below", and one
    // on "hidden", which is inactive.
    Open(R"(
        Repeat(1, function()
            local function Slide(group) return Motiva.uTweenVector3 {to = {10, 0, 0}, tweenGroup = group, Enabled = false} end
            local function Card(name, x, fields)
                return Object(name) {
                    RectTransform {AnchoredPosition = {x, 0}}, Image, Motiva.uPlayTween (fields), Slide(0), Slide(0), Slide(1),
                    Object "below" {RectTransform, Slide(0), Object "hidden" {Active = false, RectTransform, Slide(0)}},
                }
            end
            return {
                Card("clicked", -400, {}), Card("pressed", -200, {trigger = "OnPointerDown", tweenGroup = 1}),
                Card("turned", 0, {playDirection = "Toggle"}), Card("all", 200, {inCludeChildren = true}),
                Card("other", 400, {tweenTarget = "clicked", playDirection = "Reverse", trigger = "OnPointerExit"}),
            }
        end))");
    // The argument true includes inactive objects, so "hidden" is listed too. The array of
    // components counts from 0 and the Lua table from 1. Rounding to whole numbers hides small
    // differences in time.
    Run(R"(function slides(card)
               local values = {}
               local tweens = card:GetComponentsInChildren(Motiva.uTweenVector3, true)
               for i = 1, #tweens do values[i] = math.floor(tweens[i - 1].value.x + 0.5) end
               return table.concat(values, ' ')
           end)");
    // Without a trigger field, a click starts the tweens, so the press alone moves nothing. Then
    // the card's own two tweens of group 0 run, but not those below it.
    Press("clicked");
    Wait(0.5);
    EXPECT_EQ(See("slides(clicked)"), "0 0 0 0 0");
    Release();
    Wait(0.4);
    EXPECT_EQ(See("slides(clicked)"), "5 5 0 0 0");
    // This card's player acts on the tweens of "clicked", backwards, when the pointer leaves. They
    // turn back halfway and don't jump to 10 first.
    Tap("other");
    Wait(0.2);
    EXPECT_EQ(See("slides(clicked)"), "3 3 0 0 0") << "back from where they were";

    // This one starts at the press, and its group 1 has just the third tween.
    Press("pressed");
    Wait(0.4);
    EXPECT_EQ(See("slides(pressed)"), "0 0 5 0 0");
    Release();

    Tap("turned");
    Wait(0.4);
    EXPECT_EQ(See("slides(turned)"), "5 5 0 0 0");
    // The second tap reverses the tweens while they are still on their way.
    Tap("turned");
    Wait(0.3);
    EXPECT_EQ(See("slides(turned)"), "2 2 0 0 0");

    // With children included, the tween on "below" runs as well. The one on "hidden" stays at 0,
    // and so does group 1.
    Tap("all");
    Wait(0.95);
    EXPECT_EQ(See("slides(all)"), "10 10 0 10 0");
    // The card has played its tweens once already. Playing them again must work when one of them
    // is gone.
    Run("Object.DestroyNow(below) Object.DestroyNow(all:GetComponent(Motiva.uTweenVector3))");
    const ::Logged log(Log::Level::Error);
    Tap("all");
    EXPECT_THAT(log.Lines, IsEmpty());
}

TEST_F(TouchedControls, GrowWhileTheyAreTouched) {
    // The scales in enter and down are absolute, not factors: the button stands at 2 and grows to
    // 2.4, not to 4.8.
    Open(R"(Object "button" {
                RectTransform {LocalScale = {2, 2, 2}}, Image, Button, Motiva.uButtonScale {enter = {2.4, 2.4, 2.4}, down = {2.2, 2.2, 2.2}},
            },
            Object "plain" {RectTransform {AnchoredPosition = {300, 0}}, Image, Motiva.uButtonScale})");
    // Without fields, a press leads to 1.05 and a hover to 1.1. After a finger's release the scale
    // goes back to 1, not to that of a hover.
    Press("plain");
    Wait(0.3);
    EXPECT_EQ(See("scale(plain)"), "1.05");
    Release();
    EXPECT_NE(See("scale(plain)"), "1") << "it takes a while";
    Wait(0.3);
    EXPECT_EQ(See("scale(plain)"), "1");

    Hover("button");
    Wait(0.3);
    EXPECT_EQ(See("scale(button)"), "2.4");
    Hover("plain");
    Wait(0.3);
    EXPECT_EQ(See("scale(button) .. ' ' .. scale(plain)"), "2 1.1");

    // If the screen becomes inactive while a button is pressed, the button has its normal scale when the screen comes back.
    Press("button");
    Wait(0.3);
    Run("Screen:SetActive(false)");
    Release();
    Wait(0.3);
    Run("Screen:SetActive(true)");
    Wait(0.3);
    EXPECT_EQ(See("scale(button)"), "2");
    Press("button");
    Wait(0.3);
    Release();  // the button begins to shrink
    // Hidden and shown again within one script, with no frame between, while the button is still
    // shrinking. The scale it has at this moment must not become its normal one.
    Run("Screen:SetActive(false) Screen:SetActive(true)");
    Wait(0.3);
    EXPECT_EQ(See("scale(button)"), "2");
}

TEST_F(TouchedControls, LeaveTheirSizeToTweensOfScripts) {
    Open(R"(Object "button" {Active = false, RectTransform, Image, Button, Motiva.uButtonScale})");
    // A button that a script lets grow from nothing.
    Run("ends = 0 button:SetActive(true) tween = Motiva.uTweenScale.Begin(button, Vector3.Zero, Vector3.One, 0.25) "
        "tween:AddOnFinished(function() ends = ends + 1 end)");
    // Longer than the tween's 0.25 seconds, so it has ended once. The press and release below
    // scale the button again and must not call the script's listener a second time.
    Wait(0.4);
    EXPECT_EQ(See("scale(button) .. ' ' .. ends"), "1 1");
    Press("button");
    Wait(0.3);
    EXPECT_EQ(See("scale(button)"), "1.05");
    Release();
    Wait(0.3);
    EXPECT_EQ(See("scale(button) .. ' ' .. ends"), "1 1") << "what a script does at the end isn't done again";

    // A button that shrinks to nothing after a click.
    Run("button:GetComponent(Button).OnClick = function() Motiva.uTweenScale.Begin(button, Vector3.One, Vector3.Zero, 0.1) end");
    Tap("button");
    Wait(0.5);
    EXPECT_EQ(See("scale(button)"), "0");

    // A button that has no size until a script shows it.
    Open(R"(Object "late" {RectTransform {LocalScale = {0, 0, 0}}, Image, Button, Motiva.uButtonScale})");
    Wait(0.1);
    Run("Motiva.uTweenScale.Begin(late, Vector3.Zero, Vector3.One, 0.25)");
    Wait(0.3);
    Tap("late");
    Wait(0.3);
    EXPECT_EQ(See("scale(late)"), "1");
}

TEST_F(TouchedControls, AreColouredByTheirValue) {
    // Has to exist before Open, so that a message logged while the screen opens is caught.
    const ::Logged log(Log::Level::Error);
    // "bar" has no Image of its own, so the colour goes to the one on its child. "dim" has a
    // single colour, "none" an empty list, and "lost" no Slider.
    Open(R"(Object "bar" {RectTransform, Slider, Motiva.uSliderColors, Object "fill" {RectTransform, Image}},
            Object "dim" {RectTransform, Slider {Value = 1}, Image, Motiva.uSliderColors {colors = {"#00000080"}}},
            Object "none" {RectTransform, Slider, Image, Motiva.uSliderColors {colors = {}}},
            Object "lost" {RectTransform, Image, Motiva.uSliderColors})");
    // The default colours go from red at 0 over yellow at 0.5 to green at 1 and are mixed evenly
    // between. At 0.25, the green part is 0.922 / 2 = 0.461.
    const std::pair<const char*, const char*> cases[] = {
        {"0", "1 0 0 1"}, {"0.25", "1 0.461 0.00784 1"}, {"0.5", "1 0.922 0.0157 1"}, {"0.75", "0.5 0.961 0.00784 1"}, {"1", "0 1 0 1"},
    };
    // Value and colour are set and read in one script, so the colour must change at once, without
    // a frame.
    for (const auto& [value, color] : cases)
        EXPECT_EQ(Run(std::string("bar:GetComponent(Slider).Value = ") + value + " return color(fill)"), color) << value;
    // A single colour has nothing to be mixed with. Its alpha 80 is hexadecimal: 128 / 255 =
    // 0.502.
    EXPECT_EQ(See("color(dim)"), "0 0 0 0.502");
    EXPECT_EQ(Run("none:GetComponent(Slider).Value = 1 return color(none)"), "1 1 1 1");
    // Exactly one message: neither a single colour nor an empty list is an error.
    EXPECT_THAT(log.Lines, ElementsAre("error:  'uSliderColors' can't find 'Slider'."));
}

TEST_F(TouchedControls, ShowWhatTheirSwitchSays) {
    // "sun" and "moon" start the wrong way round for a switch that is on, so the first check fails
    // unless opening the screen applies the switch.
    Open(
        R"(Object "switch" {RectTransform, Image, Toggle {IsOn = true}, Motiva.ToggleActiveObjects {actives = {"sun", "sky"}, inactives = {"moon"}}},
            Object "sun" {Active = false}, Object "sky", Object "moon")");
    EXPECT_EQ(See("active(sun, sky, moon)"), "sun sky");
    Tap("switch");
    EXPECT_EQ(See("active(sun, sky, moon)"), "moon");
    // An object that is gone must not keep the others in its list from being switched.
    Run("Object.DestroyNow(sun)");
    Tap("switch");
    EXPECT_EQ(See("active(sky, moon)"), "sky");
}

// Selecting a tab by an arrow key shows its page, as a touch does.
TEST_F(TouchedControls, SwitchBetweenTheirPages) {
    // A pattern for both screens, in which groupOf replaces the Y and the A of the names. The
    // order in _Selectable differs from the places on the screen, so that an index can't be
    // mistaken for a place: A2 has index 0 but stands in the middle. Abare has no digit in its
    // name and so gets no page.
    const std::string group = R"(
        Repeat(1, function()
            local function Tab(name, x)
                return Object(name) {
                    RectTransform {AnchoredPosition = {x, Y}}, Image, Button,
                    TabItem {NormalColor = "#000000", SelectedColor = "#ffffff", TabPage = name:find "%d" and "page " .. name or nil},
                }
            end
            return Object "tabs" {
                RectTransform, TabNavigator {_Selectable = {"A2", "A1", "Abare"}, FirstSelect = "A2"},
                Tab("A1", -300), Tab("A2", 0), Tab("Abare", 300),
                Object "page A1" {Active = false}, Object "page A2",
            }
        end))";
    const auto groupOf = [&](char name, const char* y) {
        std::string text = group;
        // The next character decides, so words such as AnchoredPosition and Active stay as they
        // are. At the last character, text[at + 1] is the terminating zero.
        for (std::size_t at = 0; at < text.size(); ++at)
            if (text[at] == 'A' && (text[at + 1] == '1' || text[at + 1] == '2' || text[at + 1] == 'b'))
                text[at] = name;
        // The 4 is the length of the replaced text, which occurs once in the pattern.
        return text.replace(text.find(", Y}"), 4, std::string(", ") + y + "}");
    };
    Open(groupOf('A', "0"));
    // Gives a digit for each tab in the order 1, 2, bare, and then the active pages. The digit is
    // the first character of the tab's colour, 1 for white and 0 for black, so "010 page A2" means
    // that A2 looks selected and its page shows.
    const auto look = [&](const std::string& name) {
        return Run("local tabs = '' for _, name in ipairs {'1', '2', 'bare'} do tabs = tabs .. color(_G['" + name +
                   "' .. name]):sub(1, 1) end "
                   "return tabs .. ' ' .. active(_G['page " +
                   name + "1'], _G['page " + name + "2'])");
    };
    // Taken while there is one screen, so it stays the navigator of the first one through the
    // whole test.
    const auto* const navigator = SceneObject::FindComponent<TabNavigator>();
    EXPECT_EQ(look("A"), "010 page A2") << "the first one looks selected, though it came after its group";
    EXPECT_EQ(navigator->GetSelectIndex(), 0);
    // The press selects the tab, before any release.
    Press("A1");
    EXPECT_EQ(look("A"), "100 page A1");
    EXPECT_EQ(navigator->GetSelectIndex(), 1);
    Release();
    // The key goes by the places on the screen: A2 stands to the right of A1, though it comes
    // before A1 in the list.
    InputFeed::Key({.Key = KeyCode::Right});
    Loop.Run();
    EXPECT_EQ(look("A"), "010 page A2");
    // A tab without a page still hides the page shown before, so nothing follows the space in the
    // text.
    Tap("Abare");
    EXPECT_EQ(look("A"), "001 ");
    EXPECT_EQ(navigator->GetSelectIndex(), 2);

    // While a second screen with tabs is open, a touch on a tab deselects the tab that was selected last, whichever screen that is on. If
    // the selected tab is destroyed with the second screen, the one that was selected before this screen opened counts as selected again.
    Open(groupOf('B', "-200"));
    EXPECT_EQ(look("A") + look("B"), "001 010 page B2");
    // B2 was selected last, so it is the one that loses its look. Abare keeps its own, and two
    // tabs of the first screen look selected.
    Tap("A1");
    EXPECT_EQ(look("A") + look("B"), "101 page A1000 ");
    Tap("B1");
    // Screen is the second screen here, since the last Open replaced the reference. The selected
    // B1 goes with it.
    DestroyNow(Screen.Get());
    EXPECT_EQ(navigator->GetSelectIndex(), 2) << "as before the other screen came";
    const ::Logged log(Log::Level::Error);
    // Abare counts as selected again, so this tap has to take its look away.
    Tap("A2");
    EXPECT_EQ(look("A"), "010 page A2");
    EXPECT_THAT(log.Lines, IsEmpty());
}

TEST_F(TouchedControls, ChangeAllTheirPictures) {
    // "icon" and "label" lie over the button and would take its touches without RaycastTarget =
    // false. The empty entry between them must be passed over.
    Open(R"(Object "button" {
                RectTransform, Image, VantorEngine.UI.SpriteButton {_otherSprites = {
                    {Image = "icon", State = {Highlighted = "Lit", Pressed = "Held", Disabled = "Grey"}}, {},
                    {Image = "label", State = {Pressed = "Held"}},
                }},
            },
            Object "elsewhere" {RectTransform {AnchoredPosition = {300, 0}}, Image},
            Object "icon" {RectTransform, Image {Sprite = "Own", RaycastTarget = false}},
            Object "label" {RectTransform, Image {Sprite = "Own", RaycastTarget = false}})");
    // From here on, button is the component in scripts, while Hover still finds the object by its
    // name.
    Run(R"(button = button:GetComponent(VantorEngine.UI.SpriteButton)
           local function shown(object)
               local image = object:GetComponent(Image)
               return (image.OverrideSprite or image.Sprite).Name
           end
           function look() return shown(icon) .. ' ' .. shown(label) end)");
    EXPECT_EQ(See("look()"), "Own Own");
    Press("button");
    EXPECT_EQ(See("look()"), "Held Held");
    Release();
    EXPECT_EQ(See("look()"), "Own Own");
    Hover("button");
    // "label" has no sprite for Highlighted, so it shows its own.
    EXPECT_EQ(See("look()"), "Lit Own");
    Hover("elsewhere");
    EXPECT_EQ(See("look()"), "Own Own");
    EXPECT_EQ(Run("button.Interactable = false return look()"), "Grey Own");
    // Disabling the component gives the pictures their own sprites back. Enabling it applies its
    // state again, and it is still not interactable.
    EXPECT_EQ(Run("button.Enabled = false return look()"), "Own Own");
    EXPECT_EQ(Run("button.Enabled = true return look()"), "Grey Own");
}

TEST_F(TouchedControls, AreSafeBehindABlock) {
    Open(R"(Object "button" {RectTransform, Image, Button}, Object "block" {RectTransform})");
    // "block" comes after "button" at the same place and so lies over it. Its graphic is found
    // through the class MaskableGraphic, and from here on block means that graphic, no longer the
    // object.
    Run("button:GetComponent(Button).OnClick:Add(function() hear('click') end) "
        "block:AddComponent(NoDrawBlock).Color = Color(1, 0, 0, 1) block = block:GetComponent(MaskableGraphic)");
    Tap("button");
    EXPECT_EQ(Heard(), "");
    // The same tap now reaches the button, so it was the block that stopped the first one.
    Run("block.RaycastTarget = false");
    Tap("button");
    EXPECT_EQ(Heard(), "click");
}
