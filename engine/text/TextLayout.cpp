/*
 * Turns a text into units, one for each UTF-16 code unit, and then packs these into lines. Read
 * cuts the text at its markup, gives units their glyphs and finally swaps some signs for better
 * fitting shapes. Break then measures those glyphs, so it has to run after all swaps. It calls
 * MakeLine and FindBreak to end each line and Add to set its height and baseline. Units, Pens,
 * Looks, Pictures and Lines are shared by all steps and made afresh by each Make.
 */
#include "engine/text/TextLayout.h"

#include "engine/base/Utf16.h"
#include "engine/math/Math.h"
#include "engine/text/NarrowSigns.h"
#include "engine/text/TextMarkup.h"
#include "engine/text/ThaiShapes.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace {

using Kind = TextLayout::Kind;

bool IsIn(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

// Yields only Blank, Letter or Character: line breaks, markup and pictures get their kind
// elsewhere. A no-break space, U+00A0, counts as a letter, so no line is wrapped at it, while
// U+200B is a blank and allows a break without taking a visible place.
Kind KindOf(char32_t c) {
    if (c < 0x1100)
        return c == ' ' || c == '\t' ? Kind::Blank : Kind::Letter;
    if (c == 0x3000 || IsIn(c, 0x2000, 0x200B))
        return Kind::Blank;
    // Korean syllables aren't among these: Korean has words, with blanks between them.
    const bool standsAlone = IsIn(c, 0x2E80, 0x9FFF) || IsIn(c, 0xF900, 0xFAFF) || IsIn(c, 0xFE30, 0xFE4F) || IsIn(c, 0xFF00, 0xFFEF) ||
                             IsIn(c, 0x1F300, 0x1FAFF) || IsIn(c, 0x20000, 0x3FFFF);
    return standsAlone ? Kind::Character : Kind::Letter;
}

// Chinese and Japanese lines neither begin with closing punctuation nor end with opening punctuation.
bool BelongsToPrevious(char32_t c) {
    static const std::u32string closing = U"!%),.:;?]}·’”…‰、。〉》」』】〕〗〞ー々！％），．：；？］｝～";
    return closing.find(c) != closing.npos;
}
// The last range covers the shapes that FitThaiMarks puts in, since it has changed the units
// before lines are broken.
bool BelongsToThaiLetter(char32_t c) { return IsIn(c, U'ะ', U'ฺ') || IsIn(c, U'ๅ', U'๎') || IsIn(c, ThaiShapes::First, ThaiShapes::Last); }
bool BelongsToNext(char32_t c) {
    static const std::u32string opening = U"$([{‘“〈《「『【〔〖〝＄（［｛￥";
    return opening.find(c) != opening.npos;
}

// Pictures have to be sorted out first, because their Character is an index and no code point. Two
// letters never part here; a Chinese character parts from its neighbor unless punctuation holds
// them together.
bool CanBreakBetween(const TextLayout::Unit& a, const TextLayout::Unit& b) {
    if (a.What == Kind::Blank || a.What == Kind::Picture || b.What == Kind::Picture)
        return true;
    return (a.What == Kind::Character || b.What == Kind::Character) && !BelongsToPrevious(b.Character) && !BelongsToNext(a.Character);
}

// Whether a word that is longer than a line can be broken between these characters: not before a Thai vowel or mark that
// belongs to the letter before it, nor between a Korean syllable and its punctuation.
bool CanPart(char32_t a, char32_t b) {
    const bool isKorean = IsIn(a, 0xAC00, 0xD7A3) || IsIn(b, 0xAC00, 0xD7A3);
    return !BelongsToThaiLetter(b) && !(isKorean && (BelongsToPrevious(b) || BelongsToNext(a)));
}

}  // namespace

// An Unlimited width stays infinite when Tolerance is added, so only line breaks end lines then.
void TextLayout::Make(std::string_view text, const TextSettings& settings, int fontSize, float width) {
    Read(text, settings, fontSize);
    Break(width + Tolerance, settings.LineSpacing);
}

// Units

// What markup changes.
struct TextLayout::Style {
    // Before scaling; AddLook multiplies it by the settings' Scale.
    float Size;
    bool Bold, Italic;
    Color32 Color;
    std::uint32_t Look = 0;
};

