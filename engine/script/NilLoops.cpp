/*
 * Searches Lua source for a `for ... in` loop over nil by its tokens alone, without running or
 * fully parsing it. `Tokens` drops blanks and comments and reduces each string to a mark, so that
 * an `in` inside a text doesn't pass for the keyword. `LoopsOverNil` reads tokens until an empty
 * one comes, follows each list from `in` to `do`, and stops at the first hit.
 */
#include "engine/script/NilLoops.h"

#include <algorithm>
#include <initializer_list>
#include <string>
#include <vector>

namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsOfWord(char c) {
    // Bytes from 0x80 up count, which keeps a UTF-8 name in one piece. The cast is needed because
    // char may be signed.
    return ((c | 0x20) >= 'a' && (c | 0x20) <= 'z') || IsDigit(c) || c == '_' || static_cast<unsigned char>(c) >= 0x80;
}

constexpr std::string_view AnyText = "\"";

// Takes the source apart as far as it needs to tell words, texts and signs from each other.
class Tokens {
public:
    explicit Tokens(std::string_view source) : m_Rest(source) {
        if (m_Rest.starts_with("\uFEFF"))
            Take(3);
        if (m_Rest.starts_with('#'))
            SkipLine();
    }

    // Empty at the end.
    std::string_view Next() {
        for (;;) {
            // Finding nothing gives npos, with which Take consumes all that is left.
            Take(m_Rest.find_first_not_of(" \t\r\n\v\f"));
            if (!m_Rest.starts_with("--"))
                break;
            Take(2);
            if (!SkipLong())
                SkipLine();
        }
        if (m_Rest.empty())
            return {};
        if (SkipLong())
            return AnyText;
        if (const char first = m_Rest[0]; first == '"' || first == '\'') {
            // A backslash skips two characters, so in 'a\'b' the inner quote doesn't end the text:
            // `end` goes 1, 2, 4, 5.
            std::size_t end = 1;
            while (end < m_Rest.size() && m_Rest[end] != first)
                end += m_Rest[end] == '\\' ? 2 : 1;
            Take(end + 1);
            return AnyText;
        }
        if (IsOfWord(m_Rest[0]))
            return Take(static_cast<std::size_t>(std::ranges::find_if_not(m_Rest, IsOfWord) - m_Rest.begin()));
        return Take(m_Rest.starts_with("::") || m_Rest.starts_with("..") ? 2 : 1);
    }

private:
    // Takes no more than there is, so callers may pass npos or a length past the end. Hence
    // remove_prefix gets the size of what was taken.
    std::string_view Take(std::size_t length) {
        const std::string_view taken = m_Rest.substr(0, length);
        m_Rest.remove_prefix(taken.size());
        return taken;
    }

    void SkipLine() { Take(m_Rest.find_first_of("\r\n")); }

    // `[[...]]`, `[==[...]==]`
    bool SkipLong() {
        if (!m_Rest.starts_with('['))
            return false;
        // The number of equals signs: for `[==[` the search stops at 3, which gives 2. The minimum
        // covers source that ends within them.
        const std::size_t level = std::min(m_Rest.find_first_not_of('=', 1), m_Rest.size()) - 1;
        if (!m_Rest.substr(level + 1).starts_with('['))
            return false;
        const std::string end = "]" + std::string(level, '=') + "]";
        Take(m_Rest.find(end, level + 2));
        Take(end.size());
        return true;
    }

    std::string_view m_Rest;
};

bool IsOneOf(std::string_view token, std::initializer_list<std::string_view> others) {
    return std::ranges::find(others, token) != others.end();
}

}  // namespace

bool LoopsOverNil(std::string_view source) {
    Tokens tokens(source);
    bool isInList = false, hasNil = false, isConstant = false;  // of the loop's list so far
    bool isNil = false;                                         // what ends here
    std::vector<bool> groups;                                   // by open bracket: it calls nothing
    std::string_view last;
    for (std::string_view token; !(token = tokens.Next()).empty(); last = token) {
        if (token == "in") {
            isInList = isConstant = true;
            hasNil = isNil = false;
            groups.clear();
        } else if (!isInList) {
            continue;
        } else if (token == "do") {
            if (hasNil && isConstant)
                return true;
            isInList = false;
        } else if (token == "(") {
            // A bracket after a name or a finished value is a call, whose result is unknown even
            // if its argument is nil; after `in` or an operator it only groups.
            const bool isCall = IsOfWord(last[0]) ? !IsOneOf(last, {"in", "and", "or", "not"}) : IsOneOf(last, {")", "]", "}", AnyText});
            groups.push_back(!isCall);
            isNil = false;
        } else if (token == ")") {
            isNil = isNil && !groups.empty() && groups.back();
            if (!groups.empty())
                groups.pop_back();
        } else if (token == ":" && isNil) {
            // In `(nil):All()`, the closing bracket keeps isNil, because its group is no call.
            return true;
        } else {
            isNil = token == "nil";
            hasNil |= isNil;
            // Names, tables, texts and `..` give something other than a plain constant, so a nil
            // beside them proves nothing at `do`.
            if (IsOfWord(token[0]) ? !IsDigit(token[0]) && !IsOneOf(token, {"nil", "true", "false", "not", "and", "or"})
                                   : IsOneOf(token, {"{", AnyText, ".."}))
                isConstant = false;
        }
    }
    return false;
}
