#include "Backend/Games/GameChecks.h"

#include <algorithm>

#include <fmt/format.h>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/PlayedHole.h"
#include "Backend/Users/Users.h"
#include "Backend/Users/UserRights.h"
#include "Scoring/Scores.h"

namespace Lark::Backend {

namespace {

constexpr int MostStrokes = 999; // As many as the scoring engine takes.

Refusal WrongPart(std::string const& message) { return {400, 400, 1011, message}; }

void CheckShape(JsonObject const& record)
{
    auto const areRecords = [](JsonArray const& list) { return std::ranges::all_of(list, &Json::is_object); };
    bool isSound = true;
    for (char const* list : {"Rounds", "Groups", "Teams", "SuperTeams", "Players"})
        isSound = isSound && areRecords(List(record, list));
    for (Json const& group : List(record, "Groups"))
        isSound = isSound && areRecords(List(group, "Players"));
    if (!isSound)
        throw Refusal(400, 400, 1000, "This is no game");
}

// -1 stands for "not entered".
bool IsCount(Json const& value)
{
    return value.is_null() || (value.is_int64() && value.as_int64() >= -1 && value.as_int64() <= MostStrokes);
}

}

void AddGamePart(Database& database, int64_t gameId, std::string_view list, int64_t id)
{
    database.Execute("INSERT OR IGNORE INTO GameParts VALUES (?, ?, ?)", gameId, list, id);
}

bool HasPart(Database& database, int64_t gameId, std::string_view list, int64_t id)
{
    return database.Exists("SELECT 1 FROM GameParts WHERE GameId = ? AND List = ? AND Id = ?", gameId, list, id);
}

void CheckGame(Request const& request, Game const& game, JsonObject const& record)
{
    CheckShape(record);
    for (std::string_view const list : NumberedLists) {
        for (Json const& item : List(record, list)) {
            // Red is 1 and blue is 2 in every event.
            bool const isSide = list == "SuperTeams" && (Integer(item, "Id") == 1 || Integer(item, "Id") == 2);
            if (!isSide && !HasPart(request.Db, game.Id, list, Integer(item, "Id")))
                throw WrongPart(
                    fmt::format("{}: the server hasn't given this game the id {}", list, Integer(item, "Id")));
        }
    }
    for (Json const& round : List(record, "Rounds")) {
        if (Integer(round, "CourseId") != 0)
            ShowCourse(request.Db, Integer(round, "CourseId"), CourseDetail::Summary);
    }
    std::set<int64_t> const former = PlayerIds(game.Record);
    for (int64_t const userId : PlayerIds(record)) {
        bool const isInEvent = HasPart(request.Db, game.ParentId, "Players", userId);
        if (!former.contains(userId) && !isInEvent && !MayApproach(request, userId, Approach::AddToGame))
            throw Refusal::Forbidden(Text(ReadUser(request.Db, userId), "fullName") + " can't be added to this game");
    }
}

bool IsCompetitor(Database& database, Game const& game, int64_t competitorId)
{
    return HasPart(database, game.Id, "Players", competitorId) || HasPart(database, game.Id, "Teams", competitorId);
}

void CheckCompetitor(Database& database, Game const& game, int64_t competitorId)
{
    if (!IsCompetitor(database, game, competitorId))
        throw WrongPart("This golfer doesn't play in the game");
}

void CheckResult(Database& database, Game const& game, Json const& result, int64_t competitorId)
{
    int64_t const hole = Integer(result, "HoleNumber");
    if (!HasPart(database, game.Id, "Rounds", Integer(result, "RoundId"))
        || ((hole < 1 || hole > 18) && hole != Scoring::MatchEndHole))
        throw WrongPart("This result belongs to no hole of the game");
    CheckCompetitor(database, game, competitorId);
    for (std::string_view const name : CountsOfScore()) {
        if (!IsCount(Member(result, name)))
            throw WrongPart("Wrong value for " + std::string(name));
    }
}

}
