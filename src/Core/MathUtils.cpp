/*
 * Compares floating-point numbers with a tolerance, maps values onto 0 to 1 and formats
 * percentages.
 */
#include "Core/MathUtils.h"

#include <algorithm>
#include <cmath>

#include "Core/Format.h"

namespace Lark::MathUtils {

bool Approximately(float a, float b, float limit) { return std::abs(a - b) < limit; }
bool Approximately(double a, double b, double limit) { return std::abs(a - b) < limit; }

float Scale(float value, float min, float max) { return (value - min) / (max - min); }

float Scale01(float value, float min, float max)
{
    // Equal bounds would make Scale divide by zero.
    return min == max ? 0 : std::clamp(Scale(value, min, max), 0.f, 1.f);
}

float ScaleByAverage(float min, float max, float average, std::optional<float> value)
{
    if (!value || Approximately(*value, average))
        return 0.5f;
    // Each side of the average fills half the range: with min 0, max 100 and average 20, a value
    // of 10 gives 0.25 and 60 gives 0.75.
    if (*value < average)
        return std::clamp(Scale(*value, min, average), 0.f, 1.f) / 2;
    return std::clamp(Scale(*value, average, max), 0.f, 1.f) / 2 + 0.5f;
}

std::string ToSmallPercentage(float value)
{
    if (Approximately(value, 0.f))
        return "0";
    return Format::Number(value, value < 0.1f ? "F2" : value < 1 ? "F1" : "F0");
}

}
