/*
 * Tests a text that draws emoji in place of codes such as [hi]. The fixture packs a small table of
 * codes, puts a text under the root of the interface and hands it to scripts as notice. Show()
 * sets a text, runs a frame and returns the drawn mesh as quads, whose number, places and kind the
 * tests compare. Tap() sends a finger to such a quad to try links. The table is kept from text to
 * text until EmojiConfigUtils::Clear().
 */
#include "client/ui/text/EmojiText.h"

#include "client/assets/packs/AssetBundleModule.h"
#include "client/ui/panels/UIManager.h"
#include "engine/draw/Camera.h"
#include "engine/input/InputFeed.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "tests/Fuzz.h"
#include "tests/Print.h"
#include "tests/assets/packs/GameWithPacks.h"

#include <array>
#include <cmath>
#include <random>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Numbers may be written as strings, also with an exponent. The last key has no brackets, and a
// test below expects that it isn't taken for a code.
constexpr const char* Table = R"([{"Key": "[hi]", "X": 0.25, "Y": "0.5", "Size": 0.25, "Name": "smile"},
                                  {"Key": "[verylongcode]", "X": "5e-1", "Y": 0, "Size": 0.25}, {"Key": "ha", "X": 0, "Y": 0, "Size": 1}])";

class EmojiText_ : public GameWithPacks {
protected:
    explicit EmojiText_(const std::string& table = Table) : GameWithPacks({{"lua/Config/ui/UIEmojiConfig.json.bytes", table}}) {
        SceneObject* const object = SceneObject::Create("Notice");
        object->SetParent(&UIManager::GetInst()->GetSceneObject(), false);
        RectTransform::OfOrMake(*object).SetSizeDelta({400, 200});
        Notice = object->AddComponent<EmojiText>();
        Notice->SetFontSize(20);
        Notice->SetMaterial(new Material(Shader::Find("UI/Emoji")));
        State->Globals().Set("notice", Notice.Get());
    }

    struct Quad {
        float Left, Right, Bottom, Top;
        bool IsEmoji;
    };
    // Shows the text. Returns the quads of its glyphs and emoji, from left to right on each line.
    std::vector<Quad> Show(const std::string& text) {
        Notice->SetText(text);
        Loop.Run();
        return Quads();
    }
    // A quad has four vertices, of which the first and third are opposite corners. Quads without
    // width are left out, so blanks don't count. An emoji is told by its second texture
    // coordinates: they aren't zero even for one at the texture's origin, as they lie a 64th of
    // its size further in.
    std::vector<Quad> Quads() {
        std::vector<Quad> quads;
        const std::vector<Vertex>& corners = Notice->Drawn()->Vertices();
        for (std::size_t i = 0; i < corners.size(); i += 4) {
            const auto [x, right] = std::minmax(corners[i].Position.x, corners[i + 2].Position.x);
            const auto [y, top] = std::minmax(corners[i].Position.y, corners[i + 2].Position.y);
            if (right > x)
                quads.push_back({x, right, y, top, corners[i].Uv[1] != Vector2()});
        }
        return quads;
    }
    // Returns the widths of the glyphs when emoji codes are shown as text.
    std::vector<float> WidthsOf(const std::string& text) {
        // Codes are drawn as glyphs while rich text is off. It is on again when this returns,
        // whatever it was before.
        Notice->SetRichText(false);
        std::vector<float> widths;
        for (const Quad& quad : Show(text))
            widths.push_back(quad.Right - quad.Left);
        Notice->SetRichText(true);
        return widths;
    }
    // The place is in the units of the text's own rectangle and is turned into a pixel of the
    // screen. Finger down and finger up get a frame each.
    void Tap(Vector2 place) {
        const Vector3 pixel = UIManager::GetInst()->UICamera()->WorldToScreenPoint(Notice->GetRectTransform().TransformPoint(place));
        InputFeed::FingerDown(1, {pixel.x, pixel.y});
        Loop.Run();
        InputFeed::FingerUp(1);
        Loop.Run();
    }
    static Vector2 MiddleOf(const Quad& quad) { return {(quad.Left + quad.Right) / 2, (quad.Bottom + quad.Top) / 2}; }

