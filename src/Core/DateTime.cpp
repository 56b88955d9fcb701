/*
 * Calculates with dates and time spans, and reads and writes them as text. A DateTime holds its
 * moment as UTC ticks since the start of year 1, and beside it an offset in minutes. Year, Month,
 * Day and the like are worked out from the local ticks at each call, by way of CalendarOf, while
 * TicksOfDay goes the other way. New values come from FromUtcTicks, which keeps them in range.
 * Both Parse methods read with a Scanner and return nothing for text that doesn't fit.
 */
#include "Core/DateTime.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include <fmt/format.h>

namespace Lark {

namespace {

using namespace std::chrono;

constexpr int64_t DaysToUnixEpoch = 719'162; // From the first day of year 1.
constexpr int64_t UnixEpochTicks = DaysToUnixEpoch * TimeSpan::TicksPerDay;
constexpr int64_t MaxTicks = 3'652'059 * TimeSpan::TicksPerDay - 1; // The last moment of year 9999.

// Rounds down where plain division rounds toward zero: -1 by 10 gives -1, not 0. The divisor must
// be positive.
int64_t FloorDivide(int64_t value, int64_t divisor) { return value / divisor - (value % divisor < 0 ? 1 : 0); }

year_month_day CalendarOf(int64_t localTicks)
{
    // Local ticks can be negative, as an offset below zero may lead from the first hours of year 1
    // into the year before.
    return sys_days(days(FloorDivide(localTicks, TimeSpan::TicksPerDay) - DaysToUnixEpoch));
}

int64_t TicksOfDay(int year, int month, int day)
{
    // Months out of range carry over into the years.
    int64_t const months = int64_t(year) * 12 + month - 1;
    // Month 14 of 2023 makes 24289 months, which is 2024 with 1 left over: February 2024. The
    // clamp keeps the year within what std::chrono::year can hold.
    auto const first = sys_days(std::chrono::year(int(std::clamp<int64_t>(FloorDivide(months, 12), -9999, 19999)))
        / std::chrono::month(unsigned(months - FloorDivide(months, 12) * 12) + 1) / 1);
    // The day is simply added, so day 0 is the last of the month before and 32 January is 1
    // February.
    return (first.time_since_epoch().count() + DaysToUnixEpoch + day - 1) * TimeSpan::TicksPerDay;
}

// Reads a text from left to right.
struct Scanner {
    std::string_view Rest;

    // Moves on only if the character is there, so it also serves to test for optional parts.
    bool Skip(char character)
    {
        if (Rest.empty() || Rest.front() != character)
            return false;
        Rest.remove_prefix(1);
        return true;
    }

    // Exactly `digits` digits, or -1.
    int Number(size_t digits)
    {
        // A failure leaves Rest as it was. Callers find the -1 in their range checks.
        if (Rest.size() < digits)
            return -1;
        int value = 0;
        for (char const character : Rest.substr(0, digits)) {
            if (character < '0' || character > '9')
                return -1;
            value = value * 10 + (character - '0');
        }
        Rest.remove_prefix(digits);
        return value;
    }

    size_t CountDigits() const { return std::min(Rest.find_first_not_of("0123456789"), Rest.size()); }

