#pragma once

#include <string_view>

// A language that a game can have. KnownLanguages has all of them.
struct KnownLanguage {
    std::string_view Name;     // in settings and stored data
    std::string_view Display;  // for players, in the language itself
    std::string_view Variant;  // the suffix of its packs
};
inline constexpr KnownLanguage KnownLanguages[] = {
    {"Chinese", "中文", "cn"},
    {"ChineseSimplified", "中文(简体)", "cn"},
    {"ChineseTraditional", "中文(繁體)", "tw"},
    {"English", "English", "en"},
    {"German", "Deutsch", "de"},
    {"Korean", "한국어", "kr"},
    {"Thai", "ภาษาไทย", "th"},
};
