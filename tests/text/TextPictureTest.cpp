/*
 * Draws texts over plain colours with the renderer, reads the pixels back and judges the picture
 * by counting or comparing them. The fixture makes the texts and looks at the part of the screen
 * that one text covers. Both tests keep the same order: set up the controls, run UiUpdate, draw a
 * frame and only then read pixels, since these come from the frame drawn last.
 */
#include "engine/device/Screen.h"
#include "engine/draw/Rendering.h"
#include "engine/object/Class.h"
#include "engine/ui/Image.h"
#include "engine/ui/Outline.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiUpdate.h"
#include "tests/Folders.h"
#include "tests/ui/Screen.h"

#include <algorithm>
#include <filesystem>

namespace {

class TextPicture : public UiTest {
protected:
    Text* AddText(std::string text, Vector2 position, Vector2 size, int fontSize) {
        Text* made = Add<Text>("text", position, size);
        made->SetFontSize(fontSize);
        made->SetText(std::move(text));
        return made;
    }
    // Counts pixels in the text's rectangle: those that have nearly the text's colour, and those that have exactly the colour behind it.
    std::pair<int, int> Count(const Text& text, Color32 behind) const {
        // Corners 0 and 2 lie opposite each other, lower left and upper right, so their difference
        // is the size of the text on the screen in pixels.
        const auto corners = text.GetRectTransform().WorldCorners();
        const Vector2 low = RectTransform::WorldToScreenPoint(corners[0], Eye);
        const Vector2 size = RectTransform::WorldToScreenPoint(corners[2], Eye) - low;
        const int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
        const Keep<Texture2D> picture = new Texture2D(width, height);
        picture->ReadPixels({low.x, low.y, size.x, size.y}, 0, 0);
        // Green alone stands for the colour. The tolerance is a fifth of the distance between text
        // and background: white on dark has 255 and 51, so 204 / 5 = 40, and green from 215 up
        // counts as ink. Paler pixels at the edges of strokes count in neither number.
        const int ink = Color32(text.GetColor()).g, most = std::abs(ink - behind.g) / 5;
        const auto pixels = picture->Pixels();
        return {std::ranges::count_if(pixels, [&](Color32 pixel) { return std::abs(pixel.g - ink) <= most; }),
                std::ranges::count(pixels, behind)};
    }
};

}  // namespace

// Latin and Chinese, from the smallest size on, dark on light and light on dark.
TEST_F(TextPicture, TextIsSharpOnEveryDevice) {
    const Color32 light(237, 242, 250), dark(33, 51, 82);
    Image* back = Add<Image>("back", {}, {1400, 1100});
    back->SetColor(light);
    Add<Image>("dark", {335, 0}, {650, 1100})->SetColor(dark);

    std::vector<Text*> lines;
    // The top edge of the next line. A control is placed by its centre: size 10 has height 15 and
    // its centre at 347.5, and the next line begins at 355 - 15 - 8 = 332.
    float y = 355;
    for (const int size : {10, 12, 14, 16, 18, 20, 24, 28, 36, 48}) {
        const float height = static_cast<float>(size) * 1.5f;
        // The left column comes first, so even indices in `lines` stand on light and odd ones on
        // dark. The choice of the background for Count depends on this order.
        for (const float x : {-330.0f, 335.0f}) {
            Text* line = lines.emplace_back(AddText(
                std::to_string(size) + " Grumpy wizards 你好，世界！ jam 欢迎来到精灵草原。", {x, y - height / 2}, {620, height}, size));
            line->SetColor(x < 0 ? Color(Color32(20, 24, 40)) : Color::White);
        }
        y -= height + 8;
    }
    Text* rich = AddText(
        "<b>Bold 粗体</b> <i>italic fjord 斜体</i> <color=#ff8800>orange</color> <size=30>large</size> "
        "<color=red>red <b><i>both</i></b></color> jagged (fff)",
        {-330, -300}, {620, 60}, 22);
    rich->SetColor({0.1f, 0.12f, 0.2f});
    Text* paragraph = AddText(
        "欢迎来到精灵草原！Every egg that is kept warm will hatch，孵化后的小精灵会跟着你一起旅行。"
        "Tap a nest to look at it, and 再次点击 to pick it up.",
        {335, -290}, {620, 120}, 22);
    paragraph->SetAlignment(TextAlignment::MiddleCenter);

    for (const auto& [width, height] : {std::pair{1334, 750}, {2340, 1080}, {1024, 768}}) {
        Screen::SetResolution(width, height);
        // 0 fits the width, 1 the height, whichever leaves the whole layout on the screen. 1024 x
        // 768 gives 0.77 < 1.02 and is fitted by width; 2340 x 1080 gives 1.75 and 1.44 and is
        // fitted by height.
        Scaler->SetMatchWidthOrHeight(static_cast<float>(width) / 1334 < static_cast<float>(height) / 750 ? 0 : 1);
        UiUpdate::Run();
        Rendering::DrawFrame();
        std::filesystem::create_directories(BuildFolder + "/pictures");
        Rendering::SavePicture(BuildFolder + "/pictures/text-" + std::to_string(width) + ".png");
        for (std::size_t i = 0; i < lines.size(); ++i) {
            SCOPED_TRACE(testing::Message() << width << " x " << height << ": " << lines[i]->GetText());
            const auto [full, free] = Count(*lines[i], i % 2 ? dark : light);
            // Strokes between two pixels would be pale everywhere.
            EXPECT_GT(full, 12);
            // Free pixels must have exactly the background's colour, so a faint veil around the
            // glyphs fails here. Size 10 needs more than 200 of them, size 48 more than 960.
            EXPECT_GT(free, 20 * lines[i]->FontSize());
        }
    }
}

