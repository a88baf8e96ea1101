#pragma once

#include <optional>
#include <string_view>

// A short emoji code, such as [hi], with the caret inside it: the positions of its "[" and behind its "]", in UTF-16 code units. Only
// found if "[" is among the three units before the caret, "]" is among the three behind it, and the code has at most five units.
struct EmojiToken {
    int Start, End;

    static std::optional<EmojiToken> FindTokenAroundCaret(std::u16string_view text, int caret);
};
