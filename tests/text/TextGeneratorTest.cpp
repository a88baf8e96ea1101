/*
 * Checks how a text becomes quads, lines and caret positions: breaking, tags, marks, alignment,
 * cutting off, best fit and the shared picture of glyphs, and finally damaged fonts. Most tests
 * change the fixture's Settings, generate a text and read the result, which the next Generate()
 * replaces. Indices count UTF-16 code units of the whole text, tags included, and one more unit
 * stands for its end.
 */
#include "engine/base/Errors.h"
#include "engine/base/Files.h"
#include "engine/base/Utf16.h"
#include "engine/object/Class.h"
#include "engine/text/TextGenerator.h"
#include "tests/Print.h"

#include <gmock/gmock.h>

#include <cstring>
#include <random>

using testing::ElementsAre;

namespace {

constexpr const char* FontFile = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

class TextGenerator_ : public testing::Test {
protected:
    TextGenerator_() { ClassInfo::DescribeAll(); }

    void Generate(std::string_view text) { Generator.Generate(text, Settings); }
    // Corners run clockwise from the top left: 0 is top left, 1 top right, 2 bottom right and 3
    // bottom left.
    Vector3 Corner(int unit, int corner) { return Generator.Vertices()[4 * unit + corner].Position; }
    // Relies on units without a picture, such as blanks and tags, having quads of no height.
    bool Draws(int unit) { return Corner(unit, 0).y > Corner(unit, 3).y; }
    // Returns the UTF-16 code units of the text that draw something.
    std::string Shown(std::string_view text) {
        Generate(text);
        std::string shown;
        for (int i = 0; i < Generator.VisibleCount(); ++i)
            if (Draws(i))
                shown += Utf16::Substring(text, i, 1);
        return shown;
    }
    std::vector<std::string> Lines(std::string_view text) {
        Generate(text);
        std::vector<std::string> lines;
        for (int i = 0; i < Generator.LineCount(); ++i) {
            const int start = Generator.Lines()[i].Start;
            // The last line ends at the visible count, so text that was cut off is not part of it.
            const int end = i + 1 < Generator.LineCount() ? Generator.Lines()[i + 1].Start : Generator.VisibleCount();
            lines.push_back(Utf16::Substring(text, start, end - start));
        }
        return lines;
    }

    TextSettings Settings{.FontSize = 20, .Extents = {400, 300}};
    TextGenerator Generator;
};

}  // namespace

TEST_F(TextGenerator_, IsEmptyBeforeTheFirstTextAndHasOnlyTheEndForAnEmptyOne) {
    EXPECT_TRUE(Generator.Vertices().empty());
    EXPECT_EQ(Generator.LineCount(), 0);
    Generate("");
    EXPECT_EQ(Generator.Vertices().size(), 4u);
    EXPECT_EQ(Generator.VisibleCount(), 0);
    EXPECT_EQ(Generator.LineCount(), 1);
    EXPECT_EQ(Generator.CaretPositions().size(), 1u);
}

TEST_F(TextGenerator_, EveryUnitHasFourVertices) {
    Generate("a<b>b</b>");
    // The tags count as well: 1 + 3 + 1 + 4 = 9 units, and with the end 10 * 4 = 40 vertices.
    EXPECT_EQ(Generator.VisibleCount(), 9);
    EXPECT_EQ(Generator.Vertices().size(), 40u);

    Generate("x<quad name=icon size=20 width=1 />y");
    // The tag has 34 units, so x is unit 0, the tag takes 1 to 34, y is 35, and the end makes 37.
    // The first unit of the tag carries the picture, and the others shrink to a point at its lower
    // right corner.
    ASSERT_EQ(Generator.Vertices().size(), 4u * 37);
    EXPECT_EQ(Corner(1, 0) - Corner(1, 3), Vector3(0, 20));
    EXPECT_EQ(Corner(1, 1) - Corner(1, 3), Vector3(20, 20));
    EXPECT_EQ(Corner(1, 2) - Corner(1, 3), Vector3(20, 0));
    EXPECT_EQ(Corner(1, 3).y, Generator.Lines()[0].Baseline);
    for (int unit = 2; unit < 35; ++unit)
        for (int corner = 0; corner < 4; ++corner)
            EXPECT_EQ(Corner(unit, corner), Corner(1, 2)) << "on the baseline, behind the picture";
    EXPECT_TRUE(Draws(35));
    EXPECT_EQ(Corner(35, 3).x, Corner(1, 2).x);

    // Blanks, line breaks and both code units of a character beyond 16 bits have four vertices, too.
    EXPECT_EQ(Shown("a \n\xF0\xA0\x80\x80"
                    "b\t"),
              "a\uFFFDb");
    EXPECT_EQ(Generator.Vertices().size(), 4u * 8);
}

