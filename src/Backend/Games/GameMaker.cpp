/*
 * Puts together the whole record of a one-round game in memory, from the course's scorecard and
 * the stored data of each golfer. The parts are tied by ids: the group names its round, the
 * players name their team, and each place names its golfer. None of these ids is noted with
 * AddGamePart here, yet CheckGame refuses ids that aren't, so whoever stores the game has to see
 * to that.
 */
#include "Backend/Games/GameMaker.h"

#include <array>

#include "Backend/Courses/Courses.h"
#include "Backend/Time.h"
#include "Backend/Users/Users.h"

namespace Lark::Backend {

namespace {

JsonObject Format(int id)
{
    return {{"Id", id}, {"UseHandicaps", true}, {"UsePlayingHandicaps", false}, {"HandicapPercentage", 100},
        {"TieBreakRule", "countback"}, {"StablefordType", "regular"}};
}

std::string GenderName(JsonObject const& user)
{
    // The order is that of the numbers stored for users, so 2 is "female". Any number outside 0 to
    // 3 makes at() throw, a negative one too, since it turns into a huge index.
    static constexpr std::array names{"unknown", "male", "female", "other"};
    return names.at(size_t(Integer(user, "Gender")));
}

}

// There must be at least one golfer, because the first becomes the creator.
Game MakeGame(Database& database, std::vector<int64_t> const& userIds, int64_t courseId, int64_t start,
    int primaryFormat, int sideFormat)
{
    JsonObject const course = ShowCourse(database, courseId, CourseDetail::WithScorecard);
    // Refers into `course`, which therefore has to live until the round is built.
    Json const& defaultTee = Member(course.at("Scorecard"), "DefaultTeeboxId");
    int64_t const roundId = MakeGameId(database);
    // Cut down to the full minute: 1000 seconds become 960. Round, group and game share this text,
    // so they start together.
    std::string const startText = ToIso(start / 60 * 60);

    JsonObject const team{{"Id", MakeTeamId(database)}, {"Name", "TEAM 1"}, {"Status", ""}, {"IsDeleted", false}};
    JsonArray players, places;
    for (int64_t const userId : userIds) {
        JsonObject const user = ReadUser(database, userId);
        std::string const gender = GenderName(user);
        // Counted before the golfer is added, so the first gets 1. The order in the team and in
        // the group is the same.
        int const order = int(players.size()) + 1;
        players.push_back(JsonObject{{"UserId", userId}, {"FirstName", user.at("firstName")},
            {"LastName", user.at("lastName")}, {"Gender", gender}, {"IsTemporary", false}, {"Email", ""},
            {"Hcp", user.at("Hcp")}, {"HomeClubId", user.at("HomeClubId")}, {"CountryId", user.at("CountryId")},
            {"Team", JsonObject{{"Id", team.at("Id")}, {"Order", order}}}, {"Status", ""}, {"IsDeleted", false}});
        // Only "female" gets the women's tee. Unknown and other genders play from the men's.
        places.push_back(JsonObject{{"UserId", userId}, {"Hcp", user.at("Hcp")},
            {"TeeboxId", Member(defaultTee, gender == "female" ? "Women" : "Men")}, {"HcpStatus", "NONE"},
            {"Order", order}, {"Status", ""}, {"IsDeleted", false}});
    }

    // GroupSize is merely a setting here: five golfers still share the one group. A course with
    // fewer than 18 holes on its card is played as "f9".
    JsonObject const settings{{"IsScoringDisabled", false}, {"HideFinalHoles", 0}, {"IsSimulator", false},
        {"GroupSize", 4}, {"DefaultStartHole", 1},
        {"HolesToPlay", List(course.at("Scorecard"), "Holes").size() < 18 ? "f9" : "18"}, {"DisableGPS", false},
        {"DisableAds", false}, {"ShowFlags", false}, {"UseStartTimes", false}, {"StartTimeInterval", 600}};
    JsonObject const contests{
        {"ClosestToPin", JsonArray()}, {"LongestDrive", JsonArray()}, {"StraightestDrive", JsonArray()}};
    JsonObject const round{{"Id", roundId}, {"CourseId", courseId}, {"StartTime", startText},
        {"DefaultTeeboxId", defaultTee}, {"IsDeleted", false}, {"PrimaryGame", primaryFormat},
        {"SecondaryGame", sideFormat}, {"PrimaryConfig", Format(primaryFormat)},
        {"SecondaryConfig", Format(sideFormat)}, {"GenericConfig", settings}, {"Contests", contests},
        {"State", nullptr}, {"IsConfigured", true}, {"IsCompleted", nullptr}};
    // The places are moved into the group, so `places` can't be used after this.
    JsonObject const group{{"Id", MakeGameId(database)}, {"RoundId", roundId}, {"Name", "Group 1"}, {"StartHole", 1},
        {"Status", "open"}, {"IsDeleted", false}, {"StartTime", startText}, {"Players", std::move(places)}};

    Game game{.Id = MakeGameId(database), .CreatorId = userIds.front()};
    game.Record = {{"Name", course.at("ClubName")}, {"IsPrivate", false}, {"IsConfigured", true},
        {"StartTime", startText}, {"PlayerLimit", 0}, {"Description", ""}, {"NameDisplayMode", ""},
        {"ForceRoundScoreVerification", false}, {"SlopeRule", "WHS"}, {"TournamentType", nullptr},
        {"Rounds", JsonArray{round}}, {"Groups", JsonArray{group}}, {"Teams", JsonArray{team}},
        {"Players", std::move(players)}};
    return game;
}

}