    // The digits after the decimal point as ticks. What is finer than a tick is dropped.
    int64_t Fraction()
    {
        size_t const digits = CountDigits();
        int64_t ticks = 0;
        // Always seven places, filled up with zeros: "5" gives 5000000 ticks, and "12345678" gives
        // 1234567.
        for (size_t i = 0; i < 7; ++i)
            ticks = ticks * 10 + (i < digits ? Rest[i] - '0' : 0);
        Rest.remove_prefix(digits);
        return ticks;
    }
};

void AppendFraction(std::string& text, int64_t ticks)
{
    if (ticks == 0)
        return;
    text += fmt::format(".{:07}", ticks);
    // 5000000 ticks become ".5". Some digit isn't zero here, so the point is never left alone at
    // the end.
    text.erase(text.find_last_not_of('0') + 1);
}

}

std::optional<TimeSpan> TimeSpan::Parse(std::string_view text)
{
    Scanner scanner{text};
    bool const isNegative = scanner.Skip('-');

    int64_t days = 0;
    size_t digits = scanner.CountDigits();
    if (digits == 0 || digits > 8)
        return std::nullopt;
    // What follows decides the meaning of the first number: "5" is five days, "5.03:00" five days
    // and three hours, "05:30" five and a half hours.
    int64_t hours = scanner.Number(digits);
    if (scanner.Rest.empty()) // A number alone counts days.
        return FromTicks((isNegative ? -hours : hours) * TicksPerDay);
    if (scanner.Skip('.')) {
        days = hours;
        digits = scanner.CountDigits();
        hours = digits > 2 ? -1 : scanner.Number(digits);
    }
    if (hours < 0 || hours > 23 || !scanner.Skip(':'))
        return std::nullopt;
    int const minutes = scanner.Number(2);
    int const seconds = scanner.Skip(':') ? scanner.Number(2) : 0;
    int64_t const fraction = scanner.Skip('.') ? scanner.Fraction() : 0;
    if (minutes < 0 || minutes > 59 || seconds < 0 || seconds > 59 || !scanner.Rest.empty())
        return std::nullopt;

    // The sign counts for the whole sum: "-1.12:00" is minus one and a half days.
    int64_t const ticks =
        days * TicksPerDay + hours * TicksPerHour + minutes * TicksPerMinute + seconds * TicksPerSecond + fraction;
    return FromTicks(isNegative ? -ticks : ticks);
}

std::string TimeSpan::ToText() const
{
    // Takes the absolute value of each part, not of the whole, because the lowest int64_t has no
    // positive counterpart. Minus 90 minutes gives 1 and 30, and the sign is written once in
    // front.
    auto const part = [this](int64_t unit, int64_t count) { return std::abs(_ticks / unit % count); };
    std::string text = _ticks < 0 ? "-" : "";
    if (int64_t const days = std::abs(_ticks / TicksPerDay))
        text += fmt::format("{}.", days);
    text +=
        fmt::format("{:02}:{:02}:{:02}", part(TicksPerHour, 24), part(TicksPerMinute, 60), part(TicksPerSecond, 60));
    AppendFraction(text, part(1, TicksPerSecond));
    return text;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, TimeSpan offset)
{
    // The parts are clock time at the offset, which is subtracted to get UTC: 12:00 at +02:00 is
    // 10:00 UTC.
    int64_t const local = TicksOfDay(year, month, day) + TimeSpan(hour, minute, second).Ticks();
    *this = FromUtcTicks(local - offset.Ticks(), offset);
}

DateTime DateTime::FromUtcTicks(int64_t ticks, TimeSpan offset)
{
    DateTime time;
    // Moments outside the years 1 to 9999 stop at the nearest end instead of failing. Offsets are
    // cut to whole minutes and to 14 hours either way.
    time._utcTicks = std::clamp<int64_t>(ticks, 0, MaxTicks);
    time._offsetMinutes = int32_t(std::clamp<int64_t>(offset.Ticks() / TimeSpan::TicksPerMinute, -14 * 60, 14 * 60));
    return time;
}

DateTime DateTime::FromUnixSeconds(double seconds)
{
    return FromUtcTicks(UnixEpochTicks, {}) + TimeSpan::FromSeconds(seconds);
}

DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds)
{
    // Limits the number before it is multiplied, so that the product can't overflow. FromUtcTicks
    // then does the exact clamping.
    constexpr int64_t Limit = MaxTicks / TimeSpan::TicksPerMillisecond;
    return FromUtcTicks(UnixEpochTicks + std::clamp(milliseconds, -Limit, Limit) * TimeSpan::TicksPerMillisecond);
}

std::optional<DateTime> DateTime::Parse(std::string_view text)
{
    Scanner scanner{text};
    int const year = scanner.Number(4);
    // Takes "2024-05-01" and "20240501", but no mixture: the second dash is required if the first
    // is there, and otherwise fails the day.
    bool const hasDashes = scanner.Skip('-');
    int const month = scanner.Number(2);
    if (hasDashes && !scanner.Skip('-'))
        return std::nullopt;
    int const day = scanner.Number(2);
    if (year < 1 || month < 1 || month > 12 || day < 1 || day > DaysInMonth(year, month))
        return std::nullopt;

    int64_t time = 0;
    int64_t offset = 0;
    if (scanner.Skip('T') || scanner.Skip('t') || scanner.Skip(' ')) {
        int const hour = scanner.Number(2);
        // Minutes are required after the hour, seconds aren't: "T12" fails and "T12:30" passes.
        int const minute = scanner.Skip(':') ? scanner.Number(2) : -1;
        int const second = scanner.Skip(':') ? scanner.Number(2) : 0;
        int64_t const fraction = scanner.Skip('.') || scanner.Skip(',') ? scanner.Fraction() : 0;
        if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
            return std::nullopt;
        time = TimeSpan(hour, minute, second).Ticks() + fraction;
    }
    // The minus is only looked at here, as the next line still needs it for the sign.
    if (scanner.Skip('+') || scanner.Rest.starts_with('-')) {
        bool const isNegative = scanner.Skip('-');
        int const hours = scanner.Number(2);
        // The colon and the minutes may be missing: "+02:00", "+0200" and "+02" mean the same.
        scanner.Skip(':');
        int const minutes = scanner.Rest.empty() ? 0 : scanner.Number(2);
        if (hours < 0 || hours > 14 || minutes < 0 || minutes > 59)
            return std::nullopt;
        offset = TimeSpan(hours, minutes, 0).Ticks() * (isNegative ? -1 : 1);
    } else if (!scanner.Skip('Z')) {
        // A text without any zone counts as UTC, just like one with Z.
        scanner.Skip('z');
    }
    if (!scanner.Rest.empty())
        return std::nullopt;
    return FromUtcTicks(TicksOfDay(year, month, day) + time - offset, TimeSpan::FromTicks(offset));
}