// From the height of a unit's top left corner alone, one can tell whether it belongs to a later
// line: it is below the bottom of the current line exactly when the unit comes after that line.
// This has to hold at spacing 0.1 too, and for blanks, empty lines, tags and mixed sizes.
TEST_F(TextGenerator_, CornersTellLinesApart) {
    Settings.Extents = {200, 4000};
    Settings.Downwards = VerticalOverflow::Overflow;
    const std::string text =
        "Jagged fjords, 你好世界 <size=40>BIG fyj</size> small <i>f</i>\n\n \n<size=9>tiny</size> and "
        "<quad name=icon size=50 width=2 /> g\nÅÇ";
    for (const float spacing : {0.1f, 1.0f, 2.0f})
        for (const float scale : {1.0f, 0.7676f, 1.44f}) {
            SCOPED_TRACE(testing::Message() << "spacing " << spacing << ", scale " << scale);
            Settings.LineSpacing = spacing;
            Settings.Scale = scale;
            Generate(text);
            ASSERT_GE(Generator.LineCount(), 7);
            for (int line = 0; line < Generator.LineCount(); ++line) {
                const int start = Generator.Lines()[line].Start;
                const float bottom = Corner(start, 3).y;
                const int next = line + 1 < Generator.LineCount() ? Generator.Lines()[line + 1].Start : Generator.VisibleCount();
                for (int unit = start; unit < Generator.VisibleCount(); ++unit)
                    ASSERT_EQ(Corner(unit, 0).y < bottom, unit >= next) << "line " << line << ", unit " << unit;
            }
        }
}

TEST_F(TextGenerator_, GlyphsStartWhereTheLastOneEnded) {
    Generate("fjord (j) 你j");
    for (int unit = 0; unit < Generator.VisibleCount(); ++unit) {
        EXPECT_EQ(Corner(unit, 0).x, Generator.CaretPositions()[unit]);
        EXPECT_EQ(Corner(unit, 3).x, Generator.CaretPositions()[unit]);
    }
    // The rectangle is 400 wide and the text starts at its left edge, so with the origin in the
    // middle the first caret is at -400 / 2.
    EXPECT_EQ(Generator.CaretPositions()[0], -200);
    // The text has 12 units, so caret 12 is the one behind the last letter.
    EXPECT_GT(Generator.CaretPositions()[12], Generator.CaretPositions()[11]);
}

// Thai: a vowel and a tone over one letter, then the next letter.
TEST_F(TextGenerator_, MarksStandOnTheLetterBeforeThem) {
    Generate("ที่ก");
    const auto carets = Generator.CaretPositions();
    EXPECT_GT(carets[1], carets[0]);
    // Both marks have no width of their own: the carets behind them stay where the letter ended.
    EXPECT_EQ(carets[3], carets[1]);
    for (const int mark : {1, 2}) {
        EXPECT_TRUE(Draws(mark));
        EXPECT_GE(Corner(mark, 0).x, carets[0]);
        EXPECT_LT(Corner(mark, 0).x, carets[1]);
    }
    EXPECT_EQ(Corner(3, 0).x, carets[1]);

    Settings.FontSize = 32;
    Settings.Style = FontStyle::Bold;
    Generate("กี้");
    EXPECT_GT(Corner(2, 0).y, Corner(0, 0).y) << "higher than letters are, and whole";
}

TEST_F(TextGenerator_, PricesHaveTheSignsOfTheirCurrencies) {
    // The loop also meets the terminating zero of the literal, which the condition lets pass.
    for (const char32_t sign : U"€£¥₩₽₹฿")
        EXPECT_TRUE(!sign || Font::Default()->HasGlyph(sign)) << static_cast<unsigned>(sign);
}