// Markup gets units too, so that an index in Units is also an index in the UTF-16 text: "<b>a</b>"
// makes eight units, of which only the fourth is a letter.
void TextLayout::Read(std::string_view text, const TextSettings& settings, int fontSize) {
    Units.clear();
    m_HasThai = m_HasSigns = false;
    Looks.clear();
    Pictures.clear();
    // UTF-8 never has fewer bytes than the same text has UTF-16 units, so this is enough.
    Units.reserve(text.size());
    const int code = static_cast<int>(settings.Style);
    Style style{static_cast<float>(fontSize), (code & 1) != 0, (code & 2) != 0, settings.TextColor};
    // The look of the plain text is always number 0, which Add relies on for an empty text.
    AddLook(style, settings);
    std::vector<Style> outer;

    std::size_t byte = 0;
    for (const MarkupTag& tag : settings.RichText ? FindMarkup(text) : std::vector<MarkupTag>()) {
        AddCharacters(text, byte, tag.Start, style.Look);
        byte = tag.End;
        const std::size_t place = Units.size();
        Units.resize(place + Utf16::Length(text.substr(tag.Start, tag.End - tag.Start)), {0, Kind::Nothing, style.Look, nullptr});
        if (tag.Kind == MarkupTag::What::Picture) {
            AddPicture(Units[place], tag, settings);
        } else if (tag.IsEnd) {
            // FindMarkup returns properly nested tags only, so there is a style to go back to. It
            // brings its old Look along, and no new one is made.
            style = outer.back();
            outer.pop_back();
        } else {
            outer.push_back(style);
            switch (tag.Kind) {
            case MarkupTag::What::Bold: style.Bold = true; break;
            case MarkupTag::What::Italic: style.Italic = true; break;
            case MarkupTag::What::Size: style.Size = tag.Size; break;
            case MarkupTag::What::Color: style.Color = tag.Color; break;
            case MarkupTag::What::Picture: break;
            }
            AddLook(style, settings);
        }
    }
    AddCharacters(text, byte, text.size(), style.Look);
    if (m_HasThai)
        FitThaiMarks();
    if (m_HasSigns)
        FitSigns();
}

// Shows quotation marks and ellipses in their narrow form, except next to Chinese characters. For an opening mark, the
// next visible unit that is no such sign decides; for the others, the previous one.
void TextLayout::FitSigns() {
    // Kept from the first pass to the second: after going backwards, it tells about the first such
    // unit of the text. An ellipsis at the very start is therefore judged by what follows it.
    bool isChinese = false;  // of the last visible unit that is no such sign
    const auto fit = [&](auto unit, auto end, std::u32string_view signs) {
        for (; unit != end; ++unit) {
            const std::size_t sign = unit->What == Kind::Letter ? NarrowSigns::Signs.find(unit->Character) : std::u32string_view::npos;
            if (sign == std::u32string_view::npos)
                isChinese = unit->What > Kind::Blank ? unit->What == Kind::Character : isChinese;
            else if (!isChinese && signs.find(unit->Character) != signs.npos)
                ShowAs(*unit, NarrowSigns::First + static_cast<char32_t>(sign));
        }
    };
    fit(Units.rbegin(), Units.rend(), U"‘‚“");
    fit(Units.begin(), Units.end(), U"’”…");
}

// Character and Shape change together, while What stays. As the new glyph may have another
// advance, this is of use only before Break.
void TextLayout::ShowAs(Unit& unit, char32_t shape) const {
    Font::Face& face = *Looks[unit.Look].Face;
    if (shape == unit.Character || !face.Has(shape))
        return;
    unit.Character = shape;
    unit.Shape = &face.Measure(shape);
}

// Adds an entry for each opening tag, even if an equal one exists, and notes its index in the
// style.
void TextLayout::AddLook(Style& style, const TextSettings& settings) {
    const int code = (style.Bold ? 1 : 0) + (style.Italic ? 2 : 0);
    style.Look = static_cast<std::uint32_t>(Looks.size());
    Looks.push_back({&settings.UsedFont->GetFace(style.Size * settings.Scale, static_cast<FontStyle>(code)), style.Color});
}