std::string DateTime::ToText() const
{
    auto const date = CalendarOf(LocalTicks());
    auto const time = TimeOfDay();
    std::string text = fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", int(date.year()), unsigned(date.month()),
        unsigned(date.day()), time.Hours(), time.Minutes(), time.Seconds());
    AppendFraction(text, time.Ticks() % TimeSpan::TicksPerSecond);
    // The sign is written separately, since -30 minutes has 0 hours and would lose it: "-00:30".
    // UTC is written as "+00:00".
    int const minutes = std::abs(_offsetMinutes);
    text += fmt::format("{}{:02}:{:02}", _offsetMinutes < 0 ? '-' : '+', minutes / 60, minutes % 60);
    return text;
}

double DateTime::UnixSeconds() const { return double(_utcTicks - UnixEpochTicks) / TimeSpan::TicksPerSecond; }

int64_t DateTime::UnixMilliseconds() const
{
    // Rounds down before 1970 too: one tick before the epoch is millisecond -1, not 0.
    return FloorDivide(_utcTicks - UnixEpochTicks, TimeSpan::TicksPerMillisecond);
}

int DateTime::Year() const { return int(CalendarOf(LocalTicks()).year()); }

int DateTime::Month() const { return int(unsigned(CalendarOf(LocalTicks()).month())); }

int DateTime::Day() const { return int(unsigned(CalendarOf(LocalTicks()).day())); }

Lark::DayOfWeek DateTime::DayOfWeek() const
{
    // c_encoding counts from Sunday as 0 to Saturday as 6, and the enum is cast from that number.
    return Lark::DayOfWeek(weekday(sys_days(CalendarOf(LocalTicks()))).c_encoding());
}

int DateTime::DayOfYear() const
{
    // Both sides are local midnights, so the division leaves no remainder. 1 January is day 1.
    return int((Date().LocalTicks() - TicksOfDay(Year(), 1, 1)) / TimeSpan::TicksPerDay) + 1;
}

TimeSpan DateTime::TimeOfDay() const
{
    int64_t const ticks = LocalTicks();
    // Rounding down keeps the result from 0 to just under a day, even for negative local ticks.
    return TimeSpan::FromTicks(ticks - FloorDivide(ticks, TimeSpan::TicksPerDay) * TimeSpan::TicksPerDay);
}

DateTime DateTime::Date() const { return *this - TimeOfDay(); }

// Keeps the clock time and changes the moment: 12:00 at +00:00 becomes 12:00 at +02:00, which is
// two hours earlier.
DateTime DateTime::WithOffset(TimeSpan offset) const { return FromUtcTicks(LocalTicks() - offset.Ticks(), offset); }

DateTime DateTime::AddMonths(int count) const
{
    auto const date = CalendarOf(LocalTicks());
    // Counts months from year 0, so 12 is January of year 1 and the upper limit December 9999.
    int64_t const months =
        std::clamp<int64_t>(int64_t(int(date.year())) * 12 + unsigned(date.month()) - 1 + count, 12, 9999 * 12 + 11);
    int const year = int(months / 12);
    int const month = int(months % 12) + 1;
    // A day that the new month lacks becomes its last: 31 January plus one month is 28 or 29
    // February. Going back a month then doesn't return to the 31st.
    int const day = std::min(int(unsigned(date.day())), DaysInMonth(year, month));
    return FromUtcTicks(TicksOfDay(year, month, day) + TimeOfDay().Ticks() - Offset().Ticks(), Offset());
}

int DateTime::DaysInMonth(int year, int month)
{
    if (month == 2)
        return IsLeapYear(year) ? 29 : 28;
    // Expects a month from 1 to 12. It doesn't check, and any other number gives 31.
    return month == 4 || month == 6 || month == 9 || month == 11 ? 30 : 31;
}

DateTime operator+(DateTime time, TimeSpan span)
{
    // Limited before adding, so the sum can't overflow. A span of this size reaches either end
    // from anywhere, so no result changes.
    int64_t const ticks = std::clamp(span.Ticks(), -MaxTicks, MaxTicks);
    return DateTime::FromUtcTicks(time._utcTicks + ticks, time.Offset());
}

}