// For some of these letters, the default font has only an empty glyph, and another font has to draw them.
TEST_F(TextGenerator_, NoLetterOfANameIsMissing) {
    for (const char* text : {"Țuțea", "Əli", "GROẞ", "nǐhǎo", "ქართული", "Հայերեն", "20℃", "ⅣⅤⅩ"}) {
        EXPECT_EQ(Shown(text), text);
        // NextCharacter() moves byte on to the next character, so the loop has no step of its own.
        for (std::size_t byte = 0; byte < std::strlen(text);)
            EXPECT_TRUE(Font::Default()->HasGlyph(Utf16::NextCharacter(text, byte))) << text << " " << byte;
    }
}

TEST_F(TextGenerator_, QuotesAreWideInChineseOnly) {
    const std::pair<const char*, const char*> cases[] = {
        {"don’t", "dont"}, {"say “yes", "say yes"}, {"yes”, he", "yes, he"}, {"„Ja“ 2", "„Ja 2"}, {"‘", ""}, {"<b>x</b>’", "<b>x</b>"}};
    // Leaving out the quote gives its width. A wide one would take the full font size of 20, well
    // above 12.
    for (const auto& [text, without] : cases)
        EXPECT_LT(TextGenerator::PreferredWidth(text, Settings) - TextGenerator::PreferredWidth(without, Settings), 12) << text;
    // Next to Chinese, each of the 7 characters, quotes and dots included, is one em wide.
    EXPECT_EQ(TextGenerator::PreferredWidth("说“你好”……", Settings), 7 * 20);
}

TEST_F(TextGenerator_, ThaiMarksMakeWayForEachOther) {
    // The place of a unit's glyph in the picture stands for its shape: different places mean that
    // another variant of the mark or letter was chosen.
    const auto looks = [this](const char* text, int unit) {
        Generate(text);
        return std::pair(Generator.Vertices()[4 * unit].Uv[0].x, Generator.Vertices()[4 * unit].Uv[0].y);
    };
    const auto low = looks("ก้", 1), high = looks("กี้", 2);
    EXPECT_NE(low, high);
    EXPECT_EQ(looks("น้ำ", 1), high) << "on the ring of the vowel behind it";
    EXPECT_NE(looks("ป้", 1), low) << "beside the letter's long stroke";
    EXPECT_NE(looks("ปี", 1), looks("กี", 1));
    EXPECT_NE(looks("ญุ", 0), looks("ญา", 0)) << "without its foot";

    Generate("กำ");
    // An exception to glyphs starting at their caret: this vowel reaches back over the letter
    // before it.
    EXPECT_LT(Corner(1, 0).x, Generator.CaretPositions()[1]) << "the ring stands on the letter";
}

TEST_F(TextGenerator_, KoreanLinesBreakBetweenWords) {
    // The line has room up to the first syllable of the last word. That word moves down whole,
    // while the text without blanks has to break inside.
    Settings.Extents.x = TextGenerator::PreferredWidth("찾은 것도 함", Settings);
    EXPECT_THAT(Lines("찾은 것도 함께"), ElementsAre("찾은 것도 ", "함께"));
    EXPECT_THAT(Lines("찾은것도함께넣어"), ElementsAre("찾은것도함", "께넣어")) << "when there is no other way";
    Settings.Extents.x = TextGenerator::PreferredWidth("반가워요", Settings);
    // The mark must not begin a line, so it takes the last syllable along.
    EXPECT_THAT(Lines("반가워요!"), ElementsAre("반가워", "요!"));
}

TEST_F(TextGenerator_, ThaiLinesBreakBetweenWordsOrAtLeastSyllables) {
    // The first two words don't fit on one line together, so the line breaks at the zero-width
    // space between them.
    Settings.Extents.x = TextGenerator::PreferredWidth("ดูพระอาทิต", Settings);
    EXPECT_THAT(Lines("ดู\u200Bพระอาทิตย์\u200Bตก"), ElementsAre("ดู\u200B", "พระอาทิตย์\u200B", "ตก"));
    // One pixel less than both syllables need. The break falls before the second consonant, not
    // between it and its vowel.
    Settings.Extents.x = TextGenerator::PreferredWidth("กากา", Settings) - 1;
    EXPECT_THAT(Lines("กากา"), ElementsAre("กา", "กา"));
    EXPECT_THAT(Lines("กาาาา"), ElementsAre("กาาา", "า")) << "when there is no other way";
}

