#pragma once

#include <string>

#include "Core/EnumNames.h"

namespace Lark::Ads {

// A place in the application for which the ad server picks an ad.
enum class InHouseAdUnit {
    None = -1,
    Splash = 0,
    Feed = 1,
    Notifications = 2,
    BurgerMenu = 3,
    FriendsOnCourse = 4,
    LandingPage = 10,
    Leaderboards = 100,
    LeaderboardsCorner = 101,
    GameFeed = 110,
    GameFeedCorner = 111,
    GameSummary = 120,
    GameSummaryCorner = 121,
    ScoreEntryCorner = 131,
    GameInfoCorner = 141,
    PostHole1 = 200, // One for each hole: see PostHoleUnit.
    PostHole18 = 217,
    PostRound = 218,
    PostNineHole = 219,
};

InHouseAdUnit PostHoleUnit(int holeNumber); // None outside 1 to 18.

// The server's name for it. A unit without one is never requested.
std::string ToBackendString(InHouseAdUnit unit);

}
