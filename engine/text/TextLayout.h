#pragma once

#include "engine/math/Color32.h"
#include "engine/text/FontFace.h"
#include "engine/text/TextSettings.h"

#include <cstdint>
#include <limits>
#include <string_view>
#include <vector>

// Splits a text into UTF-16 code units and places these on lines. Lengths are pixels, x from the start of the line.
// Internal to this folder.
class TextLayout {
public:
    enum class Kind : std::uint8_t {
        Nothing,    // markup, or the second half of a surrogate pair
        LineBreak,
        Blank,
        Letter,     // part of a word: lines break between words
        Character,  // such as a Chinese one: lines break before and after it
        Picture,    // Unit::Character is its index in Pictures
    };
    struct Unit {
        std::uint32_t Character : 24;
        Kind What : 8;
        std::uint32_t Look;         // index in Looks
        Font::Face::Glyph* Shape;  // of blanks, letters and characters; else null
    };
    struct Look {
        Font::Face* Face;
        Color32 Color;
    };
    struct Picture {
        float Width, Height;
    };
    struct Line {
        int Start, End;
        float Width = 0;        // without the blanks at which it was wrapped
        float Reach = 0;        // with them: where its last unit ends
        int Ascent = 0, Descent = 0, Gap = 0;
        int Baseline = 0;       // how far below the first line's
    };

    static constexpr float Unlimited = std::numeric_limits<float>::infinity();
    // A control that has its text's preferred size may be smaller by a rounding error.
    static constexpr float Tolerance = 0.02f;

    void Make(std::string_view text, const TextSettings& settings, int fontSize, float width);

    std::vector<Unit> Units;
    std::vector<float> Pens;  // where each unit starts on its line, and where the last one ends
    std::vector<Look> Looks;
    std::vector<Picture> Pictures;
    std::vector<Line> Lines;

    float Width() const;      // of the widest line
    float SeenWidth() const;  // without any blanks at the ends of lines
    int Height(std::size_t lineCount) const;
    int Height() const { return Height(Lines.size()); }
    float AdvanceOf(const Unit& unit) const;  // of a picture or a unit with a Shape

private:
    struct Style;

    void Read(std::string_view text, const TextSettings& settings, int fontSize);
    void AddLook(Style& style, const TextSettings& settings);
    void AddPicture(Unit& unit, const struct MarkupTag& tag, const TextSettings& settings);
    void AddCharacters(std::string_view text, std::size_t byte, std::size_t end, std::uint32_t look);
    void FitThaiMarks();
    void FitSigns();
    void ShowAs(Unit& unit, char32_t shape) const;  // if the font has that
    void Break(float width, float spacing);
    Line MakeLine(int start, float width);
    int FindBreak(int firstShape, int tooFar) const;
    void Add(Line line, float spacing);

    bool m_HasThai = false, m_HasSigns = false;
};