TEST_F(TextGenerator_, WhatIsNoCorrectTagIsText) {
    // Each pair holds a text and the units of it that draw something. Blanks are therefore absent
    // on the right, and a correct quad tag appears as the "<" that carries its picture. Of crossed
    // tags, the pair that closes first counts and the other is text.
    const std::pair<const char*, const char*> cases[] = {
        {"<b>x</b>", "x"},
        {"<B><I>x</i></B>", "x"},
        {"<color=#ff8800>x</color><color=#FF880080>y</color><color=Red>z</color>", "xyz"},
        {"<size=30>x</size>", "x"},
        {"<b>x", "<b>x"},
        {"x</b>", "x</b>"},
        {"<b><i>x</b></i>", "<i>x</i>"},
        {"<b=1>x</b>", "<b=1>x</b>"},
        {"<color=#ff88>x</color>", "<color=#ff88>x</color>"},
        {"<color=nice>x</color>", "<color=nice>x</color>"},
        {"<size=>x</size>", "<size=>x</size>"},
        {"<u>x</u>", "<u>x</u>"},
        {"1<2<b>3</b>", "1<23"},
        {"<<b>b</b>>", "<b>"},
        {"<quad name=a size=20% width=50% />x", "<x"},
        {"<quad name=a size=.5 width=1.5 />x", "<x"},
        {"<quad name=a size=２０ width=１ />x", "<x"},
        {"<quad name=a size=20 width=1/>x", "<quadname=asize=20width=1/>x"},
        {"<quad name=a size=2. width=1 />x", "<quadname=asize=2.width=1/>x"},
        {"<quad name=bad <b>x</b><quad name=a size=20 width=1 />x", "<x"},  // the name reaches up to " size="
        {"<quad name= size=1 width=1 /> size=9 width=1 />x", "<x"},
    };
    for (const auto& [text, shown] : cases)
        EXPECT_EQ(Shown(text), shown) << text;

    Settings.RichText = false;
    EXPECT_EQ(Shown("<b>x</b>"), "<b>x</b>");
}

TEST_F(TextGenerator_, MarkupChangesSizeAndColor) {
    Settings.TextColor = {1, 1, 1, 0.5f};
    Generate("a<color=#ff880040>b</color><color=#ff8800>c</color>d<size=40>a</size><quad name=n size=50% width=150% />");
    const auto color = [this](int unit) { return Generator.Vertices()[4 * unit].Color; };
    // The text's own alpha of 0.5 becomes 128. A color tag replaces the color along with its
    // alpha: 0x40 stays 64 instead of being halved, and six digits mean 255.
    EXPECT_EQ(color(0), Color32(255, 255, 255, 128));
    EXPECT_EQ(color(18), Color32(255, 136, 0, 64));
    EXPECT_EQ(color(42), Color32(255, 136, 0, 255));
    EXPECT_EQ(color(51), Color32(255, 255, 255, 128));
    const float small = Corner(0, 0).y - Corner(0, 3).y, large = Corner(61, 0).y - Corner(61, 3).y;
    EXPECT_NEAR(large, 2 * small, 2);
    // The number before the percent sign doesn't count for the size: 50% gives the full 20, not
    // 10. The width is a factor of that: 1.5 * 20 = 30.
    EXPECT_EQ(Corner(69, 1) - Corner(69, 3), Vector3(30, 20)) << "a percentage means the font size; one and a half as wide";
}

