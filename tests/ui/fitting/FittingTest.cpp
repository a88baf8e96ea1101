#include "client/ui/fitting/AdjustRotateUIObj.h"
#include "client/ui/fitting/PreferredAutoSize.h"
#include "client/ui/fitting/ResetWidth.h"
#include "client/ui/fitting/ShrinkText.h"
#include "engine/base/Utf16.h"
#include "tests/ui/elements/ElementPanel.h"

using testing::HasSubstr;
using Fitting = ElementPanel;

TEST_F(Fitting, AFrameKeepsTheSizeOfItsText) {
    const struct {
        const char* Fields;
        bool IsAsWideAsWords;
        Vector2 Beyond;  // the frame's size less 120 x 40; with IsAsWideAsWords, the width of the words counts instead of 120
    } cases[] = {
        {"{}", false, {0, 30}},
        {R"({"m_Offset": 10, "m_High": 20, "m_SetHeight": true})", false, {10, 20}},
        {R"({"m_Offset": -300})", false, {-300, 30}},
        {R"({"m_Offset": 10, "m_IsMutil": true})", true, {10, -10}},
        {R"({"m_Offset": 10, "m_IsMutil": true, "m_SetHeight": true})", false, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Fields);
        RectTransform& frame = AddRect("frame");
        Add<Text>("hidden", {}, {5, 5}, &frame)->GetSceneObject().SetActive(false);
        Text* const text = Add<Text>("words", {}, {120, 40}, &frame);
        text->SetText("Hello");
        PlaceOn<ResetWidth>(frame, c.Fields);
        for (const char* const words : {"Hello", "Hello, everybody!"}) {
            text->SetText(words);
            Loop.Run();
            EXPECT_EQ(frame.SizeDelta(), Vector2(c.IsAsWideAsWords ? text->PreferredWidth() : 120, 40) + c.Beyond);
        }
        const Vector2 last = frame.SizeDelta();
        DestroyNow(text);
        Loop.Run();
        EXPECT_EQ(frame.SizeDelta(), last);
    }
    EXPECT_TRUE(Logged().empty() || Logged().back().Kind < Log::Level::Error);
}

TEST_F(Fitting, ATextShrinksUntilAllOfItIsSeen) {
    auto* const text = Add<ShrinkText>("words", {}, {200, 40});
    Set("text", text);
    EXPECT_EQ(Run("return text.VisibleLines"), "0");
    text->SetText("Grüße 😀 to everybody in the meadow");
    text->SetFontSize(30);
    Loop.Run();
    EXPECT_EQ(text->VisibleLines(), 1) << "what doesn't fit is cut off";
    text->SetBestFitMin(5);
    text->SetBestFit(true);
    Loop.Run();
    const int lines = text->VisibleLines();
    EXPECT_GT(lines, 1);

    // Finds the largest size at which a plain text shows all words: the shrunk text has to have the same one.
    TextSettings settings = text->SettingsFor({200, 40});
    settings.BestFit = false;
    const auto linesAt = [&](int size) {
        TextGenerator generator;
        settings.FontSize = size;
        generator.Generate(text->GetText(), settings);
        return generator.VisibleCount() == static_cast<int>(Utf16::Length(text->GetText())) ? generator.LineCount() : 0;
    };
    int size = 40;
    while (size > 5 && linesAt(size) == 0)
        --size;
    ASSERT_GT(size, 5);
    EXPECT_EQ(lines, linesAt(size));
    const float height = text->Generator().Lines()[0].Top - text->Generator().Lines()[0].Bottom;
    TextGenerator same;
    settings.FontSize = size;
    same.Generate(text->GetText(), settings);
    EXPECT_EQ(height, same.Lines()[0].Top - same.Lines()[0].Bottom);

    // If BestFitMin is above BestFitMax, or without a font, VisibleLines keeps its last value.
    text->SetBestFitMin(50);
    text->SetText("a");
    Loop.Run();
    EXPECT_EQ(text->VisibleLines(), lines);
    text->SetFont(nullptr);
    Loop.Run();
    EXPECT_EQ(text->VisibleLines(), lines);
    EXPECT_NE(Run("text.VisibleLines = 3"), "");
}

