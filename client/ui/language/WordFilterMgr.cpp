/*
 * Masks forbidden words and checks characters against the two tables that Initialize reads. To
 * find a word, Clean strips a text of separators and puts it in lower case; each key is then
 * searched in it as a plain substring. MaskKey also notes where the remaining letters stood, so
 * that the replacement lands in the text with its separators. SetWordFilterPattern rebuilds two
 * sets of separators, with and without the full stop, and the text or the key decides which one
 * applies.
 */
#include "client/ui/language/WordFilterMgr.h"

#include "client/assets/ResourceManager.h"
#include "client/config/json/JsonManager.h"
#include "engine/base/Errors.h"
#include "engine/base/Pattern.h"
#include "engine/base/Utf16.h"
#include "engine/log/Log.h"

#include <algorithm>
#include <charconv>

namespace {

// Returns false, and logs an error, when the table is missing or can't be read to its end.
bool ReadTable(const std::string& name, const std::function<void(const ConfigRow&)>& read) {
    auto text = ResourceManager::LoadMultiVersionConfigBytes(name);
    if (text)
        return JsonManager::ReadRows(name, std::move(*text), read);
    Log::Error("The packs have no table " + name + ".");
    return false;
}

std::uint32_t ParseCode(std::string_view digits) {
    std::uint32_t code = 0;
    const char* const end = digits.data() + digits.size();
    // from_chars stops at the first character that is no hexadecimal digit, so the test of rest
    // refuses "4E00x" and also "0x4E00", where only the 0 is read. An empty cell gives an error.
    // "4E00" returns 19968.
    if (const auto [rest, error] = std::from_chars(digits.data(), end, code, 16); error != std::errc() || rest != end)
        throw FormatError("\"" + std::string(digits) + "\" is no hexadecimal code of a character.");
    return code;
}

// Turns one unit into exactly one unit. MaskKey relies on this: the cleaned text must have as many
// units as there are places.
char16_t SmallOf(char16_t unit) { return static_cast<char16_t>(Utf16::ToLower(unit)); }

bool IsIn(std::u16string_view text, std::u16string_view part) { return text.find(part) != text.npos; }

}  // namespace

WordFilterMgr& WordFilterMgr::Instance() {
    static WordFilterMgr instance;
    return instance;
}

// --- Tables ---

bool WordFilterMgr::Initialize() {
    // Both tables are read before the results are joined. With && between the calls, a failure of
    // the words would leave the ranges unread.
    const bool hasWords = LoadBadWords(), hasRanges = LoadCodeRanges();
    return hasWords && hasRanges;
}

bool WordFilterMgr::LoadBadWords() {
    keys.clear();
    const bool isWhole = ReadTable("normal/BadWords", [this](const ConfigRow& row) {
        std::u16string key = Utf16::FromUtf8(row.Get<std::string_view>("string").value_or(""));
        std::ranges::transform(key, key.begin(), SmallOf);
        // An empty key would be found in every text, and the search in MaskKey would never move on
        // from it.
        if (!key.empty())
            keys.push_back(std::move(key));
    });
    // A word is masked before those that are a part of it.
    std::ranges::sort(
        keys, [](const std::u16string& a, const std::u16string& b) { return a.size() != b.size() ? a.size() > b.size() : a < b; });
    // unique removes only equal neighbours, and the sort has just put equal keys next to each
    // other.
    keys.erase(std::ranges::unique(keys).begin(), keys.end());
    return isWhole;
}

bool WordFilterMgr::LoadCodeRanges() {
    codeRanges.clear();
    const bool isWhole = ReadTable("normal/CodeRanges", [this](const ConfigRow& row) {
        codeRanges.push_back(
            {ParseCode(row.Get<std::string_view>("from").value_or("")), ParseCode(row.Get<std::string_view>("to").value_or(""))});
    });
    if (!isWhole || codeRanges.empty())
        codeRanges = {{0, 0xFFFF}};  // allows all: if some of the ranges were missing, new players might find no name at all
    return isWhole;
}

// --- Separators ---

void WordFilterMgr::SetWordFilterPattern(std::string_view extra) {
    const auto with = [extra](std::string_view fullStop) {
        return Separators(R"([~`!@#$%^&*()_\-+=|\':;?/>)" + std::string(fullStop) +
                          R"(<, \[\]\{\}\t\\\n\r\u3000（），、·。！￥《》？；：‘’“”)" + std::string(extra) + "\"]");
    };
    // The new objects have no members yet, so the next use computes them from the new pattern.
    wordFilterPattern = with(".");
    wordFilterPatternKeepDot = with("");
}