TEST_F(TextGenerator_, LinesBreakWhereReadersExpectIt) {
    const float letter = TextGenerator::PreferredWidth("n", Settings), han = TextGenerator::PreferredWidth("好", Settings);
    Settings.Extents.x = 10 * letter;
    EXPECT_THAT(Lines("nnnn nnnn nnnn"), ElementsAre("nnnn nnnn ", "nnnn"));
    // Blanks stay at the end of the line they follow, so the next line begins with a letter.
    EXPECT_THAT(Lines("nnnn     nnnnnnnn"), ElementsAre("nnnn     ", "nnnnnnnn"));
    // A word too long for any line first moves to a new one and is broken there, after 10 letters.
    EXPECT_THAT(Lines("nn nnnnnnnnnnnnnn"), ElementsAre("nn ", "nnnnnnnnnn", "nnnn"));
    // A line break at the end opens another line, which is empty.
    EXPECT_THAT(Lines("nn\nnn\n"), ElementsAre("nn\n", "nn\n", ""));
    // The tag before the word stays on the upper line, although the word itself moves down.
    EXPECT_THAT(Lines("nnnn <b>nnnnnn</b> nn"), ElementsAre("nnnn <b>", "nnnnnn</b> nn"));
    Settings.Extents.x = 5 * han;
    EXPECT_THAT(Lines("好好好好好好好"), ElementsAre("好好好好好", "好好"));
    // Five characters would fit, but the comma must not begin a line, so the character before it
    // goes along.
    EXPECT_THAT(Lines("好好好好好，好"), ElementsAre("好好好好", "好，好"));
    EXPECT_THAT(Lines("好好好<quad name=n size=40 width=1 />好"), ElementsAre("好好好<quad name=n size=40 width=1 />", "好"));
    // There is room for the vowel at the end, but it is written before its consonant and must not
    // be parted from it, so both move down.
    Settings.Extents.x = TextGenerator::PreferredWidth("กรุณาอัพเ", Settings);
    EXPECT_THAT(Lines("กรุณาอัพเดท"), ElementsAre("กรุณาอัพ", "เดท"));
    Settings.Sideways = HorizontalOverflow::Overflow;
    EXPECT_THAT(Lines("好好好好好好好"), ElementsAre("好好好好好好好"));
    Settings.Sideways = HorizontalOverflow::Wrap;
    // Even without any width, a line takes at least one character, and the blank still stays with
    // the letter before it.
    Settings.Extents.x = 0;
    EXPECT_THAT(Lines("ab 好"), ElementsAre("a", "b ", "好"));
}

TEST_F(TextGenerator_, CutsOffWholeLines) {
    const float line = TextGenerator::PreferredHeight("x", Settings);
    // Room for exactly two lines. The third is dropped whole: 2 * 3 = 6 units stay, line breaks
    // included, with 7 * 4 = 28 vertices and 7 carets.
    Settings.Extents.y = TextGenerator::PreferredHeight("x\nx", Settings);
    Generate("ab\ncd\nef");
    EXPECT_EQ(Generator.VisibleCount(), 6);
    EXPECT_EQ(Generator.Vertices().size(), 28u);
    EXPECT_EQ(Generator.LineCount(), 2);
    EXPECT_EQ(Generator.CaretPositions().size(), 7u);
    // When not even the first line fits, the result is like that of an empty text: one line and
    // only the quad of the end.
    Settings.Extents.y = line - 1;
    Generate("ab");
    EXPECT_EQ(Generator.VisibleCount(), 0);
    EXPECT_EQ(Generator.Vertices().size(), 4u);
    EXPECT_EQ(Generator.LineCount(), 1);
    Settings.Downwards = VerticalOverflow::Overflow;
    Generate("ab\ncd\nef");
    EXPECT_EQ(Generator.VisibleCount(), 8);
}