// A text leaves out the empty rows at the top and bottom of its glyphs, but not with a material of its own. Both have to look the same.
TEST_F(TextPicture, WhatIsLeftOutOfTheGlyphsWasEmpty) {
    Add<Image>("back", {}, {1400, 1100})->SetColor({0.2f, 0.5f, 0.9f});
    std::vector<Text*> texts;
    float y = 340;
    for (const int size : {9, 13, 20, 27, 50, 140}) {
        // Half the line's height before the text and half after it, so that y is the centre in
        // between: 340 - 6.75 = 333.25 for size 9.
        y -= static_cast<float>(size) * 0.75f;
        Text* text = texts.emplace_back(AddText("<i>fj</i>Äg.,_' 草 <b>Qy</b>", {0.3f, y}, {1300, static_cast<float>(size) * 1.5f}, size));
        text->SetColor({1, 0.9f, 0.3f, 0.8f});
        text->GetSceneObject().AddComponent<Outline>();
        y -= static_cast<float>(size) * 0.75f;
    }
    const auto see = [] {
        UiUpdate::Run();
        Rendering::DrawFrame();
        const Keep<Texture2D> picture = new Texture2D(Screen::Width(), Screen::Height());
        picture->ReadPixels({0, 0, 1334, 750}, 0, 0);
        // Copied into a vector, so that the pixels outlive the picture.
        return std::vector(picture->Pixels().begin(), picture->Pixels().end());
    };
    const std::vector<Color32> trimmed = see();
    const auto heightOf = [](const Text& text) {
        const auto& corners = text.Drawn()->Vertices();
        // Four vertices make a quad. These are the first and the last of the fourth quad, one
        // above the other, so the difference is the quad's height.
        return corners[12].Position.y - corners[15].Position.y;
    };
    // Has to be measured before the material changes, because Drawn() gives the new mesh
    // afterwards.
    const float drawn = heightOf(*texts[3]);
    for (Text* text : texts) {
        text->SetMaterial(new Material(Shader::Find("UI/Default")));
        text->SetVerticesDirty();
    }
    const std::vector<Color32> whole = see();
    int most = 0, different = 0;
    for (std::size_t i = 0; i < whole.size(); ++i) {
        const Color32 a = trimmed[i], b = whole[i];
        most = std::max({most, std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
        different += a != b;
    }
    EXPECT_LE(most, 2) << "where smoothing rounds another way";
    EXPECT_LT(different, 50);
    // Shows that the two pictures came from different meshes. Without it, the test would also pass
    // if nothing were ever left out.
    EXPECT_LT(drawn, heightOf(*texts[3]));
}