TEST_F(Fitting, AnElementTakesTheSizeOfWhatIsInside) {
    const struct {
        const char* Fields;
        Vector2 Size;
    } cases[] = {
        {R"({"Offset": {"x": 1, "y": 2}})", {101, 102}},
        {R"({"DefaultSize": {"x": 7, "y": 8}, "Offset": {"x": 1, "y": 2}, "FindImage": true})", {8, 10}},
        {R"({"DefaultSize": {"x": 7, "y": 8}, "ApplyWidth": true})", {30, 8}},
        {R"({"FindImage": true, "ApplyWidth": true, "ApplyHeight": true, "Offset": {"x": 1, "y": 0}})", {51, 50}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.Fields);
        RectTransform& element = Add<Image>("element", {}, {100, 100})->GetRectTransform();
        Add<Image>("first", {}, {30, 40}, &element)->GetSceneObject().SetActive(false);
        Add<Image>("second", {}, {20, 30}, &element);
        Add<Image>("third", {}, {30, 20}, &element);
        PlaceOn<PreferredAutoSize>(element, c.Fields);
        EXPECT_EQ(element.SizeDelta(), c.Size);
    }

    RectTransform& bubble = AddRect("bubble");
    Text* const text = Add<Text>("words", {}, {300, 40}, &bubble);
    text->SetText("Hello");
    auto* const size = PlaceOn<PreferredAutoSize>(bubble, R"({"FindText": true, "ApplyWidth": true, "ApplyHeight": true})");
    const Vector2 hello(text->PreferredWidth(), text->PreferredHeight());
    EXPECT_EQ(bubble.SizeDelta(), hello);
    text->SetText("Hello, everybody!");
    Loop.Run();
    EXPECT_GT(bubble.SizeDelta().x, hello.x) << "once more, a little later";
    text->SetText("Hello");
    Loop.Run(3);
    EXPECT_GT(bubble.SizeDelta().x, hello.x);
    Add<Text>("more", {}, {300, 40}, &bubble)->SetText("Hello");
    size->UpdateSize();
    EXPECT_EQ(bubble.SizeDelta(), hello);
    Run("bubble:ForceUpdate()");
    EXPECT_EQ(bubble.SizeDelta(), hello * 2);
    FieldJson::Read(Json::Parse(R"({"NeedUpdate": true})"), *size);
    DestroyNow(text);
    Loop.Run();
    EXPECT_EQ(bubble.SizeDelta(), hello);
}

TEST_F(Fitting, TurnedElementsFollowTheirPanel) {
    RectTransform& panel = AddRect("panel", {}, {400, 300});
    RectTransform &across = AddRect("across", {}, {100, 50}, &panel), &along = AddRect("along", {}, {80, 40}, &panel);
    const auto list = [](const RectTransform& element) { return R"([{"uiRt": )" + To(element) + "}]"; };
    PlaceOn<AdjustRotateUIObj>(panel, R"({"horObjs": )" + list(across) + R"(, "verObjs": )" + list(along) + "}");
    const struct {
        Vector2 Panel, Across, Along;
    } steps[] = {
        {{400, 300}, {100, 50}, {80, 40}},   {{600, 300}, {100, 75}, {80, 40}},
        {{900, 300}, {100, 75}, {80, 40}},     // 50 * 900 / 600: the height at first is scaled, and not the present 75
        {{900, 600}, {100, 75}, {160, 40}},  {{900, 900}, {100, 75}, {240, 40}},
        {{450, 450}, {100, 25}, {240, 40}},    // both sides of the panel change: only the width counts
        {{0, 450}, {100, 0}, {240, 40}},     {{300, 450}, {100, 0}, {240, 40}},     // after a width of 0 there is no ratio
        {{600, 450}, {100, 100}, {240, 40}},
    };
    for (const auto& step : steps) {
        panel.SetSizeDelta(step.Panel);
        Loop.Run();
        EXPECT_EQ(across.SizeDelta(), step.Across) << testing::PrintToString(step.Panel);
        EXPECT_EQ(along.SizeDelta(), step.Along) << testing::PrintToString(step.Panel);
    }
}
