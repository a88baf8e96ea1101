/*
 * Finds picture tags in two passes over the bytes of a text. The first collects the correct
 * endings, from " size=" to " />", with the two numbers in them. The second goes through the
 * openings and pairs them with the first ending that leaves a name of at least one byte. The small
 * readers share a position, which they move only past what they accept.
 */
#include "engine/text/PictureTag.h"

#include "engine/base/Pattern.h"
#include "engine/base/Text.h"
#include "engine/base/Utf16.h"

#include <optional>

namespace {

// Returns the length of the digit at this place in bytes, or 0 if there is none. Digits of all writing systems count.
std::size_t DigitAt(std::string_view text, std::size_t at) {
    // ASCII is decided without the pattern; the comparison itself gives the length, 1 or 0.
    if (at >= text.size() || static_cast<unsigned char>(text[at]) < 0x80)
        return at < text.size() && text[at] >= '0' && text[at] <= '9';
    static const Pattern digit("^\\d$");
    std::size_t end = at;
    Utf16::NextCharacter(text, end);
    return digit.IsIn(text.substr(at, end - at)) ? end - at : 0;
}

void SkipDigits(std::string_view text, std::size_t& at) {
    while (const std::size_t length = DigitAt(text, at))
        at += length;
}

// Digits with an optional point among them or before them, and an optional percent sign.
struct Number {
    float Value = 0;
    bool IsPercent = false;
};
std::optional<Number> ReadNumber(std::string_view text, std::size_t& at) {
    const std::size_t start = at;
    SkipDigits(text, at);
    // A point counts only with a digit behind it: ".5" is read whole, but of "5." only the 5, and
    // the tag then fails at the point.
    if (at < text.size() && text[at] == '.' && DigitAt(text, at + 1))
        SkipDigits(text, ++at);
    if (at == start)
        return {};
    const auto value = ParseNumber(text.substr(start, at - start));
    const bool isPercent = at < text.size() && text[at] == '%';
    at += isPercent;
    // Digits that ParseNumber rejects count as 100%, which FindPictures turns into the font size
    // or a width of 1.
    return value ? Number{static_cast<float>(*value), isPercent} : Number{100, true};
}

bool Skip(std::string_view text, std::size_t& at, std::string_view what) {
    if (text.substr(at, what.size()) != what)
        return false;
    at += what.size();
    return true;
}

}  // namespace

std::vector<PictureTag> FindPictures(std::string_view text) {
    constexpr std::string_view Head = "<quad name=", Tail = " size=";
    if (text.find(Head) == text.npos)
        return {};
    std::vector<PictureTag> ends;
    for (std::size_t start = text.find(Tail); start != text.npos; start = text.find(Tail, start + 1)) {
        std::size_t at = start + Tail.size();
        const auto size = ReadNumber(text, at);
        if (!size || !Skip(text, at, " width="))
            continue;
        const auto width = ReadNumber(text, at);
        if (!width || !Skip(text, at, " />"))
            continue;
        // Any percentage as the size, even 50%, means the font size, while a width of 50% becomes
        // 0.5.
        ends.push_back({.Start = start,
                        .End = at,
                        .Size = size->IsPercent ? -1 : size->Value,
                        .Width = width->IsPercent ? width->Value / 100 : width->Value});
    }
    std::vector<PictureTag> pictures;
    auto end = ends.begin();
    for (std::size_t start = text.find(Head); start != text.npos; start = text.find(Head, end->End), ++end) {
        const std::size_t name = start + Head.size();
        // Passes over endings before this opening, and one directly at the name, which would leave
        // it empty. Both passes run forwards, so no later opening needs them.
        while (end != ends.end() && end->Start <= name)
            ++end;
        if (end == ends.end())
            break;
        pictures.push_back(*end);
        pictures.back().Name = text.substr(name, end->Start - name);
        pictures.back().Start = start;
    }
    return pictures;
}
