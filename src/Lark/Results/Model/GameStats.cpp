#include "Lark/Results/Model/GameStats.h"

#include "Core/MemberTable.h"

namespace Lark::Results {

MemberTable const& CountryStats::Members()
{
    static auto const table = MemberTable::Of<CountryStats>({
        Field<&CountryStats::CountryCode>(),
        Field<&CountryStats::TotalRoundsPlayed>(),
    });
    return table;
}

MemberTable const& SeasonStats::Members()
{
    static auto const table = MemberTable::Of<SeasonStats>({
        Field<&SeasonStats::TotalRoundsPlayed>(),
        Field<&SeasonStats::HCPRoundsPlayed>(),
        Field<&SeasonStats::SimulatorRoundsPlayed>(),
    });
    return table;
}

SeasonStats GameStats::GetSeason(int year) const
{
    auto const key = std::to_string(year);
    return Seasonal && Seasonal->contains(key) ? Seasonal->at(key) : SeasonStats();
}

MemberTable const& GameStats::Members()
{
    static auto const table = MemberTable::Of<GameStats>({
        Field<&GameStats::TotalRoundsPlayed>(),
        Field<&GameStats::HCPRoundsPlayed>(),
        Field<&GameStats::SimulatorRoundsPlayed>(),
        Field<&GameStats::CoursesPlayed>(),
        Field<&GameStats::CountriesPlayed>(),
        Field<&GameStats::CountryStats>(),
        Field<&GameStats::Seasonal>(),
    });
    return table;
}

}
