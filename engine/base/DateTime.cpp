/*
 * Converts between a count of ticks and calendar fields, and writes dates by a pattern. Only the
 * ticks are stored: the constructors refuse what lies outside the years 1 to 9999, and the getters
 * compute their field anew on each call. Year, month and day go through the calendar of
 * std::chrono, while weekday and time of day need just division and remainder, which works because
 * ticks are never negative.
 */
#include "engine/base/DateTime.h"

#include "engine/base/AnyValue.h"
#include "engine/base/Errors.h"

#include <chrono>

namespace {

// The division drops the time of day. Tick 0 gives day -719162 counted from 1970, which is 1
// January of year 1.
std::chrono::year_month_day Calendar(std::int64_t ticks) {
    return std::chrono::sys_days(std::chrono::days(ticks / DateTime::TicksPerDay - DateTime::DaysTo1970));
}

// Pads but never cuts: 7 with two digits becomes "07", 2024 with one stays "2024".
void AppendPadded(std::string& text, int value, std::size_t digits) {
    const std::string number = ToText(value);
    if (number.size() < digits)
        text.append(digits - number.size(), '0');
    text += number;
}

}  // namespace

DateTime::DateTime(std::int64_t ticks) : m_Ticks(ticks) {
    if (ticks < 0 || ticks > MaxTicks)
        throw RangeError("The calendar has no such time: " + ToText(ticks) + " ticks.");
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    const auto within = [](int value, int end) { return value >= 0 && value < end; };
    // The library keeps month and day in a byte each, so that 257 becomes 1: hence date.ok() isn't enough.
    if (year < 1 || year > 9999 || !within(month, 13) || !within(day, 32) || !date.ok() || !within(hour, 24) || !within(minute, 60) ||
        !within(second, 60) || !within(millisecond, 1000))
        throw RangeError("The calendar has no such date or time.");
    // Negative before 1970: 31 December 1969 is -1. Adding TicksTo1970 moves the start to year 1.
    const std::int64_t days = std::chrono::sys_days(date).time_since_epoch().count();
    m_Ticks = TicksTo1970 + days * TicksPerDay + ((hour * 60 + minute) * 60 + second) * TicksPerSecond + millisecond * TicksPerMillisecond;
}

int DateTime::Year() const { return int(Calendar(m_Ticks).year()); }
int DateTime::Month() const { return int(unsigned(Calendar(m_Ticks).month())); }
int DateTime::Day() const { return int(unsigned(Calendar(m_Ticks).day())); }
// Day 0 was a Monday, hence the 1 added: day 6 gives 7 % 7 = 0, a Sunday.
int DateTime::DayOfWeek() const { return int((m_Ticks / TicksPerDay + 1) % 7); }
int DateTime::Hour() const { return int(m_Ticks / (TicksPerSecond * 3600) % 24); }
int DateTime::Minute() const { return int(m_Ticks / (TicksPerSecond * 60) % 60); }
int DateTime::Second() const { return int(m_Ticks / TicksPerSecond % 60); }
int DateTime::Millisecond() const { return int(m_Ticks / TicksPerMillisecond % 1000); }

AnyValue DateTime::AsAny() const { return AnyValue::OfDate(m_Ticks); }

std::string ToText(const DateTime& date) { return ToText(date, "MM/dd/yyyy HH:mm:ss"); }

std::string ToText(const DateTime& date, std::string_view pattern) {
    std::string text;
    for (std::size_t i = 0; i < pattern.size();) {
        const char letter = pattern[i];
        // The length of a run of equal letters is the field's width. Quotes and backslashes set
        // their own count below, so that two quotes in a row are an empty literal.
        std::size_t count = 1;
        while (i + count < pattern.size() && pattern[i + count] == letter)
            ++count;
        switch (letter) {
        case 'y': AppendPadded(text, count <= 2 ? date.Year() % 100 : date.Year(), count); break;
        case 'M': AppendPadded(text, date.Month(), count); break;
        case 'd': AppendPadded(text, date.Day(), count); break;
        case 'H': AppendPadded(text, date.Hour(), count); break;
        // Maps 0 to 12, 12 to 12 and 13 to 1.
        case 'h': AppendPadded(text, (date.Hour() + 11) % 12 + 1, count); break;
        case 'm': AppendPadded(text, date.Minute(), count); break;
        case 's': AppendPadded(text, date.Second(), count); break;
        case 'f': {
            // A second has 10,000,000 ticks, thus seven digits. They are cut, not rounded:
            // 1,239,999 ticks with "fff" give "012"... as the padded text is "1239999", its first
            // three digits, "123".
            std::string decimals;
            AppendPadded(decimals, int(date.Ticks() % DateTime::TicksPerSecond), 7);
            text += decimals.substr(0, count);
            break;
        }
        case '\'':
        case '"': {
            // Without a closing quote, the rest of the pattern is literal text.
            const std::size_t end = pattern.find(letter, i + 1);
            text += pattern.substr(i + 1, end == pattern.npos ? end : end - i - 1);
            count = end == pattern.npos ? pattern.size() - i : end + 1 - i;
            break;
        }
        case '\\':
            // For a backslash at the very end, substr returns an empty text, and the loop ends as
            // i passes the size.
            text += pattern.substr(i + 1, 1);
            count = 2;
            break;
        default: text.append(count, letter);
        }
        i += count;
    }
    return text;
}
