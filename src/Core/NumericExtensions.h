#pragma once

#include <string>

namespace Lark::NumericExtensions {

// Abbreviated for badges and counters: 9999, "12.3K", "1.2M". Rounds down.
std::string FormatNumber(int number);
// "1st", "22nd", "113th"; numbers below 1 get no suffix.
std::string ToOrdinalString(int number);

}
