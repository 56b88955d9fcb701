/*
 * Maps sponsor placements to their names and back. FormatPlacement fills a game format's number
 * into a name pattern and looks the result up in the table that NamesOf builds once.
 */
#include "Lark/Ads/Model/PlacementLark.h"

#include "Core/Format.h"

namespace Lark::Ads {

EnumNames const& NamesOf(PlacementLark)
{
    using enum PlacementLark;
    // A new enumerator needs its entry here too, spelled as the server spells it, or a lookup by
    // name won't find it.
    static EnumNames const names{
        {"None", None},
        {"StatisticsButton", StatisticsButton},
        {"RoundSummaryVideo", RoundSummaryVideo},
        {"RoundSummaryBanner", RoundSummaryBanner},
        {"StatisticsGoals", StatisticsGoals},
        {"StatisticsCategories", StatisticsCategories},
        {"StatisticsPutts", StatisticsPutts},
        {"StatisticsGIRs", StatisticsGIRs},
        {"StatisticsScores", StatisticsScores},
        {"StatisticsFairways", StatisticsFairways},
        {"CoursesView", CoursesView},
        {"PlayedRoundsView", PlayedRoundsView},
        {"MainMenuButton", MainMenuButton},
        {"GameviewTopBarIcon", GameviewTopBarIcon},
        {"GameFormatLeaderboardsLogo_13", GameFormatLeaderboardsLogo_13},
        {"GameFormatExtraLeaderboardsLogo_13", GameFormatExtraLeaderboardsLogo_13},
        {"GameFormatExtraLeaderboardsIcon_13", GameFormatExtraLeaderboardsIcon_13},
        {"GameSetupGameFormat_13_Icon", GameSetupGameFormat_13_Icon},
        {"GameFormatList_13_Icon", GameFormatList_13_Icon},
        {"GameFormat_13_AdvertiserLogo", GameFormat_13_AdvertiserLogo},
        {"GameFormatSettings_13_Icon", GameFormatSettings_13_Icon},
        {"GameFormatSettings_13_Background", GameFormatSettings_13_Background},
        {"GameFormatSettings_13_AdvertiserLogo", GameFormatSettings_13_AdvertiserLogo},
        {"GameSetupGameFormat_23_Icon", GameSetupGameFormat_23_Icon},
        {"GameFormatList_23_Icon", GameFormatList_23_Icon},
        {"GameFormat_23_AdvertiserLogo", GameFormat_23_AdvertiserLogo},
        {"GameFormatSettings_23_Icon", GameFormatSettings_23_Icon},
        {"GameFormatSettings_23_Background", GameFormatSettings_23_Background},
        {"GameFormatSettings_23_AdvertiserLogo", GameFormatSettings_23_AdvertiserLogo},
        {"appSponsorLogo", appSponsorLogo},
        {"appSponsorGameInfo", appSponsorGameInfo},
        {"appSponsorGameLeaderboard", appSponsorGameLeaderboard},
        {"appSponsorGameFeed", appSponsorGameFeed},
    };
    return names;
}

PlacementLark FormatPlacement(std::string_view pattern, int formatId)
{
    // The argument of NamesOf only picks the overload; its value isn't read.
    // "GameFormatList_{0}_Icon" with 13 becomes "GameFormatList_13_Icon", which is 2113.
    auto const value = NamesOf(PlacementLark{}).Find(Format::Text(pattern, formatId));
    // Format 7 has no entry and gives None, and the leaderboard logo has one for format 13 but not
    // for 23. AdElement::TryShow takes None as a request for its template's placement, so a caller
    // who wants nothing shown in that case must check for None first.
    return value ? PlacementLark(*value) : PlacementLark::None;
}

}
