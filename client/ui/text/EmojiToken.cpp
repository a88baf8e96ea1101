/*
 * Looks for the nearest brackets on both sides of the caret, in windows of three units.
 */
#include "client/ui/text/EmojiToken.h"

#include <algorithm>

std::optional<EmojiToken> EmojiToken::FindTokenAroundCaret(std::u16string_view text, int caret) {
    constexpr std::size_t Reach = 3;
    const auto place = static_cast<std::size_t>(caret), first = place - std::min(place, Reach);
    const std::size_t open = text.substr(first, place - first).rfind('['), close = text.substr(place, Reach).find(']');
    // Three units on both sides make six, one too many: [abcd] with the caret at 3.
    if (open == text.npos || close == text.npos || (first + open + Reach == place && close + 1 == Reach))
        return std::nullopt;
    return EmojiToken{static_cast<int>(first + open), static_cast<int>(place + close + 1)};
}