TEST_F(TextGenerator_, ARectangleOfThePreferredSizeShowsEverything) {
    for (const float scale : {1.0f, 0.7676f, 1.44f, 0.33f})
        for (const char* text : {"Hello", "Fjord, 你好，世界！ and more", "<b>bold</b> <size=33>large</size>\nsecond  ", "W"})
            for (const float limit : {1e6f, 90.0f, 41.5f}) {
                SCOPED_TRACE(testing::Message() << text << " at " << scale << " within " << limit);
                Settings.Scale = scale;
                Settings.Extents = {};
                // Preferred sizes come in scaled pixels, but Extents are given before scaling,
                // hence the division. The width must be set before the height is asked for, since
                // the height depends on where lines wrap.
                const float width = std::min(TextGenerator::PreferredWidth(text, Settings) / scale, limit);
                Settings.Extents = {width, 0};
                Settings.Extents.y = TextGenerator::PreferredHeight(text, Settings) / scale;
                Generate(text);
                EXPECT_EQ(Generator.VisibleCount(), static_cast<int>(Utf16::Length(text)));
                if (width < limit)
                    EXPECT_EQ(Generator.LineCount(), 1 + std::ranges::count(std::string_view(text), '\n'));
                // Two scaled pixels less must cost the last line, so the preferred height isn't
                // larger than needed.
                Settings.Extents.y -= 2 / scale;
                Generate(text);
                EXPECT_LT(Generator.VisibleCount(), static_cast<int>(Utf16::Length(text)));
            }
}

TEST_F(TextGenerator_, AlignsToEdgesAndMiddle) {
    Settings.Extents = {200, 100};
    // With the pivot at the lower left corner, positions run from 0 to 200 and from 0 to 100.
    Settings.Pivot = {0, 0};
    const float width = TextGenerator::PreferredWidth("Hello", Settings);
    const float height = TextGenerator::PreferredHeight("Hello", Settings);
    for (int place = 0; place < 9; ++place) {
        SCOPED_TRACE(place);
        Settings.Alignment = static_cast<TextAlignment>(place);
        Generate("Hello");
        // The nine alignments go row by row. Place 5, for example, is column 2 and row 1: x is the
        // full free width, and the top lies half of the free height below 100.
        const float x = static_cast<float>(place % 3) / 2 * (200 - width);
        const float top = 100 - static_cast<float>(place / 3) / 2 * (100 - height);
        EXPECT_NEAR(Corner(0, 0).x, x, 0.5f);
        EXPECT_NEAR(Corner(0, 0).y, top, 0.5f);
        EXPECT_EQ(Corner(0, 3).y, Generator.Lines()[0].Bottom);
    }
}

TEST_F(TextGenerator_, BestFitIsTheLargestSizeThatShowsEverything) {
    Settings.BestFit = true;
    Settings.BestFitMin = 8;
    Settings.BestFitMax = 60;
    Settings.Extents = {200, 60};
    const std::string text = "A text of several words that must fit";
    Generate(text);
    EXPECT_EQ(Generator.VisibleCount(), 37);
    // The chosen size can't be read directly, so the height of the first letter stands for it.
    const float height = Corner(0, 0).y - Corner(0, 3).y;
    Settings.BestFit = false;
    int largest = 0;
    // Finds the expected size by trying each one without best fit; the last that shows all 37
    // units wins.
    for (int size = 8; size <= 60; ++size) {
        Settings.FontSize = size;
        Generate(text);
        if (Generator.VisibleCount() == 37)
            largest = size;
    }
    Settings.FontSize = largest;
    Generate(text);
    EXPECT_EQ(Corner(0, 0).y - Corner(0, 3).y, height);

    // Blanks at the end of the text don't make it smaller, even where they no longer fit on the line.
    Settings.BestFit = true;
    for (Settings.Extents.x = 100; Settings.Extents.x < 300; Settings.Extents.x += 10) {
        Generate(text);
        const float plain = Corner(0, 0).y - Corner(0, 3).y;
        Generate(text + "   ");
        EXPECT_EQ(Corner(0, 0).y - Corner(0, 3).y, plain) << Settings.Extents.x;
    }
}

