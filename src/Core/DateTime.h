#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Lark {

// A length of time in steps of 100 nanoseconds, negative ones included.
class TimeSpan {
public:
    static constexpr int64_t TicksPerMillisecond = 10'000;
    static constexpr int64_t TicksPerSecond = 1000 * TicksPerMillisecond;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

    constexpr TimeSpan() = default;
    constexpr TimeSpan(int hours, int minutes, int seconds)
        : _ticks(hours * TicksPerHour + minutes * TicksPerMinute + seconds * TicksPerSecond)
    {
    }

    static constexpr TimeSpan FromTicks(int64_t ticks)
    {
        TimeSpan span;
        span._ticks = ticks;
        return span;
    }
    static constexpr TimeSpan FromMilliseconds(double value) { return From(value, TicksPerMillisecond); }
    static constexpr TimeSpan FromSeconds(double value) { return From(value, TicksPerSecond); }
    static constexpr TimeSpan FromMinutes(double value) { return From(value, TicksPerMinute); }
    static constexpr TimeSpan FromHours(double value) { return From(value, TicksPerHour); }
    static constexpr TimeSpan FromDays(double value) { return From(value, TicksPerDay); }

    // "[-][days.]hours:minutes[:seconds[.fraction]]"
    static std::optional<TimeSpan> Parse(std::string_view text);
    std::string ToText() const;

    constexpr int64_t Ticks() const { return _ticks; }

    // The whole length in one unit.
    constexpr double TotalMilliseconds() const { return double(_ticks) / TicksPerMillisecond; }
    constexpr double TotalSeconds() const { return double(_ticks) / TicksPerSecond; }
    constexpr double TotalMinutes() const { return double(_ticks) / TicksPerMinute; }
    constexpr double TotalHours() const { return double(_ticks) / TicksPerHour; }
    constexpr double TotalDays() const { return double(_ticks) / TicksPerDay; }

    // The parts that make up the length: 90 minutes are 1 hour and 30 minutes.
    constexpr int Days() const { return int(_ticks / TicksPerDay); }
    constexpr int Hours() const { return int(_ticks / TicksPerHour % 24); }
    constexpr int Minutes() const { return int(_ticks / TicksPerMinute % 60); }
    constexpr int Seconds() const { return int(_ticks / TicksPerSecond % 60); }
    constexpr int Milliseconds() const { return int(_ticks / TicksPerMillisecond % 1000); }

    constexpr TimeSpan operator-() const { return FromTicks(-_ticks); }
    constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

    friend constexpr TimeSpan operator+(TimeSpan left, TimeSpan right) { return FromTicks(left._ticks + right._ticks); }
    friend constexpr TimeSpan operator-(TimeSpan left, TimeSpan right) { return FromTicks(left._ticks - right._ticks); }
    friend constexpr TimeSpan operator*(TimeSpan span, int64_t factor) { return FromTicks(span._ticks * factor); }
    friend constexpr auto operator<=>(TimeSpan, TimeSpan) = default;

private:
    // Clamps values that are out of range.
    static constexpr TimeSpan From(double value, int64_t unit)
    {
        double const ticks = value * double(unit);
        if (ticks != ticks)
            return {};
        if (ticks >= 9.2e18 || ticks <= -9.2e18)
            return FromTicks(ticks > 0 ? INT64_MAX : -INT64_MAX);
        return FromTicks(int64_t(ticks + (ticks < 0 ? -0.5 : 0.5)));
    }

    int64_t _ticks = 0;
};

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

// An instant together with the offset of the clock that it was read from, from year 1 to 9999.
// Instants compare whatever their offsets: 14:00 at +02:00 equals 12:00 at +00:00.
// The default is the first moment of year 1, which stands for "no date" where a record has no optional one.
class DateTime {
public:
    constexpr DateTime() = default;

    // What the clock shows at that offset. Fields out of range carry over: minute 75 is a quarter past the next hour.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, TimeSpan offset = {});

    static DateTime FromUnixSeconds(double seconds);
    static DateTime FromUnixMilliseconds(int64_t milliseconds);
    static DateTime FromUtcTicks(int64_t ticks, TimeSpan offset = {});

    // ISO 8601: "2026-05-01T14:37:52.25+02:00". Without an offset the text means UTC, without a time midnight.
    static std::optional<DateTime> Parse(std::string_view text);
    std::string ToText() const;

    double UnixSeconds() const;
    int64_t UnixMilliseconds() const;
    TimeSpan Offset() const { return TimeSpan::FromTicks(_offsetMinutes * TimeSpan::TicksPerMinute); }
    bool IsDefault() const { return _utcTicks == 0; }

    // What the clock and the calendar show.
    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    Lark::DayOfWeek DayOfWeek() const;
    int DayOfYear() const;
    TimeSpan TimeOfDay() const;
    DateTime Date() const; // Midnight of the same day, same offset.

    // The same instant on another clock.
    DateTime ToOffset(TimeSpan offset) const { return FromUtcTicks(_utcTicks, offset); }
    DateTime ToUtc() const { return FromUtcTicks(_utcTicks); }
    // The same reading of the clock at another offset, which is another instant.
    DateTime WithOffset(TimeSpan offset) const;

    DateTime AddMilliseconds(double count) const { return *this + TimeSpan::FromMilliseconds(count); }
    DateTime AddSeconds(double count) const { return *this + TimeSpan::FromSeconds(count); }
    DateTime AddMinutes(double count) const { return *this + TimeSpan::FromMinutes(count); }
    DateTime AddHours(double count) const { return *this + TimeSpan::FromHours(count); }
    DateTime AddDays(double count) const { return *this + TimeSpan::FromDays(count); }
    DateTime AddMonths(int count) const; // The last day of a shorter month: January 31 becomes February 28.
    DateTime AddYears(int count) const { return AddMonths(12 * count); }

    static int DaysInMonth(int year, int month);
    static bool IsLeapYear(int year) { return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0); }

    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
    friend DateTime operator+(DateTime time, TimeSpan span);
    friend DateTime operator-(DateTime time, TimeSpan span) { return time + -span; }
    friend TimeSpan operator-(DateTime left, DateTime right)
    {
        return TimeSpan::FromTicks(left._utcTicks - right._utcTicks);
    }
    friend bool operator==(DateTime left, DateTime right) { return left._utcTicks == right._utcTicks; }
    friend auto operator<=>(DateTime left, DateTime right) { return left._utcTicks <=> right._utcTicks; }

private:
    int64_t LocalTicks() const { return _utcTicks + _offsetMinutes * TimeSpan::TicksPerMinute; }

    int64_t _utcTicks = 0;
    int32_t _offsetMinutes = 0;
};

}