// Fills the cache at the first use. If the pattern is malformed, the exception comes before
// anything is stored, so each later use tries again and throws as well.
const WordFilterMgr::Separators::Set& WordFilterMgr::Separators::Members() const {
    if (m_Members)
        return *m_Members;
    // Matches the regular expression once with all characters, which takes time, and keeps the result. So it is never run on players'
    // texts.
    std::u16string units;
    // Halves of surrogate pairs are left out here because they have no UTF-8 form alone. The next
    // loop adds them as 1024 valid pairs, from D800 DC00 to DBFF DFFF, so that each half occurs
    // once.
    for (char32_t unit = 0; unit < 0x10000; ++unit)
        if (!Utf16::IsHalf(unit))
            units += static_cast<char16_t>(unit);
    for (char16_t i = 0; i < 0x400; ++i)
        units += {static_cast<char16_t>(0xD800 + i), static_cast<char16_t>(0xDC00 + i)};
    Set members;
    // Characters from scripts can turn the brackets into any pattern, however slow, which is tried at tens of thousands of places.
    constexpr std::uint32_t MostSteps = 1000;
    // Only a match of a single unit names a member. Longer ones, such as a whole surrogate pair,
    // are passed over.
    for (const Pattern::Match& match : Pattern(m_Pattern).FindAll(Utf16::ToUtf8(units), MostSteps))
        if (match[0].Length == 1)
            members.set(units[match[0].Start]);
    return m_Members.emplace(members);
}

const WordFilterMgr::Separators& WordFilterMgr::SeparatorsFor(std::u16string_view text) const {
    return IsIn(text, u".") ? wordFilterPatternKeepDot : wordFilterPattern;
}

std::u16string WordFilterMgr::Clean(std::u16string_view text, const Separators& separators) {
    std::u16string letters;
    for (const char16_t unit : text)
        if (!separators[unit])
            letters += SmallOf(unit);
    return letters;
}

// --- Questions ---

bool WordFilterMgr::HasFilterWord(std::string_view text) const {
    const std::u16string units = Utf16::FromUtf8(text);
    const std::u16string letters = Clean(units, SeparatorsFor(units));
    return std::ranges::any_of(keys, [&](const std::u16string& key) { return IsIn(letters, key); });
}

std::string WordFilterMgr::Filter(std::string_view text, char16_t replacement) const {
    std::u16string result = Utf16::FromUtf8(text);
    const std::u16string letters = Clean(result, wordFilterPattern);
    const std::u16string lettersAndDots = Clean(result, wordFilterPatternKeepDot);
    bool isFound = false;
    for (const std::u16string& key : keys) {
        const Separators& separators = SeparatorsFor(key);
        // Both cleaned copies date from before any masking. So a short key within a longer, masked
        // one still passes this test; MaskKey then cleans the present text and searches anew.
        if (!IsIn(&separators == &wordFilterPattern ? letters : lettersAndDots, key))
            continue;
        isFound = true;
        MaskKey(result, key, separators, replacement);
    }
    // Without a find, the caller gets the given bytes back, not a text that was converted twice.
    return isFound ? Utf16::ToUtf8(result) : std::string(text);
}

// places[n] is where the nth cleaned letter stands in the text. For "b-a.d" and the key "bad", the
// places are 0, 2 and 4, and with '*' the result is "*-*.*".
void WordFilterMgr::MaskKey(std::u16string& text, std::u16string_view key, const Separators& separators, char16_t replacement) {
    std::vector<std::size_t> places;  // of the letters
    for (std::size_t i = 0; i < text.size(); ++i)
        if (!separators[text[i]])
            places.push_back(i);
    const std::u16string letters = Clean(text, separators);
    // Goes on behind the whole word, so overlapping finds are left: "ana" in "anana" gives
    // "***na".
    for (std::size_t at = letters.find(key); at != letters.npos; at = letters.find(key, at + key.size()))
        for (std::size_t i = at; i < at + key.size(); ++i)
            text[places[i]] = replacement;
}

// Tests each half of a surrogate pair by itself, so a range above FFFF allows nothing. Without
// ranges, as before Initialize, any character counts as not allowed.
bool WordFilterMgr::HasNontext(std::string_view text) const {
    return std::ranges::any_of(Utf16::FromUtf8(text), [this](char16_t unit) {
        return std::ranges::none_of(codeRanges, [unit](CodeRange range) { return range.from <= unit && unit <= range.to; });
    });
}