// Most results aren't looked at: it is enough that each call returns. Vertices() is called each
// time so that its work is covered, too.
TEST_F(TextGenerator_, AbsurdSettingsAndTextsDoNoHarm) {
    const float nan = std::numeric_limits<float>::quiet_NaN(), infinite = std::numeric_limits<float>::infinity();
    for (const float value : {nan, infinite, -infinite, 1e30f, -5.0f, 0.0f}) {
        TextSettings settings = Settings;
        settings.Extents = {value, value};
        Generator.Generate("A text", settings);
        Generator.Vertices();
        settings = Settings;
        settings.Scale = value;
        settings.LineSpacing = value;
        Generator.Generate("A\ntext", settings);
        Generator.Vertices();
    }
    Settings.BestFit = true;
    // With this upper limit, a search that tried size after size would take far too long.
    Settings.BestFitMax = std::numeric_limits<int>::max();
    Settings.LineSpacing = 1e9f;
    Generate("A\ntext\nof\nfar\nlines");
    Generator.Vertices();
    Settings.BestFit = false;
    Settings.LineSpacing = 1;
    Settings.FontSize = 2'000'000'000;
    Generate("Large");
    Generator.Vertices();
    Settings.FontSize = 20;
    Generate("<size=9999>x</size><quad name=a size=99999999999999999999999999999999999999999999999 width=99999999999999 />y");
    Generator.Vertices();
    // None of these three bytes can occur in valid UTF-8.
    Generate("\xFF\xFE\xC0 broken");
    Generator.Vertices();
    // Thousands of unclosed tags must not make the layout slow.
    Settings.Downwards = VerticalOverflow::Overflow;
    std::string hostile;
    for (int i = 0; i < 20'000; ++i)
        hostile += i % 2 ? "<b>" : "<quad name=";
    Generate(hostile + "</i></b>");
    // The text is plain ASCII, so bytes and units are the same: 8 for the closing tags and one for
    // the end make the 9. Overflow keeps lines from being cut, which would lower the count.
    EXPECT_EQ(Generator.Vertices().size(), 4 * (hostile.size() + 9));
}

// Generators share the picture of glyphs. One keeps showing "Hello" while another fills the
// picture with a hundred sizes until it is begun anew. The old picture has to live as long as
// quads refer to it, and to go once the first generator has moved on.
TEST_F(TextGenerator_, ThePictureOfGlyphsMakesRoomWhileOldOnesStay) {
    Generate("Hello");
    Generator.Vertices();
    const Ref<Texture2D> first = Generator.GlyphTexture();
    TextGenerator other;
    int rebuilt = 0;
    Font::TextureRebuilt().Add([&rebuilt](Font*) { ++rebuilt; });
    for (int size = 20; size < 120; ++size) {
        Settings.FontSize = size;
        other.Generate("The quick brown fox jumps over the lazy dog 0123456789 THE QUICK BROWN FOX JUMPS", Settings);
        other.Vertices();
    }
    EXPECT_GE(rebuilt, 5) << "grown four times, then begun anew";
    EXPECT_LE(other.GlyphTexture()->Width(), 2048);
    EXPECT_EQ(Generator.GlyphTexture(), first.Get()) << "still shown";
    Settings.FontSize = 20;
    // Generating again takes the glyphs from the current picture, which releases the old one.
    Generate("Hello");
    for (int unit = 0; unit < 5; ++unit)
        EXPECT_TRUE(Draws(unit));
    EXPECT_FALSE(first) << "nobody shows it any more";
}

TEST(Font_, ADamagedFileIsAnErrorAndNoCrash) {
    ClassInfo::DescribeAll();
    EXPECT_THROW(new Font("no font at all"), FormatError);
    const std::string good = Files::ReadBytes(FontFile);
    EXPECT_THROW(new Font(good.substr(0, 300)), FormatError);

    // The fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(1);
    int opened = 0;
    for (int round = 0; round < 60; ++round) {
        std::string bad = good;
        if (round % 3 == 0)
            bad.resize(random() % bad.size());
        // Damages outlines anywhere in the file and, in every second round, the tables at its front.
        for (int i = 0; i < 200; ++i)
            bad[i % 4 == 0 ? 20 + random() % 700 : random() % bad.size()] = static_cast<char>(random());
        if (round % 2)
            bad.replace(0, 700, good, 0, 700);
        // A FormatError is the only failure allowed, whether it comes from opening the font or
        // from laying out text with it. Other exceptions leave the test and fail it.
        try {
            const Keep<Font> font = new Font(bad);
            TextGenerator generator;
            generator.Generate("Hello 你好，世界 <b>fjord</b>", {.UsedFont = font.Get(), .FontSize = 30, .Extents = {300, 300}});
            generator.Vertices();
            // Reached only when the font opened and its text was laid out completely.
            ++opened;
        } catch (const FormatError&) {
        }
    }
    EXPECT_GT(opened, 5) << "some damage only shows in the shapes";
}
