/*
 * Turns hole numbers into ad units and ad units into the names the server knows.
 */
#include "Lark/Ads/Model/InHouseAdUnit.h"

namespace Lark::Ads {

using enum InHouseAdUnit;

InHouseAdUnit PostHoleUnit(int holeNumber)
{
    // Hole 1 gives 200 and hole 18 gives 217, so the values in between must stay free for the
    // other holes.
    return holeNumber >= 1 && holeNumber <= 18 ? InHouseAdUnit(int(PostHole1) + holeNumber - 1) : None;
}

std::string ToBackendString(InHouseAdUnit unit)
{
    // Unit 204 becomes "posthole5".
    if (unit >= PostHole1 && unit <= PostHole18)
        return "posthole" + std::to_string(int(unit) - int(PostHole1) + 1);
    static EnumNames const names{
        {"splash", Splash},
        {"feed", Feed},
        {"notifications", Notifications},
        {"friends-on-course", FriendsOnCourse},
        {"landing-page", LandingPage},
        {"leaderboard-corner", LeaderboardsCorner},
        {"gamefeed", GameFeed},
        {"gamefeed-corner", GameFeedCorner},
        {"gamesummary", GameSummary},
        {"score-entry-corner", ScoreEntryCorner},
        {"game-info-corner", GameInfoCorner},
        {"post-round", PostRound},
        {"post-nine-hole", PostNineHole},
    };
    // BurgerMenu, Leaderboards and GameSummaryCorner have no entry, so they give an empty string,
    // as None does.
    return std::string(names.NameOf(int(unit)).value_or(""));
}

}
