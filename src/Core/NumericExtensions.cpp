/*
 * Turns whole numbers into short display texts.
 */
#include "Core/NumericExtensions.h"

#include <cmath>

#include "Core/Format.h"

namespace Lark::NumericExtensions {

std::string FormatNumber(int number)
{
    // Rounds down, so a count is never overstated: 1,290,000 gives "1.2M" and 999,999 gives
    // "999.9K".
    if (number >= 1'000'000)
        return Format::Number(std::floor(float(number) / 100'000) / 10, "0.#M");
    if (number >= 10'000)
        return Format::Number(std::floor(float(number) / 100) / 10, "0.#K");
    return std::to_string(number);
}

std::string ToOrdinalString(int number)
{
    auto const text = std::to_string(number);
    if (number < 1)
        return text;
    int const lastTwo = number % 100;
    // 11 to 13 take "th" whatever their last digit: 112 gives "112th", but 22 gives "22nd".
    int const last = lastTwo >= 11 && lastTwo <= 13 ? 0 : number % 10;
    return text + (last == 1 ? "st" : last == 2 ? "nd" : last == 3 ? "rd" : "th");
}

}
