/*
 * Turns patterns with places in braces, and single numbers, into text. FormatList copies the
 * pattern up to a brace, lets a Placeholder read the part between braces and move the shared
 * position behind it, then writes the argument through DateTime or FormatNumber and pads it.
 * FormatNumber chooses by the form: a letter leads to Fixed or Hexadecimal, other forms to
 * ByPicture. Fixed and ByPicture round their Decimal before they write anything, because a carry
 * can add a digit in front.
 */
#include "engine/base/Format.h"

#include "engine/base/DateTime.h"
#include "engine/base/Errors.h"
#include "engine/base/Utf16.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// The upper limit for each number in a placeholder, so that a pattern such as {0,2000000000} is
// refused instead of filling the memory with spaces.
constexpr int MaxWidth = 10'000;

// A number as the decimal digits of its text form. Rounding starts from these, not from the binary value, so that
// 2.675 becomes 2.68 as a reader expects.
class Decimal {
public:
    explicit Decimal(const AnyValue& number) {
        char text[40];
        char* end = text + sizeof text;
        switch (number.GetKind()) {
        // Six decimals in scientific form make 7 significant digits, about what a float holds; the
        // 14 of a double make 15, which it is sure to keep. More digits would bring back the
        // binary value: 2.675 would read 2.67499999999999982 and round down.
        case AnyValue::Kind::Float: end = std::to_chars(text, end, number.Real(), std::chars_format::scientific, 6).ptr; break;
        case AnyValue::Kind::Real: end = std::to_chars(text, end, number.Real(), std::chars_format::scientific, 14).ptr; break;
        case AnyValue::Kind::Unsigned: end = std::to_chars(text, end, number.Unsigned()).ptr; break;
        default: end = std::to_chars(text, end, number.Integer()).ptr;
        }
        Read({text, end});
    }

    // Rounds halves away from zero.
    void Round(int decimals) {
        // The count of digits that stay. For 2.675 and two decimals it is 1 + 2 = 3, and the digit
        // behind them, 5, turns 267 into 268. It is negative for 0.0004 and two decimals: then no
        // digit stays and nothing is rounded up.
        const int kept = m_Point + decimals;
        if (kept >= int(m_Digits.size()))
            return;
        const bool up = kept >= 0 && m_Digits[std::size_t(kept)] >= '5';
        m_Digits.resize(std::size_t(std::max(kept, 0)));
        if (!up)
            return;
        std::size_t i = m_Digits.size();
        while (i > 0 && m_Digits[i - 1] == '9')
            m_Digits[--i] = '0';
        if (i > 0) {
            ++m_Digits[i - 1];
        } else {
            // All kept digits were 9, or none was kept. 9.99 with one decimal goes from 99 over 00
            // to 100 with the point one place further right, so 10.0. 0.005 with two decimals
            // keeps no digit and becomes 0.01.
            m_Digits.insert(m_Digits.begin(), '1');
            ++m_Point;
        }
    }

    // Asks for a digit other than 0, so that -0.001 with two decimals gives 0.00 and not -0.00.
    bool IsNegative() const { return m_IsNegative && m_Digits.find_first_not_of('0') != m_Digits.npos; }
    // The number of digits in front of the point, without leading zeros: none for 0.5.
    int WholeDigits() const { return std::max(m_Point, 0); }
    // Returns the digit at a place. Place 0 is right in front of the point, -1 right after it.
    char At(int place) const {
        // For 0.05 the digits are 5 and m_Point is -1: place -1 falls in front of the digits and
        // gives 0, place -2 gives 5.
        const int i = m_Point - 1 - place;
        return i >= 0 && i < int(m_Digits.size()) ? m_Digits[std::size_t(i)] : '0';
    }
    // The number of decimals up to the last one that isn't 0.
    int UsedDecimals() const {
        const std::size_t last = m_Digits.find_last_not_of('0');
        return last == m_Digits.npos ? 0 : std::max(int(last) + 1 - m_Point, 0);
    }

private:
    void Read(std::string_view text) {
        int exponent = 0;
        const std::size_t e = text.find('e');
        if (e != text.npos) {
            // std::from_chars accepts a minus sign but no plus sign, so a plus has to be skipped.
            const std::size_t digits = text[e + 1] == '+' ? e + 2 : e + 1;
            std::from_chars(text.data() + digits, text.data() + text.size(), exponent);
        }
        for (const char c : text.substr(0, e)) {
            if (c == '-')
                m_IsNegative = true;
            else if (c != '.')
                m_Digits += c;
        }
        // Scientific form has one digit in front of the point, hence exponent + 1. An integer has
        // all its digits there.
        m_Point = e == text.npos ? int(m_Digits.size()) : exponent + 1;
        const std::size_t zeros = std::min(m_Digits.find_first_not_of('0'), m_Digits.size());
        m_Digits.erase(0, zeros);
        // Each leading zero that was removed moves the point by one. Zero itself is left without
        // digits, and At then gives 0 at every place.
        m_Point = m_Digits.empty() ? 0 : m_Point - int(zeros);
    }

