/*
 * Decides what a client may write into a game, and throws a Refusal for what it may not. The shape
 * of a game or a result is compared with a sample that StandardGame or StandardResult builds, then
 * sizes and ranges are checked. Ids of parts are looked up in the table GameParts, which
 * AddGamePart fills, so an id has to be noted there before a record that uses it gets through
 * CheckGame. MayScore and MayEndRound answer with a bool instead and leave the refusal to the
 * caller.
 */
#include "Backend/Games/GameChecks.h"

#include <algorithm>
#include <functional>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/PlayedHole.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Backend/Standard.h"
#include "Backend/Users/Users.h"
#include "Backend/Users/UserRights.h"
#include "Scoring/Scores.h"

namespace Lark::Backend {

namespace {

constexpr int MostStrokes = 999; // As many as the scoring engine takes.

// Far more than any game needs. All phones of its players load it, and everybody waits while the server scores it.
constexpr size_t LongestResult = 4'000;
constexpr size_t LongestGame = 2'000'000;
constexpr size_t MostPlaces = 10'000; // With those that have been left.
constexpr size_t MostPlayers = 500;
constexpr size_t MostPlayerRounds = 5'000; // Players times rounds.

// Returns the refusal without throwing it, so callers have to write `throw WrongPart(...)`. A bare
// call would refuse nothing.
Refusal WrongPart(std::string const& message) { return {400, 400, 1011, message}; }

constexpr char const* AnyDate = "2000-01-01";

// StandardRound uses this for both the primary and the secondary format, so a field added here
// counts for both.
JsonObject StandardFormat()
{
    return {{"Id", AnyId}, {"UseHandicaps", true}, {"UsePlayingHandicaps", true}, {"HandicapPercentage", 100},
        {"TieBreakRule", ""}, {"RudevLivesFor9", 0}, {"RudevLivesFor18", 0}, {"SkinsWagerValue", 0},
        {"SkinsUseCarryOver", true}, {"ShowTiedPositions", true}, {"UseLowestSlope", true}, {"RudevLives", 0},
        {"UseCustomHcpPercentages", true}, {"CustomHcpPercentages", JsonArray{100}}, {"UseMatchplayHandicaps", true},
        {"NumOfResultsToSelect", 0}, {"StablefordType", ""}};
}

// Stands in StandardGame both for the RoundTemplate and for an item of Rounds, so the two share
// one set of fields.
JsonObject StandardRound()
{
    JsonObject const settings{{"IsScoringDisabled", true}, {"HideFinalHoles", 0}, {"IsSimulator", true},
        {"GroupSize", 4}, {"DefaultStartHole", 1}, {"HolesToPlay", ""}, {"DisableGPS", true}, {"DisableAds", true},
        {"ShowFlags", true}, {"UseStartTimes", true}, {"StartTimeInterval", 600}};
    JsonObject const contests{{"ClosestToPin", JsonArray{1}}, {"LongestDrive", JsonArray{1}},
        {"StraightestDrive", JsonArray{1}}, {"MeasureResultsClosestToPin", true}, {"MeasureResultsLongestDrive", true},
        {"MeasureResultsStraightestDrive", true}};
    return {{"Id", AnyId}, {"CourseId", AnyId}, {"CourseVersion", AnyId}, {"StartTime", AnyDate},
        {"DefaultTeeboxId", JsonObject{{"Men", AnyId}, {"Women", AnyId}}}, {"IsDeleted", true}, {"PrimaryGame", AnyId},
        {"SecondaryGame", AnyId}, {"PrimaryConfig", StandardFormat()}, {"SecondaryConfig", StandardFormat()},
        {"GenericConfig", settings}, {"Contests", contests}, {"Order", 1}, {"State", ""}, {"IsConfigured", true},
        {"IsCompleted", true}, {"Version", 1}};
}

// Put together from the inside out: a place goes into the group, a membership into the player, and
// so on. Each list holds a single sample item that stands for however many a real game has.
JsonObject StandardGame()
{
    JsonObject const place{{"UserId", AnyId}, {"IsDeleted", true}, {"Hcp", 0.0}, {"TeeboxId", AnyId},
        {"HcpStatus",
            "NONE|MARKED|RETURNED|CALCULATED|CALCULATION_FAILED|NO_RETURN|NO_RETURN_FAILED|RETURN_FAILED|TOGGLED_ON"},
        {"Order", 1}, {"TeamId", AnyId}, {"TeamOrder", 1}, {"FirstHole", 1}, {"Status", ""}};
    JsonObject const group{{"Id", AnyId}, {"RoundId", AnyId}, {"Name", ""}, {"StartHole", 1}, {"Status", ""},
        {"IsDeleted", true}, {"StartTime", AnyDate}, {"Players", JsonArray{place}}};
    JsonObject const membership{
        {"Id", AnyId}, {"Order", 1}, {"PlayerHasResultsEntered", true}, {"PlayerIsGrouped", true}};
    JsonObject const player{{"UserId", AnyId}, {"Status", ""}, {"IsDeleted", true}, {"FirstName", ""}, {"LastName", ""},
        {"Gender", "unknown|male|female|other"}, {"IsTemporary", true}, {"Email", ""}, {"Hcp", 0.0},
        {"HomeClubId", AnyId}, {"CountryId", AnyId}, {"HasAvatar", true}, {"AvatarUrl", ""}, {"HasCoverImg", true},
        {"CoverImgUrl", ""}, {"CollectStats", true}, {"CollectPuttLengthStats", true}, {"CollectGreenMissStats", true},
        {"CollectPenaltyStats", true}, {"Team", membership}, {"SuperTeam", membership}, {"HasLeft", true},
        {"RoundCount", 1}};
    JsonObject const entrant{{"UserId", AnyId}, {"Status", "UNELIGIBLE|ELIGIBLE|JOINED|UNJOINED"}};
    JsonObject const competition{
        {"Id", AnyId}, {"ForceHandicapRound", true}, {"CompetitionType", ""}, {"Players", JsonArray{entrant}}};
    JsonObject const whereItPlays{{"RoundId", AnyId}, {"GroupId", AnyId}, {"IsDeleted", true}};
    JsonObject const team{
        {"Id", AnyId}, {"Name", ""}, {"Status", ""}, {"IsDeleted", true}, {"TeamGroups", JsonArray{whereItPlays}}};
    return {{"Name", ""}, {"IsPrivate", true}, {"IsConfigured", true}, {"StartTime", AnyDate}, {"PlayerLimit", 0},
        {"Description", ""}, {"NameDisplayMode", ""}, {"ForceRoundScoreVerification", true},
        {"Competition", competition}, {"RoundTemplate", StandardRound()}, {"Rounds", JsonArray{StandardRound()}},
        {"Groups", JsonArray{group}}, {"Teams", JsonArray{team}}, {"SuperTeams", JsonArray{team}}, {"SlopeRule", ""},
        {"TournamentType", ""}, {"Players", JsonArray{player}}};
}

// A score or a contest result.
JsonObject StandardResult()
{
    JsonObject result{{"RoundId", AnyId}, {"HoleNumber", 1}, {"UserId", AnyId}, {"PlayerId", AnyId}, {"Rudev", true},
        {"UpAndDown", true}, {"BunkerSave", true}, {"GreenHit", "left|right|short|long|hit"},
        {"InitialStroke", "left|fairway|right"}, {"Unplayed", "decided|shared"}, {"Type", 0}, {"Value", 0.0},
        {"IsDeleted", true}, {"IsDirty", true}};
    // CheckResult walks the same list of names, so a count added there gets both its field in this
    // sample and its check of the range.
    for (std::string_view const count : CountsOfScore())
        result[count] = 0;
    return result;
}

// `otherRounds` are those of the games around it in a Red-vs-Blue event.
void CheckSize(JsonObject const& record, size_t otherRounds)
{
    size_t places = 0;
    for (Json const& group : List(record, "Groups"))
        places += List(group, "Players").size();
    size_t const players = PlayerIds(record).size();
    // Deleted rounds don't count here, though places in deleted groups do above. With 500 players,
    // 10 rounds make 5,000 player rounds and pass, while 11 make 5,500 and are refused.
    size_t const rounds = otherRounds + size_t(std::ranges::count_if(List(record, "Rounds"), std::not_fn(IsDeleted)));
    // Writing out the whole record is the costly part, so it comes last and is skipped when one of
    // the counts is already too high.
    if (places > MostPlaces || players > MostPlayers || rounds * players > MostPlayerRounds
        || boost::json::serialize(record).size() > LongestGame)
        throw Refusal(400, 400, 1000, "This game is too large");
}

// -1 stands for "not entered".
bool IsCount(Json const& value)
{
    // Null passes, and so do whole numbers from -1 to 999. A number that Boost.JSON holds as a
    // double, such as 3.0, fails even though its value is whole.
    return value.is_null() || (value.is_int64() && value.as_int64() >= -1 && value.as_int64() <= MostStrokes);
}

}

void AddGamePart(Database& database, int64_t gameId, std::string_view list, int64_t id)
{
    // Noting an id again is no error. The statement names no columns, so the values have to stay
    // in the order that the table has.
    database.Execute("INSERT OR IGNORE INTO GameParts VALUES (?, ?, ?)", gameId, list, id);
}

bool HasPart(Database& database, int64_t gameId, std::string_view list, int64_t id)
{
    // The list is part of the question, as the same number may stand for a round in one list and
    // for a team in another.
    return database.Exists("SELECT 1 FROM GameParts WHERE GameId = ? AND List = ? AND Id = ?", gameId, list, id);
}

void CheckShape(JsonObject const& record)
{
    // Built at the first call and kept for all later ones.
    static Json const standard = StandardGame();
    if (!IsLike(record, standard))
        throw Refusal(400, 400, 1000, "This is no game");
    // No game is known here, so rounds elsewhere in an event can't be counted. CheckGame counts
    // again with them.
    CheckSize(record, 0);
}

void CheckGame(Request const& request, Game const& game, JsonObject const& record)
{
    // A game with a parent counts the parent's children, any other game its own, each child as one
    // round. With 9 children and one round in the record, 500 players come to exactly 5,000 and
    // still pass.
    CheckSize(record, ChildIds(request.Db, game.ParentId != 0 ? game.ParentId : game.Id).size());
    for (std::string_view const list : NumberedLists) {
        for (Json const& item : List(record, list)) {
            // Red is 1 and blue is 2 in every event.
            bool const isSide = list == "SuperTeams" && (Integer(item, "Id") == 1 || Integer(item, "Id") == 2);
            // The exception holds for SuperTeams alone. An item of Teams with the id 1 needs its
            // row in GameParts like any other.
            if (!isSide && !HasPart(request.Db, game.Id, list, Integer(item, "Id")))
                throw WrongPart(
                    fmt::format("{}: the server hasn't given this game the id {}", list, Integer(item, "Id")));
        }
    }
    for (Json const& round : List(record, "Rounds")) {
        if (Integer(round, "CourseId") != 0)
            ShowCourse(request.Db, Integer(round, "CourseId"), CourseDetail::Summary);
    }
    // Taken from the stored record, not from the new one, so that newcomers can be told from those
    // who were in the game before.
    std::set<int64_t> const former = PlayerIds(game.Record);
    for (int64_t const userId : PlayerIds(record)) {
        bool const isInEvent = HasPart(request.Db, game.ParentId, "Players", userId);
        // Only newcomers to both the game and its event need the right to be approached. So
        // somebody who may not approach a player already there can still save other changes to the
        // game.
        if (!former.contains(userId) && !isInEvent && !MayApproach(request, userId, Approach::AddToGame))
            throw Refusal::ForbiddenFor(
                userId, Text(ReadUser(request.Db, userId), "fullName") + " can't be added to this game");
    }
}

bool IsCompetitor(Database& database, Game const& game, int64_t competitorId)
{
    // Asks the table and not the record. A golfer whom the record has dropped still counts, as
    // nothing here deletes rows.
    return HasPart(database, game.Id, "Players", competitorId) || HasPart(database, game.Id, "Teams", competitorId);
}

void CheckCompetitor(Database& database, Game const& game, int64_t competitorId)
{
    if (!IsCompetitor(database, game, competitorId))
        throw WrongPart("This golfer doesn't play in the game");
}

// Taken counts only places whose golfer is still in the group, AlsoLeft those that have been left
// as well.
enum class Places { Taken, AlsoLeft };

static bool HasPlaceFor(Game const& game, GroupView<Json const> const& group, int64_t competitorId, Places places)
{
    return std::ranges::any_of(group.AllPlaces(), [&](auto const& place) {
        auto const player = KnownGame(game.Record).FindPlayer(place.UserId());
        // The team noted on the place goes before the player's present one. If a golfer played
        // here for team 7 and is now in team 9, this place counts for 7 and not for 9.
        int64_t const teamId = place.FormerTeamId() != 0 ? place.FormerTeamId() : player.TeamId();
        return (places == Places::AlsoLeft || place.IsIn())
            && (place.UserId() == competitorId || teamId == competitorId);
    });
}

bool IsInGroup(Game const& game, Json const& group, int64_t competitorId)
{
    // A removed group has nobody in it, even if its places are still marked as taken.
    return !IsDeleted(group) && HasPlaceFor(game, {&group}, competitorId, Places::Taken);
}

// Whether the caller has the join code, and no place of their own.
static bool IsMarker(Game const& game, int64_t callerId)
{
    return game.MayEdit && !PlayerIds(game.Record).contains(callerId);
}

bool MayScore(Game const& game, int64_t callerId, int64_t roundId, int64_t competitorId)
{
    // Whoever may edit the whole game, or only marks, passes for any round and competitor. The
    // others need a group shared with the competitor.
    if (!IsReadOnly(game, callerId) || IsMarker(game, callerId))
        return true;
    // A phone without a network may have scored before somebody was moved.
    return std::ranges::any_of(KnownGame(game.Record).AllGroups(), [&](auto const& group) {
        // Both may have left, but it must be the same group of that round. If golfer 8 was moved
        // away from golfer 5, the phone of 5 can still send what 8 scored there.
        return group.RoundId() == roundId && FindIn(group.AllPlaces(), callerId)
            && HasPlaceFor(game, group, competitorId, Places::AlsoLeft);
    });
}

bool MayEndRound(Game const& game, Json const& group, int64_t callerId)
{
    // IsInGroup looks at taken places only, so unlike in MayScore, a golfer who has left the group
    // can't end its round.
    return !IsOfEvent(game) || game.IsOrganiser || IsMarker(game, callerId) || IsInGroup(game, group, callerId);
}

void CheckResult(Database& database, Game const& game, Json const& result, int64_t competitorId)
{
    static Json const standard = StandardResult();
    if (!IsLike(result, standard) || boost::json::serialize(result).size() > LongestResult)
        throw WrongPart("This is no result");
    // Besides 1 to 18, the scoring engine's MatchEndHole is let through, which stands for no hole
    // on the card.
    int64_t const hole = Integer(result, "HoleNumber");
    if (!HasPart(database, game.Id, "Rounds", Integer(result, "RoundId"))
        || ((hole < 1 || hole > 18) && hole != Scoring::MatchEndHole))
        throw WrongPart("This result belongs to no hole of the game");
    CheckCompetitor(database, game, competitorId);
    // The sample has just a 0 for each count and so says nothing about limits. The range is
    // checked here, and the message names the field that is wrong.
    for (std::string_view const name : CountsOfScore()) {
        if (!IsCount(Member(result, name)))
            throw WrongPart("Wrong value for " + std::string(name));
    }
}

}