    Ref<EmojiText> Notice;
};

// The size in the second row is no number. The third row is well formed but stands behind it, so
// only [a] counts.
struct BadEmojiTable : EmojiText_ {
    BadEmojiTable()
        : EmojiText_(R"([{"Key": "[a]", "X": 0, "Y": 0, "Size": 1}, {"Key": "[b]", "X": 0, "Y": 0, "Size": "big"},
                                     {"Key": "[c]", "X": 0, "Y": 0, "Size": 1}])") {}
};

}  // namespace

TEST_F(EmojiText_, TheTableIsReadOnceUntilItIsCleared) {
    const auto& index = EmojiConfigUtils::EmojiIndex();
    ASSERT_EQ(index.size(), 3u);
    const EmojiInfo& emoji = index.at("[verylongcode]");
    EXPECT_EQ(std::vector({emoji.x, emoji.y, emoji.size}), std::vector({0.5f, 0.0f, 0.25f}));
    EXPECT_EQ(index.at("[hi]").y, 0.5f);
    EXPECT_EQ(index.at("[hi]").len, 0);
    // The packs go, but the index stays the same object with its three entries. Only after Clear()
    // is the table looked for again.
    Packs().AssetBundleModuleReset();
    EXPECT_EQ(&EmojiConfigUtils::EmojiIndex(), &index);
    EXPECT_EQ(index.size(), 3u);
    EmojiConfigUtils::Clear();
    EXPECT_THAT(EmojiConfigUtils::EmojiIndex(), IsEmpty()) << "there are no packs any more";
}

TEST_F(BadEmojiTable, ItsFaultIsToldOnceAndTheRowsBeforeItCount) {
    Show("[a][b][c]");
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("\"big\" is no number")));
    // [a] is one emoji, and [b] and [c] are three glyphs each: 1 + 3 + 3 = 7. The blank makes this
    // a new text, yet the error isn't told again.
    EXPECT_EQ(Show("[a][b][c] ").size(), 7u);
    EXPECT_THAT(Errors(), IsEmpty());
    EmojiConfigUtils::Clear();
    EXPECT_EQ(EmojiConfigUtils::EmojiIndex().size(), 1u);
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("ui/UIEmojiConfig can't be read behind its row 1")));
}

TEST_F(EmojiText_, AnEmojiStandsForItsCodeAndWhatFollowsMovesUp) {
    const std::vector<float> widths = WidthsOf("ab[hi]c[hi]d");
    const auto quads = Show("ab[hi]c[hi]d");
    ASSERT_EQ(quads.size(), 6u);
    float x = quads[0].Left;
    // The widths are numbered by the characters of the text with its codes: a and b are 0 and 1,
    // [hi] is 2 to 5, c is 6 and d is 11. The 0 of an emoji is a filler: the loop expects it to be
    // as wide as the first glyph's quad is high.
    const std::vector<std::pair<bool, float>> expected{
        {false, widths[0]}, {false, widths[1]}, {true, 0}, {false, widths[6]}, {true, 0}, {false, widths[11]}};
    for (std::size_t i = 0; i < quads.size(); ++i) {
        EXPECT_EQ(quads[i].IsEmoji, expected[i].first) << i;
        EXPECT_NEAR(quads[i].Left, x, 0.01f) << i;
        const float width = expected[i].first ? quads[0].Top - quads[0].Bottom : expected[i].second;
        EXPECT_NEAR(quads[i].Right - quads[i].Left, width, 0.01f) << i;
        x += width;
    }

    // The texture coordinates are the emoji's square in the texture, less a 64th on each side. The first corner is the lower left one.
    const std::vector<Vertex>& corners = Notice->Drawn()->Vertices();
    // The inset is 0.25 / 64 = 0.0039, so the emoji goes from 0.2539 to 0.4961 across. Its
    // vertices start at 8, behind four each for a and b.
    const float inset = 0.25f / 64;
    EXPECT_EQ(corners[8].Uv[1], Vector2(0.25f + inset, 0.5f + inset));
    EXPECT_EQ(corners[10].Uv[1], Vector2(0.5f - inset, 0.75f - inset));
    EXPECT_LT(corners[8].Position.x, corners[10].Position.x);
    EXPECT_LT(corners[8].Position.y, corners[10].Position.y);

    EXPECT_EQ(Run("return notice.preferredWidth == notice.PreferredWidth"), "True");
    const float width = Notice->PreferredWidth();
    Notice->SetRichText(false);
    EXPECT_EQ(Notice->PreferredWidth(), width) << "that of the codes";
}