// Only the first unit of the tag becomes the picture; the others stay Nothing and take no room.
// With size=20, width=1.5 and a Scale of 2, it is 40 pixels high and 60 wide. The limit keeps
// absurd sizes within what can be rounded to an int.
void TextLayout::AddPicture(Unit& unit, const MarkupTag& tag, const TextSettings& settings) {
    const float height = (tag.Size < 0 ? static_cast<float>(settings.FontSize) : tag.Size) * settings.Scale;
    unit.What = Kind::Picture;
    unit.Character = static_cast<std::uint32_t>(Pictures.size());
    Pictures.push_back({std::min(height * tag.Width, 1e5f), std::min(height, 1e5f)});
}

void TextLayout::AddCharacters(std::string_view text, std::size_t byte, std::size_t end, std::uint32_t look) {
    Font::Face& face = *Looks[look].Face;
    while (byte < end) {
        const auto first = static_cast<unsigned char>(text[byte]);
        const char32_t character = first < 0x80 ? (++byte, first) : Utf16::NextCharacter(text, byte);
        if (character == '\n') {
            Units.push_back({character, Kind::LineBreak, look, nullptr});
            continue;
        }
        Units.push_back({character, KindOf(character), look, &face.Measure(character)});
        m_HasThai |= IsIn(character, 0xE00, 0xE7F);
        // A coarse test that may also hit other characters; FitSigns looks each one up. It needs
        // the lowest sign first in Signs and the highest last.
        m_HasSigns |= IsIn(character, NarrowSigns::Signs.front(), NarrowSigns::Signs.back());
        // The second half of the surrogate pair, which keeps the indices in step with UTF-16.
        if (character > 0xFFFF)
            Units.push_back({0, Kind::Nothing, look, nullptr});
    }
}

// Pictures are rounded up, so that what follows doesn't overlap them: 14.2 pixels take 15.
float TextLayout::AdvanceOf(const Unit& unit) const {
    return unit.What == Kind::Picture ? std::ceil(Pictures[unit.Character].Width) : static_cast<float>(unit.Shape->Advance);
}

// Lines

void TextLayout::Break(float width, float spacing) {
    const int count = static_cast<int>(Units.size());
    Lines.clear();
    Pens.resize(Units.size() + 1);
    Pens.back() = 0;
    int next = 0;
    // Runs at least once, so an empty text has one line too. Each line takes at least one unit,
    // which makes the loop end.
    do {
        Add(MakeLine(next, width), spacing);
        next = Lines.back().End;
    } while (next < count);
    // A line break at the very end opens one more line, without units, where the caret can stand.
    if (count > 0 && Units.back().What == Kind::LineBreak) {
        Pens.back() = 0;
        Add({count, count}, spacing);
    }
}

// Blanks never make a line too long, they just hang over its end. The first visible unit is
// accepted even if it is wider than the line. With glyphs of 10 pixels and a width of 35, "ab cd"
// fails at c, as 30 + 10 > 35: the line ends before c, with a Width of 20 and a Reach of 30.
TextLayout::Line TextLayout::MakeLine(int start, float width) {
    const int count = static_cast<int>(Units.size());
    int firstShape = -1;
    float pen = 0;
    for (int i = start; i < count; ++i) {
        // Units behind the break get a place on this line as well, which the next call overwrites.
        // The results below must be read from Pens before that.
        Pens[i] = pen;
        const Unit& unit = Units[i];
        if (unit.What == Kind::Nothing)
            continue;
        if (unit.What == Kind::LineBreak)
            return {start, i + 1, pen, pen};
        const float advance = AdvanceOf(unit);
        if (unit.What != Kind::Blank) {
            if (firstShape < 0)
                firstShape = i;
            else if (pen + advance > width) {
                const int end = FindBreak(firstShape, i);
                int last = end;
                // Stops at the first visible unit at the latest, because FindBreak returns a place
                // behind it.
                while (Units[last - 1].What == Kind::Blank || Units[last - 1].What == Kind::Nothing)
                    --last;
                return {start, end, Pens[last], Pens[end]};
            }
        }
        pen += advance;
    }
    Pens[count] = pen;
    return {start, count, pen, pen};
}