    bool m_IsNegative = false;
    std::string m_Digits;
    int m_Point = 0;  // the number is 0.DIGITS times 10 to the power of this
};

// Takes the Decimal by value since rounding changes it. With minWholeDigits 4, 42 becomes 0042;
// with 1, a half gets the 0 in front of its point.
std::string Fixed(Decimal number, int minWholeDigits, int decimals, bool withThousands) {
    number.Round(decimals);
    std::string text = number.IsNegative() ? "-" : "";
    for (int place = std::max(number.WholeDigits(), minWholeDigits) - 1; place >= 0; --place) {
        text += number.At(place);
        if (withThousands && place > 0 && place % 3 == 0)
            text += ',';
    }
    if (decimals > 0)
        text += '.';
    for (int place = 1; place <= decimals; ++place)
        text += number.At(-place);
    return text;
}

// Writes a number by a picture of it, such as "#,##0.00": 0 is always a digit, # only where one is needed, and a comma before the point
// separates thousands. Other characters stay as they are.
std::string ByPicture(Decimal number, std::string_view picture) {
    // The point stays the first character of the second half, so that the loop over it can tell
    // this point from later characters by i > 0.
    const std::size_t point = std::min(picture.find('.'), picture.size());
    const std::string_view whole = picture.substr(0, point), part = picture.substr(point);
    const auto isDigit = [](char c) { return c == '0' || c == '#'; };

    const int wholePlaces = int(std::count_if(whole.begin(), whole.end(), isDigit));
    int place = wholePlaces;
    const int decimals = int(std::count_if(part.begin(), part.end(), isDigit));
    number.Round(decimals);
    // Places from the first 0 up to the point are written even if the number has no digit there,
    // and so are decimals up to the last 0. Without a 0 both are npos, and only digits that the
    // number needs appear.
    const std::size_t firstZero = whole.find('0');
    const std::size_t lastZero = part.rfind('0');
    const bool withThousands = whole.find(',') != whole.npos;

    std::string text = number.IsNegative() ? "-" : "";
    const auto append = [&](int at) {
        text += number.At(at);
        if (withThousands && at > 0 && at % 3 == 0)
            text += ',';
    };
    // For 1234567 and "#,##0" there are 4 places but 7 digits: the first # writes places 6, 5 and
    // 4 ahead of its own place 3, which gives 1,234,567. For 12 the places 3 and 2 are left out
    // together with their comma.
    for (std::size_t i = 0; i < whole.size(); ++i) {
        if (isDigit(whole[i])) {
            // The first digit of the picture also stands for all further digits in front of it.
            for (int extra = number.WholeDigits() - 1; place == wholePlaces && extra >= place; --extra)
                append(extra);
            --place;
            if (place < number.WholeDigits() || i >= firstZero)
                append(place);
        } else if (whole[i] != ',') {
            text += whole[i];
        }
    }
    // Counted after rounding, so "0.##" writes 2.001 as 2, without a point.
    const int usedDecimals = number.UsedDecimals();
    int decimal = 0;
    for (std::size_t i = 0; i < part.size(); ++i) {
        if (isDigit(part[i])) {
            ++decimal;
            if (decimal <= usedDecimals || (lastZero != part.npos && i <= lastZero))
                text += number.At(-decimal);
        } else if (i > 0) {
            text += part[i];
        } else if (usedDecimals > 0 || lastZero != part.npos) {
            text += '.';
        }
    }
    return text;
}

// Digits is -1 if the form names no number, and then nothing is filled up. -1 comes out as
// ffffffff; an unsigned number keeps all its digits, as the check of the kind passes it by.
std::string Hexadecimal(const AnyValue& number, char letter, int digits) {
    char text[16];
    std::string hex(text, std::to_chars(text, text + sizeof text, number.Unsigned(), 16).ptr);
    // A negative number that fits 32 bits has 8 digits, not 16.
    if (number.Integer() < 0 && number.Integer() >= INT32_MIN && number.GetKind() == AnyValue::Kind::Integer)
        hex.erase(0, 8);
    if (int(hex.size()) < digits)
        hex.insert(0, std::size_t(digits) - hex.size(), '0');
    return letter == 'X' ? ToUpper(hex) : hex;
}

// One part of a pattern between braces.
class Placeholder {
public:
    // Starts behind the opening brace; leaves the position behind the closing one.
    Placeholder(std::string_view pattern, std::size_t& position) : m_Pattern(pattern), m_Position(position) {
        Index = ReadNumber();
        if (Take(',')) {
            const bool toTheLeft = Take('-');
            Width = toTheLeft ? -ReadNumber() : ReadNumber();
        }
        if (Take(':')) {
            // The form keeps its spaces and ends at the next brace of either kind. If that is an
            // opening brace, or the pattern ends first, the Take below fails.
            const std::size_t end = std::min(pattern.find_first_of("{}", m_Position), pattern.size());
            Form = pattern.substr(m_Position, end - m_Position);
            m_Position = end;
        }
        if (!Take('}'))
            Fail();
    }

