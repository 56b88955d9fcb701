#pragma once

#include <optional>
#include <string>

namespace Lark::MathUtils {

bool Approximately(float a, float b, float limit = 0.00001f);
bool Approximately(double a, double b, double limit = 0.00001f);

// Where the value lies between the ends: 0 at the first, 1 at the second.
float Scale(float value, float min, float max);
float Scale01(float value, float min, float max); // Clamped to 0..1. 0 when the ends are equal.
// The same with the average mapped to the middle. A missing value also maps to the middle.
float ScaleByAverage(float min, float max, float average, std::optional<float> value);

// Smaller values get more decimals: "13", "0.5", "0.05", "0".
std::string ToSmallPercentage(float value);

}
