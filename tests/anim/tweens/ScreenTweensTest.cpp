#include "engine/pack/Resources.h"
#include "tests/frame/Witness.h"
#include "tests/pack/PackedContent.h"
#include "tests/script/ScriptFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Copies the template "Screen" below, and makes each of its children a Lua global with the child's name. Tweens with fields that only
// content can set are on these objects already. Frames last a quarter of a second.
class ScreenTweens : public ScriptFixture {
protected:
    ScreenTweens() {
        EXPECT_TRUE(Resources::Open(Content.Out())) << Content.Messages;
        SceneObject* const screen = SceneObject::Copy(Resources::Load<SceneObject>("Screen"));
        for (int i = 0; i < screen->ChildCount(); ++i)
            State->Globals().Set(screen->Child(i)->Name(), screen->Child(i));
        Run(R"(
            function part(object, class) return object:GetComponent(class) end
            function look(x, y, z) return (('%.4g %.4g %.4g'):format(x, y or 0, z or 0):gsub('-0 ', '0 ')) end
            function vector(v) return look(v.x, v.y, v.z) end
        )");
        Loop.Run();
        Logged.clear();
    }

    // Runs the code, which sets or changes the global `tween`. Returns the value of the expression `seen` after that, and then after
    // sampling the tween at each of `parts`.
    std::string Along(const std::string& code, const std::string& seen, const std::string& parts = "0, 0.25, 0.5, 1") {
        return Run(code + " local seen = {} local function see() seen[#seen + 1] = tostring(" + seen +
                   ") end see() for _, part in ipairs {" + parts +
                   "} do tween:Sample(part, false) see() end return table.concat(seen, ' | ')");
    }
    std::vector<std::string> LogLines() {
        std::vector<std::string> lines;
        for (const Log::Entry& entry : Logged)
            lines.push_back(entry.Text);
        Logged.clear();
        return lines;
    }

    FrameLoop Loop{0.25};
    PackedContent Content{{
        {"resources/Start.lua", "return {}"},
        {"resources/Screen.lua", R"(
            local still = {Enabled = false}
            return Object "Screen" {
                RectTransform,
                Object "card" {
                    RectTransform {SizeDelta = {10, 20}}, LayoutElement {PreferredHeight = 7},
                    Motiva.uTweenLayoutElement {tweenType = "PreferredWidth", from = 100, to = 200} (still),
                    Motiva.uTweenRotation {from = {0, 0, 10}, to = {0, 0, 30}, target = "arrow"} (still),
                },
                Object "arrow" {RectTransform},
                Object "label" {Text, Motiva.uTweenTextWord {ShowWord = "Ei: 🥚!", from = 0, to = 7} (still)},
                Object "bar" {RectTransform, Scrollbar},
                Object "slider" {RectTransform, Slider, Motiva.uTweenSlider {NeedCarry = true, from = 5, to = 9} (still)},
                Object "plain" {Motiva.uTweenSlider (still)},
                Object "fill" {Image {Type = "Filled"}},
                Object "full" {Image},
            })"},
    }};
};

}  // namespace