    int Index = 0;
    int Width = 0;
    // Points into the pattern, so it can be used only as long as the pattern's characters exist.
    std::string_view Form;

private:
    bool Take(char wanted) {
        while (m_Position < m_Pattern.size() && m_Pattern[m_Position] == ' ')
            ++m_Position;
        if (m_Position == m_Pattern.size() || m_Pattern[m_Position] != wanted)
            return false;
        ++m_Position;
        return true;
    }

    int ReadNumber() {
        m_Position = std::min(m_Pattern.find_first_not_of(' ', m_Position), m_Pattern.size());
        const char* begin = m_Pattern.data() + m_Position;
        int number = 0;
        const auto [end, error] = std::from_chars(begin, m_Pattern.data() + m_Pattern.size(), number);
        // An empty rest already counts as an error, so *begin is read only where there is a
        // character. The minus sign of a width was taken before; one that is found here is
        // refused, which keeps Index from being negative.
        if (error != std::errc() || *begin == '-' || number > MaxWidth)
            Fail();
        m_Position += std::size_t(end - begin);
        return number;
    }

    [[noreturn]] void Fail() const {
        throw FormatError("Bad placeholder at character " + ToText(Utf16::UnitOf(m_Pattern, m_Position) + 1) + " of the pattern.");
    }

    std::string_view m_Pattern;
    std::size_t& m_Position;
};

}  // namespace

std::string FormatNumber(const AnyValue& number, std::string_view form) {
    const auto kind = number.GetKind();
    const bool isReal = kind == AnyValue::Kind::Float || kind == AnyValue::Kind::Real;
    const bool isWhole = kind == AnyValue::Kind::Integer || kind == AnyValue::Kind::Unsigned;
    if (form.empty() || (isReal ? !std::isfinite(number.Real()) : !isWhole))
        return number.TextForm();

    // A letter, alone or with one or two digits behind it, names a form, such as "F3". Everything else is a picture, such as "0.00".
    const char letter = form[0];
    const bool isLetter = (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z');
    // The limit of 3 characters keeps the number behind the letter at 99 or less. A longer form
    // such as "F100" is read as a picture.
    if (!isLetter || form.size() > 3 || form.find_first_not_of("0123456789", 1) != form.npos)
        return ByPicture(Decimal(number), form);

    // Stays -1 when no digits follow the letter, which tells "F" with its two decimals from "F0"
    // with none.
    int digits = -1;
    std::from_chars(form.data() + 1, form.data() + form.size(), digits);
    switch (letter) {
    case 'F':
    case 'f': return Fixed(Decimal(number), 1, digits < 0 ? 2 : digits, false);
    case 'N':
    case 'n': return Fixed(Decimal(number), 1, digits < 0 ? 2 : digits, true);
    case 'D':
    case 'd':
        if (isWhole)
            return Fixed(Decimal(number), std::max(digits, 1), 0, false);
        break;
    case 'X':
    case 'x':
        if (isWhole)
            return Hexadecimal(number, letter, digits);
        break;
    default: break;
    }
    // Reached by unknown letters, and by D and X when the number is real.
    throw FormatError("The number " + number.TextForm() + " has no form \"" + std::string(form) + "\".");
}

std::string FormatList(std::string_view pattern, const AnyValue* arguments, std::size_t count) {
    std::string text;
    std::size_t position = 0;
    while (position < pattern.size()) {
        const std::size_t brace = std::min(pattern.find_first_of("{}", position), pattern.size());
        text += pattern.substr(position, brace - position);
        position = brace + 1;
        if (brace == pattern.size())
            break;
        // Tested before a placeholder is read, so "{{0}}" gives the text {0}.
        if (position < pattern.size() && pattern[position] == pattern[brace]) {
            text += pattern[brace];
            ++position;
            continue;
        }
        if (pattern[brace] == '}')
            throw FormatError("Stray \"}\" at character " + ToText(Utf16::UnitOf(pattern, brace) + 1) + " of the pattern.");

        const Placeholder place(pattern, position);
        if (std::size_t(place.Index) >= count)
            throw FormatError("The pattern names argument {" + ToText(place.Index) + "}, but there are only " + ToText(count) + ".");
        const AnyValue& argument = arguments[place.Index];
        // A date without a form goes to FormatNumber, which returns its text form.
        const bool isDate = argument.GetKind() == AnyValue::Kind::Date && !place.Form.empty();
        std::string value = isDate ? ToText(DateTime(argument.Integer()), place.Form) : FormatNumber(argument, place.Form);
        // For {0,8} and the value 1.50, 8 - 4 = 4 spaces go in front; for {0,-8} they go behind. A
        // value longer than the width isn't cut.
        const int padding = std::abs(place.Width) - int(Utf16::Length(value));
        if (padding > 0)
            value.insert(place.Width > 0 ? 0 : value.size(), std::size_t(padding), ' ');
        text += value;
    }
    return text;
}