// The last place at which the line may end. In a word that is longer than the line, as sentences are in Thai without U+200B between their
// words: before the last vowel that stands ahead of its consonant, where a syllable begins, or else the last place that CanPart allows.
int TextLayout::FindBreak(int firstShape, int tooFar) const {
    // The nearest unit behind i that isn't Nothing. Markup between the two thus stays at the end
    // of the upper line.
    int next = tooFar;
    for (int i = tooFar - 1; i >= firstShape; --i) {
        if (Units[i].What == Kind::Nothing)
            continue;
        // A break is never put before a blank, so a whole run of them stays on the upper line.
        if (Units[next].What != Kind::Blank && CanBreakBetween(Units[i], Units[next]))
            return next;
        next = i;
    }
    for (int i = tooFar; i > firstShape; --i)
        if (Units[i].What == Kind::Letter && IsIn(Units[i].Character, U'เ', U'ไ'))
            return i;
    for (int i = tooFar; i > firstShape; --i)
        if (CanPart(Units[i - 1].Character, Units[i].Character))
            return i;
    // Ends the line here even though nothing allows it, so that Break gets on.
    return tooFar;
}

void TextLayout::Add(Line line, float spacing) {
    const auto grow = [&line](const Font::Face& face) {
        line.Ascent = std::max(line.Ascent, face.Ascent);
        line.Descent = std::max(line.Descent, face.Descent);
        line.Gap = std::max(line.Gap, face.LineGap);
    };
    // With a single look, every unit has the same face, and the check below takes it without a
    // loop.
    if (Looks.size() > 1)
        for (int i = line.Start; i < line.End; ++i)
            if (Units[i].What > Kind::LineBreak)
                grow(*Looks[Units[i].Look].Face);
    // An empty last line takes the face of the line break before it.
    if (line.Ascent == 0)  // the line is empty, or the whole text has one look
        grow(*Looks[Units.empty() ? 0 : Units[std::max(line.End, 1) - 1].Look].Face);
    // Pictures stand on the baseline, so they only add to the ascent.
    if (!Pictures.empty())
        for (int i = line.Start; i < line.End; ++i)
            if (Units[i].What == Kind::Picture)
                line.Ascent = std::max(line.Ascent, Math::CeilToInt(Pictures[Units[i].Character].Height));

    if (!Lines.empty()) {
        // Lines never touch, however close they should be.
        const Line& above = Lines.back();
        const int apart = above.Descent + line.Ascent;
        // Only the larger gap counts. With a descent of 4, an ascent of 12 and gaps of 2 and 3,
        // the baselines are 19 apart at a spacing of 1. At 0.5, the minimum of 17 wins.
        const float wanted = static_cast<float>(apart + std::max(above.Gap, line.Gap)) * spacing;
        constexpr int Lowest = 1'000'000'000;
        line.Baseline = std::min(above.Baseline + std::max(apart + 1, std::min(Math::RoundToInt(wanted), Lowest)), Lowest);
    }
    Lines.push_back(line);
}

// Blanks before a line break or at the end of the text count here, unlike those at which a line
// was wrapped.
float TextLayout::Width() const {
    float widest = 0;
    for (const Line& line : Lines)
        widest = std::max(widest, line.Width);
    return widest;
}

float TextLayout::SeenWidth() const {
    float widest = 0;
    for (const Line& line : Lines) {
        int end = line.End;
        while (end > line.Start && Units[end - 1].What <= Kind::Blank)
            --end;
        // At the line's own end, Pens may already hold the start of the next line, so Width has to
        // serve there.
        widest = std::max(widest, end == line.End ? line.Width : Pens[end]);
    }
    return widest;
}

// From the top of the first line to the bottom of the last one counted, which must exist. An
// ascent of 12, a second baseline at 19 and a descent of 4 make 35 for two lines.
int TextLayout::Height(std::size_t lineCount) const {
    return lineCount == 0 ? 0 : Lines[0].Ascent + Lines[lineCount - 1].Baseline + Lines[lineCount - 1].Descent;
}