TEST_F(ScreenTweens, MoveWhatTheyAreMadeFor) {
    const std::string bar = "tween = Motiva.uTweenScrollbar.Begin(part(bar, Scrollbar), 0.2, 2, 1, 0) ",
                      slider = "tween = Motiva.uTweenSliderExt.Begin(part(slider, Slider), 0, 1, 1, 0) ",
                      label = "tween = Motiva.uTweenText.Begin(part(label, Text), 0, 25, 1, 0) ";
    const struct {
        std::string Code, Seen, Expected;
    } cases[] = {
        // These tweens show their start value at once: after Begin, or after SetCurrentValueToStart.
        {"tween = Motiva.uTweenPosition.Begin(card, Vector3(10, 0, 5), Vector3(100, 50, 9))", "vector(card.Transform.AnchoredPosition3D)",
         "10 0 0 | 10 0 0 | 32.5 12.5 0 | 55 25 0 | 100 50 0"},
        {"tween = Motiva.uTweenScale.Begin(card, Vector3(1, 1, 1), Vector3(2, 3, 1), 1)", "vector(card.Transform.LocalScale)",
         "1 1 1 | 1 1 1 | 1.25 1.5 1 | 1.5 2 1 | 2 3 1"},
        {"tween = part(card, Motiva.uTweenLayoutElement) tween:SetCurrentValueToStart()",
         "part(card, LayoutElement).PreferredWidth .. ' ' .. part(card, LayoutElement).PreferredHeight .. ' ' .. tween.value",
         "100 7 100 | 100 7 100 | 125 7 125 | 150 7 150 | 200 7 200"},
        // These tweens don't show their start value before their first step.
        {"tween = Motiva.uTweenRect.Begin(card.Transform, Vector2(0, 0), Vector2(100, 8), 1, 0)",
         "look(card.Transform.SizeDelta.x, card.Transform.SizeDelta.y)", "10 20 0 | 0 0 0 | 25 2 0 | 50 4 0 | 100 8 0"},
        {"tween = Motiva.uTweenImage.Begin(part(fill, Image), 1, 0, 1, 0)", "part(fill, Image).FillAmount .. ' ' .. tween.value",
         "1 1 | 1 1 | 0.75 0.75 | 0.5 0.5 | 0 0"},
        {"tween = part(card, Motiva.uTweenRotation)", "look(arrow.Transform.LocalEulerAngles.z)",
         "0 0 0 | 10 0 0 | 15 0 0 | 20 0 0 | 30 0 0"},
        // uTweenText rounds to whole numbers, a half to the even one, or to as many decimals as `digits` says, from 0 to 15.
        {label, "part(label, Text).Text", " | 0 | 6 | 12 | 25"},
        {label + "tween.digits = 1", "part(label, Text).Text", "25 | 0 | 6.2 | 12.5 | 25"},
        {label + "tween.digits = -3 tween.from = -0.4", "part(label, Text).Text", "25 | 0 | 6 | 12 | 25"},
        {label + "tween.digits = 99 tween.from = 0.1", "part(label, Text).Text",
         "25 | 0.100000001490116 | 6.32499980926514 | 12.5500001907349 | 25"},
        // `from` and `to` count UTF-16 code units, of which the egg takes two.
        {"tween = part(label, Motiva.uTweenTextWord)", "part(label, Text).Text", "25 |  | Ei | Ei:  | Ei: 🥚!"},
        {"tween.from = -3 tween.to = 99", "part(label, Text).Text", "Ei: 🥚! |  | Ei: 🥚! | Ei: 🥚! | Ei: 🥚!"},
        // Of an amount above 1, the bar shows only the decimals. Exactly 1 fills it, or with NeedCarry empties it.
        {bar, "look(part(bar, Scrollbar).Size)", "0.2 0 0 | 0.2 0 0 | 0.65 0 0 | 0.1 0 0 | 0 0 0"},
        {bar + "tween.to = 1", "look(part(bar, Scrollbar).Size)", "0 0 0 | 0.2 0 0 | 0.4 0 0 | 0.6 0 0 | 1 0 0"},
        {bar + "tween.to = 1 tween.NeedCarry = true", "look(part(bar, Scrollbar).Size) .. ' ' .. look(tween.value)",
         "1 0 0 0.2 0 0 | 0.2 0 0 0.2 0 0 | 0.4 0 0 0.2 0 0 | 0.6 0 0 0.2 0 0 | 0 0 0 0.2 0 0"},
        {"tween.ScrollbarValue = 7.25", "look(tween.cacheScrollbar.Size)", "0.25 0 0 | 0.2 0 0 | 0.4 0 0 | 0.6 0 0 | 0 0 0"},
        // A uTweenSlider moves from 0 to 1 whatever its `from` and `to` are, here 5 and 9. With NeedCarry, 1 shows as 0.
        {"tween = part(slider, Motiva.uTweenSlider)", "part(slider, Slider).Value", "0 | 0 | 0.25 | 0.5 | 0"},
        {slider, "part(slider, Slider).Value", "0 | 0 | 0.25 | 0.5 | 1"},
        {slider + "tween.transpose = true", "part(slider, Slider).Value", "1 | 1 | 0.75 | 0.5 | 0"},
        {"tween.transpose = false tween.sliderValue = 1.5", "tween.cacheSlider.Value", "0.5 | 0 | 0.25 | 0.5 | 1"},
    };
    for (const auto& [code, seen, expected] : cases)
        EXPECT_EQ(Along(code, seen), expected) << code;
    EXPECT_THAT(LogLines(), IsEmpty());
}

