#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Record.h"

namespace Lark::Courses {

// A state or region of a country.
struct State {
    int64_t StateId = 0;
    std::string StateName;
    std::string StateCode;

    static MemberTable const& Members();
};

struct CountryObject {
    std::string CountryCode;
    int64_t CountryId = 0;
    std::string CountryName;
    std::string SlopeRule; // "US", "EU", "WHS" or "WHS_PHCP".
    std::vector<State> States;

    static MemberTable const& Members();
};

}
