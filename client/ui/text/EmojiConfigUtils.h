#pragma once

#include <functional>
#include <map>
#include <string>

// Where one emoji is in the picture that holds them all: a square, in parts of the picture, with its lower left corner.
struct EmojiInfo {
    float x = 0, y = 0, size = 0;
    int len = 0;  // how long its code is in a text, in 16-bit units
};

// The emoji of this game, from the table "ui/UIEmojiConfig":
//
//     [{"Key": "[hi]", "X": 0, "Y": 0.75, "Size": 0.25}, ...]
//
// Texts can name those whose code is made of letters A to Z and digits.
class EmojiConfigUtils {
public:
    using Index = std::map<std::string, EmojiInfo, std::less<>>;  // by their codes, with the brackets

    // Read on first use. What is wrong in the table is an error, once; the rows before it are there.
    static const Index& EmojiIndex();
    // The next use reads it anew: there may be another one by now.
    static void Clear();
};