TEST_F(EmojiText_, DrawsCodesThatAreNoneAsText) {
    // The blank has no width, so 4 + 2 + 4 + 4 + 3 = 17 glyphs are left. Case, blanks and the
    // closing bracket matter, and ha stays text although the table has it.
    EXPECT_EQ(Show("[ha]ha[HI][h i][hi").size(), 17u);
    EXPECT_EQ(WidthsOf("[hi]").size(), 4u);
    EXPECT_EQ(Show("[hi]").size(), 1u);
    EXPECT_THAT(Show(""), IsEmpty());
    // If the canvas snaps to pixels, a text that doesn't lie on whole pixels shows the codes instead of emoji.
    Notice->GetCanvas()->SetSnapsToPixels(true);
    Notice->GetRectTransform().SetAnchoredPosition({0.3f, 0});
    EXPECT_EQ(Show("[hi]!").size(), 5u);
}

TEST_F(EmojiText_, ACodeThatIsBrokenLeavesNoGapInTheNextLine) {
    Notice->GetRectTransform().SetSizeDelta({100, 200});
    // The code is far longer than its emoji and runs into the end of the line. The emoji has to
    // stay right behind the sixth a, and the first o has to start at the left edge of the second
    // line.
    const auto quads = Show("aaaaaa[verylongcode]oo");
    ASSERT_EQ(quads.size(), 9u);
    EXPECT_TRUE(quads[6].IsEmoji);
    EXPECT_EQ(quads[6].Left, quads[5].Right);
    EXPECT_LT(quads[7].Top, quads[6].Bottom);
    EXPECT_EQ(quads[7].Left, quads[0].Left);
    EXPECT_EQ(quads[8].Left, quads[7].Right);
}

TEST_F(EmojiText_, LinksCanBeTappedBehindEmojiToo) {
    Run("Heard = '' notice.HrefClickAction = function(name) Heard = Heard .. name .. ';' end notice.IsHandleHref = true");
    const auto quads = Show("[hi][hi][hi] <a href=\"shop\">s[hi]p</a>, <a href=b>b</a>");
    ASSERT_EQ(quads.size(), 8u);
    for (std::size_t i = 0; i < quads.size(); ++i) {
        Run("Heard = ''");
        Tap(MiddleOf(quads[i]));
        // Quads 3 to 5 are s, the emoji and p of the first link, 6 is the comma and 7 the b of the
        // second link. The quotes around shop remain part of the name.
        EXPECT_EQ(Run("return Heard"), i < 3 || i == 6 ? "" : i < 6 ? "\"shop\";" : "b;") << i;
    }

    // A link that goes on in the next line can be tapped in both.
    Notice->GetRectTransform().SetSizeDelta({100, 200});
    const auto lines = Show("aaaaaa <a href=on>long way</a>");
    Run("Heard = ''");
    // Blanks have no quad here, so 6 to 9 are the word "long" and 10 to 12 the word "way" in the
    // next line.
    Tap(MiddleOf(lines[7]));
    Tap(MiddleOf(lines[11]));
    EXPECT_EQ(Run("return Heard"), "on;on;");

    // The callback may change the text, and remove itself.
    Run("notice.HrefClickAction = function(name) notice.Text = name notice.HrefClickAction = nil end");
    Tap(MiddleOf(lines[11]));
    EXPECT_EQ(Notice->GetText(), "on");
    Tap(MiddleOf(lines[11]));
    EXPECT_THAT(Errors(), IsEmpty());
    EXPECT_NE(Run("notice.HrefClickAction = 5 return 'done'"), "done");
}

