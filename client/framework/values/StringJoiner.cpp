/*
 * Does the joiner's work that goes by characters or UTF-16 code units, while the text itself is
 * stored in bytes. Ranges are therefore turned into byte offsets before the text is cut.
 */
#include "client/framework/values/StringJoiner.h"

#include "engine/base/Errors.h"
#include "engine/base/Utf16.h"

#include <stdexcept>

int StringJoiner::Length() const { return static_cast<int>(Utf16::Length(m_Text)); }

StringJoiner& StringJoiner::Replace(std::string_view what, std::string_view with) { return Replace(what, with, 0, Length()); }

StringJoiner& StringJoiner::Replace(std::string_view what, std::string_view with, int start, int count) {
    if (what.empty())
        throw std::invalid_argument("There is nothing to replace.");
    // Subtracting avoids an overflow of start + count: with length 5 and start 3, a count above 2
    // is refused.
    if (start < 0 || count < 0 || count > Length() - start)
        throw RangeError("The text has no such range.");
    const std::size_t from = Utf16::ByteOf(m_Text, static_cast<std::size_t>(start));
    const std::size_t to = Utf16::ByteOf(m_Text, static_cast<std::size_t>(start + count));
    // The :: picks the free function, as a plain Replace would find only the methods.
    const std::string part = ::Replace(std::string_view(m_Text).substr(from, to - from), what, with);
    m_Text.replace(from, to - from, part);
    return *this;
}

StringJoiner StringJoiner::ToLower() const {
    StringJoiner lower;
    for (std::size_t at = 0; at < m_Text.size();)
        Utf16::AppendCharacter(lower.m_Text, Utf16::ToLower(Utf16::NextCharacter(m_Text, at)));
    return lower;
}
