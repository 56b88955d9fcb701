#pragma once

#include <string>

namespace Lark::NumericExtensions {

// Short, for badges and counters: 9999, "12.3K", "1.2M". Never more than it is.
std::string FormatNumber(int number);
// "1st", "22nd", "113th"; numbers below 1 stay bare.
std::string ToOrdinalString(int number);

}
