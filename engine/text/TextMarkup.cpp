/*
 * Finds the tags of a rich text in one walk from each < to the next. Pictures are looked up
 * beforehand and taken as they come; ReadTag judges everything else by itself, without knowing its
 * surroundings. FindMarkup then pairs the tags with a stack of those still open. An opening tag
 * counts as bad until its closing tag turns up, and what is still bad at the end is dropped.
 */
#include "engine/text/TextMarkup.h"

#include "engine/base/Text.h"
#include "engine/text/PictureTag.h"

#include <algorithm>
#include <array>
#include <optional>
#include <utility>

namespace {

using What = MarkupTag::What;

constexpr std::array<std::pair<std::string_view, Color32>, 23> ColorNames{{
    {"aqua", {0, 255, 255}},    {"black", {0, 0, 0}},       {"blue", {0, 0, 255}},          {"brown", {165, 42, 42}},
    {"cyan", {0, 255, 255}},    {"darkblue", {0, 0, 160}},  {"fuchsia", {255, 0, 255}},     {"green", {0, 128, 0}},
    {"gray", {128, 128, 128}},  {"grey", {128, 128, 128}},  {"lightblue", {173, 216, 230}}, {"lime", {0, 255, 0}},
    {"magenta", {255, 0, 255}}, {"maroon", {128, 0, 0}},    {"navy", {0, 0, 128}},          {"olive", {128, 128, 0}},
    {"orange", {255, 165, 0}},  {"purple", {128, 0, 128}},  {"red", {255, 0, 0}},           {"silver", {192, 192, 192}},
    {"teal", {0, 128, 128}},    {"white", {255, 255, 255}}, {"yellow", {255, 255, 0}},
}};

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Names match in any case. After #, six or eight hexadecimal digits are needed, and without the
// last two the color is opaque.
std::optional<Color32> ReadColor(std::string_view value) {
    if (!value.starts_with('#')) {
        for (const auto& [name, color] : ColorNames)
            if (EqualsIgnoringCase(name, value))
                return color;
        return {};
    }
    if (value.size() != 7 && value.size() != 9)
        return {};
    std::array<std::uint8_t, 4> channels{0, 0, 0, 255};
    for (std::size_t i = 1; i < value.size(); ++i) {
        const char c = value[i];
        const int digit = IsDigit(c) ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
        if (digit < 0)
            return {};
        std::uint8_t& channel = channels[(i - 1) / 2];
        // The first digit of a pair replaces the channel, which matters for alpha with its initial
        // 255; the second is added. For "80", that is 8 * 16 = 128, then 128 + 0.
        channel = static_cast<std::uint8_t>(i % 2 ? digit * 16 : channel + digit);
    }
    return Color32(channels[0], channels[1], channels[2], channels[3]);
}

// Reads what stands between < and >. None when it is no correct tag.
std::optional<MarkupTag> ReadTag(std::string_view inside) {
    MarkupTag tag{};
    if (inside.starts_with('/')) {
        tag.IsEnd = true;
        inside.remove_prefix(1);
    }
    const std::size_t equals = inside.find('=');
    const std::string_view name = inside.substr(0, equals);
    const bool hasValue = equals != inside.npos;
    std::string_view value = hasValue ? inside.substr(equals + 1) : std::string_view();
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
        value = value.substr(1, value.size() - 2);

    const bool takesValue = EqualsIgnoringCase(name, "color") || EqualsIgnoringCase(name, "size");
    // Only opening color and size tags have a value, and they must have one: <size>, <b=1> and
    // </size=30> all fail here.
    if (hasValue != (takesValue && !tag.IsEnd))
        return {};
    if (EqualsIgnoringCase(name, "b")) {
        tag.Kind = What::Bold;
    } else if (EqualsIgnoringCase(name, "i")) {
        tag.Kind = What::Italic;
    } else if (EqualsIgnoringCase(name, "size")) {
        tag.Kind = What::Size;
        // At most four digits, so sizes end at 9999. A closing tag has no value and skips this
        // check.
        if (hasValue && (value.empty() || value.size() > 4 || !std::ranges::all_of(value, IsDigit)))
            return {};
        for (const char digit : value)
            tag.Size = tag.Size * 10 + static_cast<float>(digit - '0');
    } else if (EqualsIgnoringCase(name, "color")) {
        tag.Kind = What::Color;
        const auto color = ReadColor(value);
        // A closing tag yields no color either, which is no error.
        if (hasValue && !color)
            return {};
        tag.Color = color.value_or(Color32());
    } else {
        return {};
    }
    return tag;
}

}  // namespace

// Positions are bytes of the text, and End is the one after the >.
std::vector<MarkupTag> FindMarkup(std::string_view text) {
    std::size_t at = text.find('<');
    if (at == text.npos)
        return {};
    const std::vector<PictureTag> pictures = FindPictures(text);
    auto picture = pictures.begin();

    std::vector<MarkupTag> tags;
    std::vector<char> isGood;
    std::vector<std::size_t> open;      // indices in `tags`
    // How many tags in `open` have each kind. Pictures need no place, as they are never opened.
    std::array<int, 4> openOfKind{};
    while (at != text.npos) {
        if (picture != pictures.end() && picture->Start == at) {
            tags.push_back({.Kind = What::Picture, .Start = at, .End = picture->End, .Size = picture->Size, .Width = picture->Width});
            isGood.push_back(true);
            // Goes on behind the whole picture, so a < within it starts nothing.
            at = text.find('<', picture++->End);
            continue;
        }
        // The > has to be among this many bytes, so a stray < doesn't cause a search through the
        // whole text.
        constexpr std::size_t Longest = 24;
        const std::size_t length = text.substr(at + 1, Longest).find('>');
        auto tag = length == text.npos ? std::nullopt : ReadTag(text.substr(at + 1, length));
        // A closing tag without an open partner is text. This also ensures that the loop below
        // finds one before the stack is empty.
        if (tag && !(tag->IsEnd && openOfKind[static_cast<std::size_t>(tag->Kind)] == 0)) {
            tag->Start = at;
            // The 2 stands for the brackets: <b> at 5 has a length of 1 and ends at 8.
            tag->End = at + length + 2;
            if (!tag->IsEnd) {
                open.push_back(tags.size());
                ++openOfKind[static_cast<std::size_t>(tag->Kind)];
            } else {
                // Tags that were opened after the one that is closed here, and not closed themselves, are text.
                for (bool isFound = false; !isFound; open.pop_back()) {
                    // In "<b><i>x</b>", the closing tag first takes <i> off the stack as bad, then
                    // <b> as good. A later </i> finds no partner and is text too.
                    const What kind = tags[open.back()].Kind;
                    isFound = kind == tag->Kind;
                    isGood[open.back()] = isFound;
                    --openOfKind[static_cast<std::size_t>(kind)];
                }
            }
            tags.push_back(*tag);
            isGood.push_back(tag->IsEnd);
        }
        // Starts just one byte further, so the tag in "<<b>" is still found.
        at = text.find('<', at + 1);
    }
    // Moves the good tags forward in place, which keeps their order.
    std::size_t kept = 0;
    for (std::size_t i = 0; i < tags.size(); ++i)
        if (isGood[i])
            tags[kept++] = tags[i];
    tags.resize(kept);
    return tags;
}
