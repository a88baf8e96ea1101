#include "engine/base/AnyValue.h"

#include "engine/base/DateTime.h"
#include "engine/base/Errors.h"

#include <cmath>

namespace {

[[noreturn]] void ThrowTooLarge(const AnyValue& value) { throw OverflowError("The number " + value.TextForm() + " is too large."); }

}  // namespace

std::string AnyValue::TextForm() const {
    switch (m_Kind) {
    case Kind::None: return {};
    case Kind::Bool: return ToText(Bool());
    case Kind::Integer: return ToText(m_Integer);
    case Kind::Unsigned: return ToText(Unsigned());
    // The float was widened to be stored, so narrowing it again loses nothing and has ToText see a
    // float.
    case Kind::Float: return ToText(static_cast<float>(m_Real));
    case Kind::Real: return ToText(m_Real);
    case Kind::Text: return std::string(Text());
    case Kind::Date: return ToText(DateTime(m_Integer));
    case Kind::Other: return m_OtherText(m_Other);
    }
    return {};
}

std::int64_t ToInt64(const AnyValue& value) {
    switch (value.GetKind()) {
    case AnyValue::Kind::None: return 0;
    case AnyValue::Kind::Bool:
    case AnyValue::Kind::Integer: return value.Integer();
    // This kind is set only when the top bit is, so the number is at least 2^63.
    case AnyValue::Kind::Unsigned: ThrowTooLarge(value);
    case AnyValue::Kind::Float:
    case AnyValue::Kind::Real: {
        const double nearest = std::nearbyint(value.Real());
        // Written as a negation so that NaN, for which both comparisons are false, throws too.
        // -2^63 still fits, 2^63 doesn't.
        if (!(nearest >= -0x1p63 && nearest < 0x1p63))
            ThrowTooLarge(value);
        return static_cast<std::int64_t>(nearest);
    }
    case AnyValue::Kind::Text: {
        if (const auto number = ParseInteger(value.Text()))
            return *number;
        // Finds out why parsing failed: digits alone, after at most one sign, mean a number too
        // large; a text such as "12x" is a FormatError.
        std::string_view digits = Trim(value.Text());
        if (!digits.empty() && (digits[0] == '+' || digits[0] == '-'))
            digits.remove_prefix(1);
        if (!digits.empty() && digits.find_first_not_of("0123456789") == digits.npos)
            ThrowTooLarge(value);
        throw FormatError("The text \"" + std::string(value.Text()) + "\" is no integer.");
    }
    case AnyValue::Kind::Date:
    case AnyValue::Kind::Other: break;
    }
    throw TypeError("A value of this kind can't become a number: " + value.TextForm());
}

std::int32_t ToInt32(const AnyValue& value) {
    const std::int64_t number = ToInt64(value);
    // Narrowing 4294967301 gives 5, which differs from the original, so it throws.
    if (number != static_cast<std::int32_t>(number))
        ThrowTooLarge(value);
    return static_cast<std::int32_t>(number);
}

double ToDouble(const AnyValue& value) {
    switch (value.GetKind()) {
    case AnyValue::Kind::Float:
    case AnyValue::Kind::Real: return value.Real();
    case AnyValue::Kind::Unsigned: return static_cast<double>(value.Unsigned());
    case AnyValue::Kind::Text:
        if (const auto number = ParseNumber(value.Text()))
            return *number;
        throw FormatError("The text \"" + std::string(value.Text()) + "\" is no number.");
    // Dates and other objects end in the TypeError of ToInt64.
    default: return static_cast<double>(ToInt64(value));
    }
}