TEST_F(EmojiText_, WithoutLinksFingersReachWhatIsBehindIt) {
    Run("Heard = '' notice.HrefClickAction = function(name) Heard = Heard .. name end notice.IsHandleHref = true");
    const auto quads = Show("<a href=b>b</a>");
    ASSERT_EQ(quads.size(), 1u);
    auto* const cover =
        SceneObject::Copy(&Notice->GetSceneObject(), &UIManager::GetInst()->GetSceneObject().GetTransform())->GetComponent<EmojiText>();
    for (const bool handles : {false, true}) {
        cover->IsHandleHref = handles;
        cover->SetText(handles ? "over it" : "<a href=c>b</a>");
        Loop.Run();
        // Vertices are counted directly, so blanks are included: the tag with its text has 15
        // characters, and "over it" has 7.
        EXPECT_EQ(cover->Drawn()->Vertices().size() / 4, handles ? 7u : 15u) << "tags are text then";
        Tap(MiddleOf(quads[0]));
        // Heard isn't emptied between the rounds. The first tap goes through the cover, which
        // doesn't handle links, and adds a b. In the second round the cover handles them, and the
        // tap adds nothing although there is no link on it.
        EXPECT_EQ(Run("return Heard"), "b");
    }
}

TEST_F(EmojiText_, BearsAnyText) {
    std::mt19937 random(static_cast<unsigned>(FuzzSetting("OMNI_FUZZ_SEED", 1)));
    // The remainder is taken by hand. A distribution of the standard library may give other
    // numbers with another library, and a seed would then not repeat its texts.
    const auto below = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    // [hi] and </a> are listed twice and so come twice as often. Tags may stay open, or be closed
    // without a start.
    static const std::array<std::string, 16> pieces{
        "[hi]",
        "[hi]",
        "[verylongcode]",
        "[",
        "]",
        "<a href=x>",
        "</a>",
        "</a>",
        "word ",
        " ",
        "\n",
        "火",
        "\xF0\x9F\x98\x80",
        "<size=40>",
        "</size>",
        "<quad name=x size=20 width=1 />"};
    Run("notice.HrefClickAction = function(name) notice.Text = name end");
    int emoji = 0;
    for (int round = FuzzSetting("OMNI_FUZZ_ROUNDS", 2000); round > 0; --round) {
        Notice->IsHandleHref = below(3) != 0;
        Notice->SetAlignment(static_cast<TextAlignment>(below(9)));
        Notice->SetDownwards(static_cast<VerticalOverflow>(below(2)));
        Notice->GetRectTransform().SetSizeDelta({static_cast<float>(below(200)), static_cast<float>(below(100))});
        std::string text;
        for (int count = below(20); count > 0; --count)
            text += pieces[below(pieces.size())];
        for (const Quad& quad : Show(text)) {
            ASSERT_TRUE(std::isfinite(quad.Left) && std::isfinite(quad.Right)) << text;
            emoji += quad.IsEmoji;
        }
        if (below(4) == 0)
            Tap({static_cast<float>(below(200) - 100), static_cast<float>(below(100) - 50)});
    }
    // Makes sure that the rounds have drawn emoji and not just plain text.
    EXPECT_GT(emoji, 100);
    EXPECT_THAT(Errors(), IsEmpty());
}
