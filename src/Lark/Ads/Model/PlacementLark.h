#pragma once

#include <string_view>

#include "Core/EnumNames.h"

namespace Lark::Ads {

// A fixed place for a sponsor's picture. The server names it as it is written here.
enum class PlacementLark {
    None = -1,
    StatisticsButton = 11,
    RoundSummaryVideo = 100,
    RoundSummaryBanner = 101,
    StatisticsGoals = 200,
    StatisticsCategories = 201,
    StatisticsPutts = 210,
    StatisticsGIRs = 211,
    StatisticsScores = 212,
    StatisticsFairways = 213,
    CoursesView = 300,
    PlayedRoundsView = 400,
    MainMenuButton = 501,
    GameviewTopBarIcon = 601,
    GameFormatLeaderboardsLogo_13 = 1413,
    GameFormatExtraLeaderboardsLogo_13 = 1513,
    GameFormatExtraLeaderboardsIcon_13 = 1613,
    GameSetupGameFormat_13_Icon = 2013,
    GameFormatList_13_Icon = 2113,
    GameFormat_13_AdvertiserLogo = 2213,
    GameFormatSettings_13_Icon = 2313,
    GameFormatSettings_13_Background = 2413,
    GameFormatSettings_13_AdvertiserLogo = 2513,
    GameSetupGameFormat_23_Icon = 2023,
    GameFormatList_23_Icon = 2123,
    GameFormat_23_AdvertiserLogo = 2223,
    GameFormatSettings_23_Icon = 2323,
    GameFormatSettings_23_Background = 2423,
    GameFormatSettings_23_AdvertiserLogo = 2523,
    // These come with a game or a post.
    appSponsorLogo = 3000,
    appSponsorGameInfo = 3010,
    appSponsorGameLeaderboard = 3020,
    appSponsorGameFeed = 3030,
};
EnumNames const& NamesOf(PlacementLark);

// FormatPlacement("GameFormatList_{0}_Icon", 13). None when the format has no such placement.
PlacementLark FormatPlacement(std::string_view pattern, int formatId);

}