TEST_F(ScreenTweens, OnlySomeGoBeyondTheirEnds) {
    const std::string overshoots = " tween.method = Motiva.EaseType.easeOutBack";
    EXPECT_EQ(Along("tween = Motiva.uTweenScale.Begin(card, Vector3(0, 0, 0), Vector3(1, 1, 1))" + overshoots,
                    "card.Transform.LocalScale.x > 1", "0.5"),
              "false | true");
    EXPECT_EQ(Along("tween = part(card, Motiva.uTweenRotation)" + overshoots, "look(arrow.Transform.LocalEulerAngles.z)", "0.5"),
              "0 0 0 | 30 0 0");
}

TEST_F(ScreenTweens, WithoutAnyTimeTheirEndShowsAtOnce) {
    EXPECT_EQ(
        Run("local ended = 0 local function last(tween) tween:AddOnFinished(function() ended = ended + 1 end) "
            "return tostring(tween.Enabled) end "
            "return last(Motiva.uTweenPosition.Begin(card, Vector3(0, 0, 0), Vector3(1, 2, 3), 0)) .. vector(card.Transform.AnchoredPosition3D) .. "
            "last(Motiva.uTweenText.Begin(part(label, Text), 0, 9, -1, 0)) .. part(label, Text).Text .. "
            "last(Motiva.uTweenImage.Begin(part(fill, Image), 1, 0.5, 0, 3)) .. part(fill, Image).FillAmount .. ended"),
        "false1 2 0false9false0.50");
}

TEST_F(ScreenTweens, SayWhatIsMissing) {
    // Without their slider or scroll bar, these tweens log an error. A slider that is added later is found.
    Run("tween = plain:AddComponent(Motiva.uTweenSliderExt) tween.sliderValue = 1 bare = plain:AddComponent(Motiva.uTweenScrollbar) "
        "bare.ScrollbarValue = 1 part(plain, Motiva.uTweenSlider):Sample(1, false)");
    EXPECT_THAT(LogLines(), ElementsAre("'uTweenSliderExt' can't find 'Slider'", "'uTweenScrollbar' can't find 'Scrollbar'",
                                        "'uTweenSlider' can't find 'Slider'"));
    EXPECT_EQ(Run("plain:AddComponent(Slider) tween.sliderValue = 0.5 return part(plain, Slider).Value"), "0.5");

    // If the image's type isn't Filled, a warning is logged once, and the fill amount is set all the same.
    EXPECT_EQ(Run("tween = Motiva.uTweenImage.Begin(part(full, Image), 0, 1, 1, 0) tween:Sample(0.5, false) tween:Sample(0.25, false) "
                  "return part(full, Image).FillAmount"),
              "0.25");
    EXPECT_THAT(LogLines(), ElementsAre("[uTweenImage] To use tween the image type must be [Image.Type.Filled]"));

    // Without the component that it moves, a tween changes nothing.
    Run("for _, class in ipairs {'uTweenPosition', 'uTweenScale', 'uTweenRect', 'uTweenText', 'uTweenTextWord', 'uTweenImage', "
        "'uTweenLayoutElement', 'uTweenRotation'} do plain:AddComponent(Motiva[class]):Sample(1, false) end");
    Loop.Run(2);
    EXPECT_EQ(Run("return vector(plain.Transform.LocalScale)"), "1 1 1");
    EXPECT_THAT(LogLines(), testing::Contains(R"("plain" has no RectTransform: uTweenScale doesn't change it)").Times(1));

    const std::string wrong = "invalid arguments to method: Motiva.";
    EXPECT_EQ(Run("Motiva.uTweenPosition.Begin(card, 1)"), wrong + "uTweenPosition.Begin");
    EXPECT_EQ(Run("Motiva.uTweenScale.Begin(card, Vector3(), Vector3(), 1, 2, 3)"), wrong + "uTweenScale.Begin");
}
