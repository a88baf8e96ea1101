#pragma once

#include <functional>
#include <map>
#include <string>

// The square of one emoji in the texture that holds all of them: its lower left corner and its side, as fractions of the texture's size.
struct EmojiInfo {
    float x = 0, y = 0, size = 0;
    int len = 0;  // the length of its code in a text, in UTF-16 code units
};

// The emoji of this game, from the table "ui/UIEmojiConfig":
//
//     [{"Key": "[hi]", "X": 0, "Y": 0.75, "Size": 0.25}, ...]
//
// Texts only show emoji whose code has nothing but letters from A to Z, small or capital, and digits between its brackets.
class EmojiConfigUtils {
public:
    using Index = std::map<std::string, EmojiInfo, std::less<>>;  // by their codes, with the brackets

    // The first call reads the table. A row that is wrong is logged as an error, once; then only the rows before it count.
    static const Index& EmojiIndex();
    // Makes the next call of EmojiIndex read the table again: it may have been updated.
    static void Clear();
};
