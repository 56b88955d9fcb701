/*
 * Converts handicaps between the stored number, the server's text and the text that people read
 * and type. Text is first made into a Handicap, so the constructor's limits apply before it is
 * written in another form.
 */
#include "Lark/Handicaps/Model/Handicap.h"

#include <algorithm>
#include <cmath>

#include <fmt/format.h>

#include "Core/Format.h"
#include "Core/StringExtensions.h"

namespace Lark::Handicaps {

// Stored values are negated, so Highest is the smaller number and serves as the lower bound of the
// clamp: -60 becomes -54, and 12 becomes 10.
static constexpr float Highest = -54;
static constexpr float LowestPlus = 10;

Handicap::Handicap(float newValue, bool isPlayingHcp)
    : Value(isPlayingHcp ? newValue : std::clamp(newValue, Highest, LowestPlus))
{
}

double Handicap::ToDecimal() const { return StringExtensions::AsDouble(ToServerString()); }

// The test for 0 also catches negative zero, which FromUserString makes from 0 and which would be
// written as -0.
std::string Handicap::ToServerString() const
{
    // The shortest text that reads back as the same number.
    return Value == 0 ? "0" : fmt::format("{}", Value);
}

std::string Handicap::ToUserString(std::string_view decimalFormat) const
{
    std::string const text = Format::Number(std::abs(Value), decimalFormat);
    return Value > 0 ? "+" + text : text;
}

Handicap Handicap::FromServerString(std::string_view serverString)
{
    return Handicap(StringExtensions::AsFloat(serverString), /*isPlayingHcp=*/false);
}

Handicap Handicap::FromUserString(std::string_view userString)
{
    std::string text(userString);
    std::ranges::replace(text, ',', '.');
    std::ranges::replace(text, '+', '-'); // People write a plus handicap with either sign.
    // 18,5 is read as 18.5 and stored as -18.5. +2 has become -2 by now and is stored as 2.
    return Handicap(-StringExtensions::AsFloat(text), /*isPlayingHcp=*/false);
}

std::string Handicap::HcpToUserString(float hcp, std::string_view format)
{
    return Handicap(hcp, /*isPlayingHcp=*/false).ToUserString(format);
}

std::string Handicap::PlayingHcpToString(float playingHcp)
{
    return Handicap(playingHcp, /*isPlayingHcp=*/true).ToUserString("N0");
}

std::string Handicap::UserToServerString(std::string_view userString)
{
    return FromUserString(userString).ToServerString();
}

std::string Handicap::ServerToUserString(std::string_view serverString)
{
    return FromServerString(serverString).ToUserString("N1");
}

std::string Handicap::ValidateUserString(std::string_view userString)
{
    return FromUserString(userString).ToUserString("N1");
}

std::string HCPUtils::GroupByHcp(float hcp)
{
    // The tests run from the lowest handicap up, so each relies on the ones before it. -4.5 isn't
    // above -4.5, so it falls in the second band.
    if (hcp > -4.5f)
        return "-5 - 4,4";
    if (hcp > -11.5f)
        return "4,5 - 11,4";
    if (hcp > -18.5f)
        return "11,5 - 18,4";
    if (-hcp < 26.6f)
        return "18,5 - 26,5";
    if (hcp > -37)
        return "26,5 - 36,9";
    return "37 - 54";
}

}
