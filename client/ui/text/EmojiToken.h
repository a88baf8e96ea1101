#pragma once

#include <optional>
#include <string_view>

// A short emoji code in a text that is being edited, from "[" to behind "]". Its brackets are at most three characters from the
// caret, and not both as far as that.
struct EmojiToken {
    int Start, End;

    static std::optional<EmojiToken> FindTokenAroundCaret(std::u16string_view text, int caret);
};
