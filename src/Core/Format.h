// Numbers, dates and spans as text, by pattern.
//
//     Format::Text("{0}:{1:00}", hours, minutes)      "9:05"
//     Format::Number(12345.678, "N1")                 "12,345.7"
//     Format::Number(-0.5, "+0.0;-0.0;E")             "-0.5"
//     Format::Date(time, "dd.MM.yyyy")                "01.05.2026"
//
// Numbers: N0 F1 P0 D2 G with the count of decimals or digits, or patterns of 0 # . , % and texts, with up to three
// parts for positive, negative and zero. Halves are rounded away from zero: 4.25 is "4.3" with one decimal. Dates: d D
// t T g G s, or patterns of yyyy MM MMM MMMM dd ddd dddd HH hh mm ss fff tt zzz and texts.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "Core/DateTime.h"

namespace Lark {

// A region's date formats. Numbers are formatted the same in all regions.
struct Culture {
    std::string ShortDate = "MM/dd/yyyy";
    std::string LongDate = "dddd, dd MMMM yyyy";
    std::string ShortTime = "HH:mm";
    std::string LongTime = "HH:mm:ss";
    std::array<std::string, 12> Months = {"January", "February", "March", "April", "May", "June", "July", "August",
        "September", "October", "November", "December"};
    std::array<std::string, 12> ShortMonths = {
        "Jan", "Feb", "Mar", "Apr", "May", "Jun", "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    std::array<std::string, 7> Days = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    std::array<std::string, 7> ShortDays = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    std::array<std::string, 2> HalfDays = {"AM", "PM"};

    static Culture const& Invariant();
};

namespace Format {

    // An argument for a placeholder such as {0}. An empty optional gives an empty string.
class Argument {
public:
    Argument(bool value) : _kind(Kind::Bool), _integer(value) {}
    template<std::integral T>
    Argument(T value) : _kind(Kind::Integer), _integer(int64_t(value))
    {
    }
    Argument(double value) : _kind(Kind::Double), _real(value) {}
    Argument(float value) : _kind(Kind::Float), _real(value) {}
    Argument(std::string_view value) : _kind(Kind::Text), _text(value) {}
    Argument(std::string const& value) : Argument(std::string_view(value)) {}
    Argument(char const* value) : Argument(std::string_view(value)) {}
    Argument(DateTime value) : _kind(Kind::Date), _date(value) {}
    Argument(TimeSpan value) : _kind(Kind::Span), _integer(value.Ticks()) {}
    template<typename T>
    Argument(std::optional<T> const& value) : Argument(value ? Argument(*value) : Argument(std::string_view()))
    {
    }

    std::string ToText(std::string_view pattern) const;

private:
    enum class Kind : uint8_t { Bool, Integer, Double, Float, Text, Date, Span };

    Kind _kind;
    int64_t _integer = 0;
    double _real = 0;
    std::string_view _text;
    DateTime _date;
};

std::string Number(int64_t value, std::string_view pattern = {});
std::string Number(double value, std::string_view pattern = {});
std::string Number(float value, std::string_view pattern = {});
inline std::string Number(int value, std::string_view pattern = {}) { return Number(int64_t(value), pattern); }

std::string Date(DateTime time, std::string_view pattern, Culture const& culture = Culture::Invariant());

    // Patterns of d hh mm ss fff, in which texts are quoted or follow a backslash: "hh\\:mm".
std::string Span(TimeSpan span, std::string_view pattern = {});

    // Replaces {0} and {1:F1} by the arguments; {{ and }} are literal braces. A placeholder without an argument is
    // kept.
std::string TextOf(std::string_view pattern, std::initializer_list<Argument> arguments);

template<typename... Args>
std::string Text(std::string_view pattern, Args const&... args)
{
    return TextOf(pattern, {Argument(args)...});
}

}

}
