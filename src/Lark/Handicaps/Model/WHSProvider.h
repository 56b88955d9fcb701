#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "Core/Record.h"

namespace Lark::Handicaps {

// Who keeps a golfer's handicap: the service of a national federation, or Lark itself. Some have several names.
enum class WHSProvider {
    Lark = 0, // No federation and no login.
    UHS = 1,
    FGU = UHS,
    SGL = UHS,
    SGF = 2,
    MGB = SGF,
    GIT = SGF,
    RFEG = 3,
    GSI = 4,
    DGU = 5,
};

EnumNames const& NamesOf(WHSProvider);

// Countries whose federation has a service.
namespace FederationCountry {
inline constexpr int64_t Denmark = 58;
inline constexpr int64_t Finland = 73;
inline constexpr int64_t Iceland = 99;
inline constexpr int64_t Spain = 196;
inline constexpr int64_t Sweden = 204;
}

namespace WHSProviderExtensions {

std::string ToServerString(WHSProvider provider); // "uhs", "sgf", "rfeg", "gsi", "dgu" or "lark".
WHSProvider FromServerString(std::string_view text); // Any of a provider's names, in any case. Lark for other texts.
WHSProvider FromCountry(int64_t countryId);

}

}
