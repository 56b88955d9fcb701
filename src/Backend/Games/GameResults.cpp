#include "Backend/Games/GameResults.h"

#include <algorithm>

#include "Backend/Games/GameChecks.h"
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/LocalIds.h"
#include "Backend/Games/OwnEntries.h"
#include "Backend/Games/PlayedHole.h"
#include "Backend/Games/ThreeWayMerge.h"

namespace Lark::Backend {

namespace {

char const* NameOf(ResultKind kind) { return kind == ResultKind::Score ? "PlayedHoles" : "ContestResults"; }
char const* CompetitorKey(ResultKind kind) { return kind == ResultKind::Score ? "UserId" : "PlayerId"; }

int64_t CompetitorOf(Json const& result, ResultKind kind) { return Integer(result, CompetitorKey(kind)); }
int64_t RoundOf(Json const& result) { return Integer(result, "RoundId"); }
int64_t HoleOf(Json const& result) { return Integer(result, "HoleNumber"); }
int64_t StrokesOf(Json const& result) { return Integer(result, "Strokes"); }
bool IsUnplayed(Json const& score) { return !Text(score, "Unplayed").empty(); }

void Write(Database& database, int64_t gameId, ResultKind kind, Json const& result, int64_t writerId = 0,
    OwnEntries const* own = nullptr)
{
    database.Execute("INSERT OR REPLACE INTO GameResults SELECT ?1, ?2, ?3, ?4, ?5, ?6, ?7, ?8, ?9, ?10, "
                     "iif(WriterId = ?7, FormerWriterId, WriterId), iif(WriterId = ?7, FormerRecord, Record) "
                     "FROM (SELECT 1) LEFT JOIN GameResults "
                     "ON GameId = ?1 AND Kind = ?2 AND RoundId = ?3 AND HoleNumber = ?4 AND UserId = ?5",
        gameId, NameOf(kind), RoundOf(result), HoleOf(result), CompetitorOf(result, kind),
        boost::json::serialize(result), writerId, own ? own->Start() : 0, own ? own->Entry() : 0,
        LatestChange(database, gameId) + 1);
}

// What is there in the place of `result`.
Row ReadStored(
    Database& database, int64_t gameId, ResultKind kind, Json const& result, int64_t roundId, int64_t competitorId)
{
    return database.SelectOne("SELECT * FROM GameResults WHERE GameId = ? AND Kind = ? AND "
                              "RoundId = ? AND HoleNumber = ? AND UserId = ?",
        gameId, NameOf(kind), roundId, HoleOf(result), competitorId);
}

// Without statistics.
bool HaveSameOutcome(Json const& result, Json const& other)
{
    return StrokesOf(result) == StrokesOf(other) && Flag(result, "Rudev") == Flag(other, "Rudev")
        && Real(result, "Value") == Real(other, "Value") && IsDeleted(result) == IsDeleted(other);
}

// With the number by which a phone that changes it says what it has seen.
Json Show(Row const& row)
{
    Json result = Parse(row.Text("Record"));
    result.as_object()["Change"] = row.Int("Change");
    return result;
}

// The statistics that a golfer has entered stay when a partner enters the same strokes without any, or before knowing
// of them.
bool KeepsStatistics(Request const& request, ResultKind kind, Json const& result, Row const& row, bool isKnown)
{
    int64_t const golferId = CompetitorOf(result, kind);
    if (!row || kind != ResultKind::Score || request.UserId == golferId || row.Int("WriterId") != golferId)
        return false;
    Json const stored = row.Object("Record");
    bool const isCorrection = HasStatistics(result) && isKnown;
    return HasStatistics(stored) && !isCorrection && HaveSameOutcome(stored, result);
}

// A phone that doesn't know of a correction yet may send again what was corrected: with the hole's statistics, because it
// has missed the answer, or from a backup.
bool IsCorrected(Request const& request, Json const& result, Row const& row)
{
    return row.Int("FormerWriterId") == request.UserId && HaveSameOutcome(row.Object("FormerRecord"), result)
        && !HaveSameOutcome(row.Object("Record"), result);
}

// A hole that some phone has left unplayed, as its match was over there, doesn't cost a score that it didn't know.
bool KeepsScore(Json const& result, Row const& row)
{
    return IsUnplayed(result) && row && StrokesOf(row.Object("Record")) >= 0 && !IsUnplayed(row.Object("Record"));
}

bool HasEnded(Game const& game, int64_t roundId, int64_t competitorId)
{
    return IsRoundCompleted(game, Find(List(game.Record, "Rounds"), "Id", roundId))
        || std::ranges::any_of(KnownGame(game.Record).GroupsOf(roundId),
            [&](auto const& group) { return group.HasEnded() && IsInGroup(game, *group.Data, competitorId); });
}

// What waited on a phone for its network doesn't replace a newer result that it hasn't seen, if the same golfer has
// entered that on another device, or if the group's round is over, when nobody looks any more.
bool KeepsUnseen(Request const& request, Game const& game, ResultKind kind, Json const& result, Row const& row)
{
    if (!row)
        return false;
    Json const stored = row.Object("Record");
    // What has been withdrawn is shown nowhere, so nobody can tell that they know of it.
    bool const isOpen = kind == ResultKind::Score ? StrokesOf(stored) < 0 || IsUnplayed(stored) : IsDeleted(stored);
    return !isOpen
        && (row.Int("WriterId") == request.UserId || HasEnded(game, RoundOf(result), CompetitorOf(result, kind)));
}

// Added on a phone and removed again before the server heard of it.
bool HasNeverPlayed(Database& database, Game const& game, int64_t userId)
{
    return !IsCompetitor(database, game, userId) && FindIn(KnownGame(game.Record).AllPlayers(), userId);
}

// A round that its organiser has ended is corrected by nobody else. It still takes the scores and statistics that are
// missing: they may come from a phone that was out of reach.
void CheckCorrection(Game const& game, Json const& result, Row const& row)
{
    if (!KnownGame(game.Record).FindRound(RoundOf(result)).Is("IsCompleted"))
        return;
    Json const stored = row ? Json(row.Object("Record")) : Json();
    bool const isOpen = !row || StrokesOf(stored) < 0;
    bool const isMissing = HoleOf(result) <= 18 && (isOpen || IsUnplayed(stored));
    bool const isEmpty = isOpen && StrokesOf(result) < 0; // Nobody has won a match but on its holes, say.
    bool const addsStatistics = HaveSameOutcome(stored, result) && !HasStatistics(stored);
    if (!isMissing && !isEmpty && !addsStatistics && stored != result)
        throw Refusal::Forbidden("Only its organiser can change a round that has ended");
}

}

JsonArray WriteResults(Request const& request, Game const& game, ResultKind kind, JsonArray const& results)
{
    Database& database = request.Db;
    OwnEntries const own(request);
    JsonArray kept;
    for (Json result : results) {
        int64_t const roundId = RoundOf(result);
        int64_t const competitorId = CompetitorOf(result, kind);
        if (HasNeverPlayed(database, game, competitorId))
            continue; // A refusal would keep the phone's other results back, too.
        CheckResult(database, game, result, competitorId);
        if (!MayScore(game, request.UserId, roundId, competitorId))
            throw Refusal::Forbidden("Only their own group keeps the scores of these players");
        // An older application only tells what it has asked for.
        bool const tellsSeen = !Member(result, "Change").is_null() || !request.QueryText("since").empty();
        int64_t const seen = Integer(result, "Change", request.QueryNumber("since", 0));
        result.as_object().erase("Change");
        Row const stored = ReadStored(database, game.Id, kind, result, roundId, competitorId);
        if (stored && HaveSameOutcome(stored.Object("Record"), result))
            KeepUnknown(stored.Object("Record"), result);
        bool const isOwn = own.Have(stored);
        bool const isKnown = !stored || isOwn || stored.Int("Change") <= seen;
        if (KeepsStatistics(request, kind, result, stored, isKnown) || KeepsScore(result, stored)
            || (!isKnown && tellsSeen && IsCorrected(request, result, stored))
            || (!isKnown && own.AreTold() && KeepsUnseen(request, game, kind, result, stored))) {
            kept.push_back(Show(stored));
            continue;
        }
        if (!game.IsOrganiser)
            CheckCorrection(game, result, stored);
        if (!own.AreTold() || !isOwn || stored.Object("Record") != result) // Else the same has come again.
            Write(database, game.Id, kind, result, request.UserId, &own);
    }
    return kept;
}

void FillResults(
    Request const& request, Game const& game, ResultKind kind, JsonArray const& results, LocalIds const& ids)
{
    Database& database = request.Db;
    OwnEntries const own(request);
    for (Json result : results) {
        bool const isLocal = RoundOf(result) < 0 || CompetitorOf(result, kind) < 0;
        int64_t const roundId = ids.ToReal(RoundOf(result));
        int64_t const competitorId = ids.ToReal(CompetitorOf(result, kind));
        Row const stored = ReadStored(database, game.Id, kind, result, roundId, competitorId);
        if (stored && !(isLocal && own.Have(stored)))
            continue; // Nearly all: a phone sends those of the whole field.
        if (!HasPart(database, game.Id, "Rounds", roundId) || !IsCompetitor(database, game, competitorId)
            || !MayScore(game, request.UserId, roundId, competitorId))
            continue; // The phone has removed them, or has them from other phones.
        result.as_object()["RoundId"] = roundId;
        result.as_object()[CompetitorKey(kind)] = competitorId;
        CheckResult(database, game, result, competitorId);
        result.as_object().erase("Change");
        if (!stored || stored.Object("Record") != result) // A new number would make others' corrections late.
            Write(database, game.Id, kind, result, request.UserId, &own);
    }
}

JsonArray ReadResults(Database& database, int64_t gameId, ResultKind kind)
{
    JsonArray results;
    for (Row const& row : database.Select(
             "SELECT Record, Change FROM GameResults WHERE GameId = ? AND Kind = ? ORDER BY RoundId, HoleNumber, "
             "UserId",
             gameId, NameOf(kind))) {
        Json result = Show(row);
        if (!IsDeleted(result))
            results.push_back(std::move(result));
    }
    return results;
}

int64_t LatestChange(Database& database, int64_t gameId)
{
    return database.SelectInt("SELECT ifnull(max(Change), 0) FROM GameResults WHERE GameId = ?", gameId);
}

JsonArray ReadNewResults(Database& database, int64_t gameId, ResultKind kind, int64_t since)
{
    JsonArray results;
    for (Row const& row :
        database.Select("SELECT Record, Change FROM GameResults WHERE GameId = ? AND Change > ? AND Kind = ? ORDER BY "
                        "Change",
            gameId, since > LatestChange(database, gameId) ? 0 : since, NameOf(kind)))
        results.push_back(Show(row));
    return results;
}

void AddScores(Database& database, int64_t gameId, JsonArray const& scores)
{
    for (Json const& score : scores)
        Write(database, gameId, ResultKind::Score, score);
}

void AddContestResults(Database& database, int64_t gameId, JsonArray const& results)
{
    for (Json const& result : results)
        Write(database, gameId, ResultKind::Contest, result);
}

std::vector<Score> ReadScores(Database& database, int64_t gameId)
{
    std::vector<Score> scores;
    for (Json const& result : ReadResults(database, gameId, ResultKind::Score)) {
        Score const score{
            RoundOf(result), int(HoleOf(result)), CompetitorOf(result, ResultKind::Score), int(StrokesOf(result))};
        if (score.Strokes >= 0 && score.HoleNumber <= 18)
            scores.push_back(score);
    }
    return scores;
}

}
