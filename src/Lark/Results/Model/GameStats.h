#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Core/Record.h"

namespace Lark::Results {

struct CountryStats {
    std::string CountryCode;
    int TotalRoundsPlayed = 0;

    static MemberTable const& Members();
};

struct SeasonStats {
    int TotalRoundsPlayed = 0;
    int HCPRoundsPlayed = 0;
    int SimulatorRoundsPlayed = 0;

    static MemberTable const& Members();
};

// How many rounds a user has played.
struct GameStats {
    int TotalRoundsPlayed = 0;
    int HCPRoundsPlayed = 0;
    int SimulatorRoundsPlayed = 0;
    int CoursesPlayed = 0;
    int CountriesPlayed = 0;
    std::vector<Results::CountryStats> CountryStats;
    std::optional<std::map<std::string, SeasonStats>> Seasonal; // By year. None until the counts are known.

    static GameStats Empty() { return {}; }

    SeasonStats GetSeason(int year) const; // All zero for a year without rounds.

    static MemberTable const& Members();
};

}
