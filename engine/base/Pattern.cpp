/*
 * Searches UTF-8 texts with PCRE2 by way of UTF-16. The constructor compiles the pattern once into
 * m_Code. FindAll, IsIn and Replace all end in Find, which widens the text, searches it in a loop
 * and maps each match back to bytes, so that a group's Text is a view of the caller's own text.
 * Find makes its limits and match data anew for each call and only reads m_Code, so threads can
 * share a pattern.
 */
#include "engine/base/Pattern.h"

#include "engine/base/Errors.h"
#include "engine/base/Utf16.h"

// Has to stand before pcre2.h: it makes names such as pcre2_match mean the functions for 16-bit
// units.
#define PCRE2_CODE_UNIT_WIDTH 16
#include <pcre2.h>

#include <new>
#include <stdexcept>

namespace {

constexpr std::uint32_t MostKilobytes = 64 * 1024;  // of heap, to look for a match at one position

template <class T> using Owned = std::unique_ptr<T, void (*)(T*)>;

// PCRE2's create functions return null when memory runs out. That is thrown here, so callers use
// the pointer unchecked.
template <class T> Owned<T> Own(T* made, void (*release)(T*)) {
    if (!made)
        throw std::bad_alloc();
    return {made, release};
}

PCRE2_SPTR Units(const std::u16string& text) { return reinterpret_cast<PCRE2_SPTR>(text.data()); }

std::string ErrorText(int error) {
    char16_t text[256] = {};
    pcre2_get_error_message(error, reinterpret_cast<PCRE2_UCHAR*>(text), std::size(text));
    return Utf16::ToUtf8(text);
}

// Maps each UTF-16 unit to the byte at which its character starts in the UTF-8 text; the last entry is the text's end.
// Empty for ASCII, where both numbers are the same.
std::vector<std::size_t> BytesOfUnits(std::string_view text, std::size_t units) {
    std::vector<std::size_t> bytes;
    // No character has more units than bytes, so equal totals mean one byte per unit throughout.
    if (units == text.size())
        return bytes;
    bytes.reserve(units + 1);
    for (std::size_t byte = 0; byte < text.size();) {
        const std::size_t start = byte;
        // Both halves of a pair get the same byte: "a", "é" and an emoji (1, 2 and 4 bytes) give
        // 0, 1, 3, 3 and, from below, 7.
        bytes.insert(bytes.end(), Utf16::NextCharacter(text, byte) < 0x10000 ? 1 : 2, start);
    }
    bytes.push_back(text.size());
    return bytes;
}

}  // namespace

Pattern::Pattern(std::string_view source, int options) {
    const auto context = Own(pcre2_compile_context_create(nullptr), pcre2_compile_context_free);
    pcre2_set_newline(context.get(), PCRE2_NEWLINE_LF);
    // PCRE2_UTF is left out, so each unit is matched by itself and a match may end between two
    // halves.
    std::uint32_t flags = PCRE2_UCP | PCRE2_ALT_BSUX;
    if (options & DotMatchesLineBreaks)
        flags |= PCRE2_DOTALL;
    if (options & IgnoreCase)
        flags |= PCRE2_CASELESS;

    const std::u16string units = Utf16::FromUtf8(source);
    int error = 0;
    std::size_t place = 0;
    pcre2_code* code = pcre2_compile(Units(units), units.size(), flags, &error, &place, context.get());
    if (!code)
        throw FormatError("Invalid pattern \"" + std::string(source) + "\" at " + std::to_string(place) + ": " + ErrorText(error));
    // Owned from here on; copies of the Pattern share the code, and the last one frees it.
    m_Code.reset(code, pcre2_code_free);
    // Compiles the pattern to machine code, if PCRE2 supports the processor.
    pcre2_jit_compile(code, PCRE2_JIT_COMPLETE);
}

std::vector<Pattern::Match> Pattern::FindAll(std::string_view text, std::uint32_t mostSteps) const {
    return Find(text, text.npos, mostSteps);
}

bool Pattern::IsIn(std::string_view text) const { return !Find(text, 1, MostSteps).empty(); }

std::string Pattern::Replace(std::string_view text, const std::function<std::string(const Match&)>& replacement) const {
    std::string result;
    // Everything before `rest` is already in the result. Replacing \d+ by "#" in "a1b22" appends
    // "a", "#", "b", "#" and an empty remainder.
    const char* rest = text.data();
    for (const Match& match : FindAll(text)) {
        const std::string_view found = match[0].Text;
        result.append(rest, found.data());
        result += replacement(match);
        rest = found.data() + found.size();
    }
    return result.append(rest, text.data() + text.size());
}

std::vector<Pattern::Match> Pattern::Find(std::string_view text, std::size_t most, std::uint32_t mostSteps) const {
    const std::u16string units = Utf16::FromUtf8(text);
    const auto context = Own(pcre2_match_context_create(nullptr), pcre2_match_context_free);
    pcre2_set_match_limit(context.get(), mostSteps);
    pcre2_set_heap_limit(context.get(), MostKilobytes);
    // Sized for all groups of the pattern and reused by each search below, so `ends` stays valid
    // throughout.
    const auto data = Own(pcre2_match_data_create_from_pattern(m_Code.get(), nullptr), pcre2_match_data_free);
    const std::size_t* ends = pcre2_get_ovector_pointer(data.get());

    std::vector<Match> matches;
    std::vector<std::size_t> bytes;
    // The end itself is searched too, since an empty match is possible there: x* in "ab" matches
    // at 0, 1 and 2.
    for (std::size_t at = 0; at <= units.size() && matches.size() < most;) {
        // Gets the whole text and an offset, not a shortened text, so that look-behinds and ^ see
        // what comes before.
        int result = pcre2_match(m_Code.get(), Units(units), units.size(), at, 0, data.get(), context.get());
        if (result == PCRE2_ERROR_JIT_STACKLIMIT)  // the machine code has only a small stack
            result = pcre2_match(m_Code.get(), Units(units), units.size(), at, PCRE2_NO_JIT, data.get(), context.get());
        if (result == PCRE2_ERROR_NOMATCH)
            break;
        if (result < 0)
            throw std::runtime_error("Search for a pattern given up: " + ErrorText(result));
        if (ends[0] < at || ends[1] < ends[0])  // possible with \K in a look-ahead or look-behind; the loop would never end
            throw std::runtime_error("Search for a pattern given up: a match begins before or behind itself");

        if (matches.empty())
            bytes = BytesOfUnits(text, units.size());
        const auto byteOf = [&](std::size_t unit) { return bytes.empty() ? unit : bytes[unit]; };
        Match& match = matches.emplace_back(pcre2_get_ovector_count(data.get()));
        for (std::size_t i = 0; i < match.size(); ++i) {
            const std::size_t start = ends[2 * i], end = ends[2 * i + 1];
            // A group that took no part keeps IsFound false, which tells it from one that matched
            // nothing.
            if (start != PCRE2_UNSET)
                match[i] = {start, end - start, text.substr(byteOf(start), byteOf(end) - byteOf(start)), true};
        }
        // Behind an empty match the search goes on one unit further.
        at = ends[1] + (match[0].Length == 0);
    }
    return matches;
}
