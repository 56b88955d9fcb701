/*
 * Ranks the players and teams of a round and makes the result rows that a caller may see.
 * ScoreRound has the game written as a scoring document, reads it back into the engine's classes
 * and turns the boards of both formats into standings. ShowRoundResults does this for each round
 * that isn't deleted, after removing the scores that the caller must not see yet, and adds sums of
 * strokes and par. AddMissed then appends rows for those who missed the round, for which it needs
 * the complete set of ids that have a result.
 */
#include "Backend/Games/Standings.h"

#include <algorithm>
#include <map>
#include <set>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameChecks.h"
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/ScoringDocument.h"
#include "Scoring/Formats.h"
#include "Scoring/GameReader.h"

// The engine's C functions keep one game for the whole process, and tests run the server and a client in one. So this
// file uses the classes behind them.
namespace Lark::Backend {

namespace {

// The id on a card or a match side is that of a team or of a single player. If no team has it, it
// is taken as the user's own id. A team's Players are indexes into game.Players, not ids.
std::vector<int64_t> UsersOf(Scoring::Game const& game, int id)
{
    int const team = game.TeamIds.Find(id);
    if (team < 0)
        return {id};
    std::vector<int64_t> userIds;
    for (int const player : game.Teams[size_t(team)].Players)
        userIds.push_back(game.Players[size_t(player)].Id);
    return userIds;
}

// Of "3." and "t3.". Any other position is that of somebody without a result.
int ToPlace(std::string position)
{
    // With both letters gone, "t12." becomes "12" and gives 12. Text that isn't a number gives 0.
    std::erase_if(position, [](char letter) { return letter == 't' || letter == '.'; });
    return int(ToNumber(position).value_or(0));
}

Standing ToStanding(Scoring::Game const& game, Scoring::BoardKind kind, Scoring::Card const& card)
{
    Standing standing{.Id = card.Id, .UserIds = UsersOf(game, card.Id)};
    // Without a start only the ids are filled in, and the rest keeps its defaults.
    if (!card.IsStarted)
        return standing;
    standing.HolesPlayed = card.HolesPlayed;
    standing.IsFinished = card.HolesPlayed == game.Holes.Count;
    standing.Place = ToPlace(card.Position);
    // The order of the cases matters: skins are shown even for a card that isn't valid, and
    // validity is checked before a result or total is used.
    standing.Score = kind.IsSkins ? std::to_string(card.SkinsWon)
        : !card.IsValid           ? "-"
        : kind.IsCombined         ? ToParText(card.Result)
                                  : std::to_string(card.Total);
    if (!card.Status->empty())
        standing.Status = card.Position;
    if (card.IsValid)
        standing.ToPar = card.Result;
    return standing;
}

// Gives two standings for each match, one per side, or one for each card if the board has no
// matches.
std::vector<Standing> ScoreFormat(Scoring::Game const& game, size_t slot)
{
    Scoring::Board const board = Scoring::ScoreRound(game, slot);
    std::vector<Standing> standings;
    for (Scoring::Match const& match : board.Matches) {
        bool const isStarted = match.HolesPlayed > 0 || match.IsEnded;
        for (size_t const side : {0, 1}) {
            // A side is behind only if the other one leads. With Left in the lead, side 0 gets
            // place 1 and side 1 place 2; with no leader both get 1. Place 0 is left for matches
            // that haven't started.
            bool const isBehind = match.Leader == (side == 0 ? Scoring::Winner::Right : Scoring::Winner::Left);
            standings.push_back({.Id = match.Sides[side],
                .UserIds = UsersOf(game, match.Sides[side]),
                .HolesPlayed = match.HolesPlayed,
                .Place = !isStarted ? 0
                    : isBehind      ? 2
                                    : 1,
                .Score = isStarted ? match.Score : "",
                .OpponentId = match.Sides[1 - side],
                .IsFinished = match.IsEnded});
        }
    }
    if (board.Matches.empty()) {
        for (Scoring::Card const& card : board.Cards)
            standings.push_back(ToStanding(game, board.Kind, card));
    }
    return standings;
}

}

Standings ScoreRound(Game const& game, Json const& round, JsonObject const& course, JsonArray const& scores)
{
    std::string error;
    // If the document can't be read, both lists of standings come back empty and the error text
    // goes no further.
    auto const read = Scoring::GameReader().Read(WriteScoringDocument(game, round, course, scores).c_str(),
        int(Integer(round, "Id")), /*activeGroupId=*/0, error);
    return read ? Standings{ScoreFormat(*read, 0), ScoreFormat(*read, 1)} : Standings();
}

Standings ScoreRound(Database& database, Game const& game, Json const& round)
{
    // The scores are those of the whole game. WriteScoringDocument picks out the ones of this
    // round.
    return ScoreRound(game, round, ReadCourseOfRound(database, game.Record, round),
        ReadResults(database, game.Id, ResultKind::Score));
}

// Finds a player also through a team, and then returns the team's standing. The first match in the
// list wins. The pointer leads into the given vector, so that has to outlive it unchanged.
Standing const* FindStanding(std::vector<Standing> const& standings, int64_t userId)
{
    auto const found = std::ranges::find_if(standings, [&](Standing const& standing) {
        return standing.Id == userId || std::ranges::count(standing.UserIds, userId) > 0;
    });
    return found == standings.end() ? nullptr : &*found;
}

// Players and teams miss a round when it has begun without a place for them, or when it is over, at least for their
// group, before they have a score. It is theirs to miss only if others of their kind have results in it.
static void AddMissed(Game const& game, Json const& round, std::set<int64_t> const& scorers, JsonArray& results)
{
    // Players and teams are gathered from the groups of all rounds, since somebody without a place
    // in this one can only be found through another.
    std::set<int64_t> players, teams, placed; // The last are those who may still score.
    KnownGame const record(game.Record);
    for (auto const group : record.Groups()) {
        for (auto const place : group.Places()) {
            int64_t const userId = place.UserId(), teamId = record.TeamOf(place);
            players.insert(userId);
            teams.insert(teamId);
            if (group.RoundId() == Integer(round, "Id") && !group.HasEnded())
                placed.insert({userId, teamId});
        }
    }
    bool const isOver = IsRoundCompleted(game, round);
    // Players and teams are judged apart. If players have results but no team has, the teams get
    // no rows.
    for (auto const* competitors : {&players, &teams}) {
        if (std::ranges::none_of(*competitors, [&](int64_t id) { return scorers.contains(id); }))
            continue;
        for (int64_t const id : *competitors) {
            // An id of 0 is no competitor. With the round still going on, whoever has a place in a
            // group that hasn't ended is passed over, because a score may still come.
            if (id != 0 && !scorers.contains(id) && (isOver || !placed.contains(id)))
                results.push_back(
                    JsonObject{{"PlayerId", id}, {"RoundId", Member(round, "Id")}, {"HolesPlayed", 0}, {"ToPar", "-"}});
        }
    }
}

// Nothing is hidden any more once the round is completed or forgotten. A negative setting counts
// as 0.
int64_t CountHiddenHoles(Game const& game, Json const& round)
{
    if (Flag(round, "IsCompleted") || IsForgotten(game.Record, round))
        return 0;
    return std::max<int64_t>(Integer(Member(round, "GenericConfig"), "HideFinalHoles"), 0);
}

// The players and teams of the groups that aren't the caller's, with the holes on which these groups start.
static std::multimap<int64_t, int64_t> FindStartsOfOthers(Game const& game, Json const& round, int64_t callerId)
{
    // A multimap, because a team can have players in several groups, each with a start of its own.
    // A start hole below 1 is taken as 1.
    std::multimap<int64_t, int64_t> starts;
    KnownGame const record(game.Record);
    for (auto const group : record.Groups()) {
        if (group.RoundId() != Integer(round, "Id") || IsInGroup(game, *group.Data, callerId))
            continue;
        for (auto const place : group.Places()) {
            for (int64_t const id : {place.UserId(), record.TeamOf(place)})
                starts.emplace(id, std::max<int64_t>(group.Number("StartHole"), 1));
        }
    }
    return starts;
}

// Whether it is one of the last holes of another group.
static bool IsHidden(Json const& round, std::multimap<int64_t, int64_t> const& startsOfOthers, Json const& score)
{
    int64_t const hole = Integer(score, "HoleNumber");
    if (hole > 18 || Integer(score, "RoundId") != Integer(round, "Id"))
        return false;
    Json const& settings = Member(round, "GenericConfig");
    std::string const holes = Text(settings, "HolesToPlay");
    int64_t const count = holes == "f9" || holes == "b9" ? 9 : 18;
    int64_t const shown = count - Integer(settings, "HideFinalHoles");
    auto const [first, last] = startsOfOthers.equal_range(Integer(score, "UserId"));
    // Counts how many holes the group plays before this one. With 18 holes, a start on 10 and 3
    // hidden holes, 15 are shown: hole 6 gives 14 and stays, hole 7 gives 15 and is hidden. Adding
    // 18 avoids a negative remainder and changes nothing else, as 18 is a multiple of both counts.
    // Ids with several starts are hidden if any of them says so; those without one are shown.
    return std::any_of(first, last, [&](auto const& start) { return (hole - start.second + 18) % count >= shown; });
}

JsonArray ShowRoundResults(Database& database, Game const& game, int64_t callerId)
{
    JsonArray const allScores = ReadResults(database, game.Id, ResultKind::Score);
    JsonArray results;
    for (Json const& round : List(game.Record, "Rounds")) {
        if (Flag(round, "IsDeleted"))
            continue;
        JsonObject const course = ReadCourseOfRound(database, game.Record, round);
        JsonArray shown;
        bool const hidesHoles = CountHiddenHoles(game, round) > 0;
        // The scores are filtered before the scoring, not after it, so that places and totals
        // don't give away the hidden holes either.
        if (hidesHoles) {
            std::ranges::copy_if(allScores, std::back_inserter(shown),
                [&, starts = FindStartsOfOthers(game, round, callerId)](
                    Json const& score) { return !IsHidden(round, starts, score); });
        }
        JsonArray const& scores = hidesHoles ? shown : allScores;
        Standings const standings = ScoreRound(game, round, course, scores);
        struct Sum {
            int Holes = 0, Strokes = 0, Par = 0;
            bool HasPickedUp = false;
        };
        std::map<int64_t, Sum> sums; // Of every ball, and of teams that are ranked without having one.
        for (Json const& score : scores) {
            int const strokes = int(Integer(score, "Strokes", -1));
            int const par = ParOf(course, int(Integer(score, "HoleNumber")));
            // Holes that the course has no par for are left out, as they would spoil the
            // comparison with par.
            if (Integer(score, "RoundId") != Integer(round, "Id") || strokes < 0 || par == 0)
                continue;
            Sum& sum = sums[Integer(score, "UserId")];
            // A 4 on a par 4 and a 5 on a par 3 give 2 holes, 9 strokes and par 7, so 2 over. A
            // single picked-up ball replaces that difference with "-" in the row.
            sum = {sum.Holes + 1, sum.Strokes + strokes, sum.Par + par, sum.HasPickedUp || strokes == 0};
        }
        for (auto const* format : {&standings.Primary, &standings.Side}) {
            for (Standing const& standing : *format) {
                if (standing.HolesPlayed > 0)
                    sums.try_emplace(standing.Id, Sum{.Holes = standing.HolesPlayed});
            }
        }

        std::set<int64_t> scorers;
        for (auto const& [id, sum] : sums) {
            scorers.insert(id);
            JsonObject result{{"PlayerId", id}, {"RoundId", Member(round, "Id")}, {"HolesPlayed", sum.Holes},
                {"Strokes", sum.Strokes}, {"ToPar", sum.HasPickedUp ? "-" : ToParText(sum.Strokes - sum.Par)}};
            // Without a standing in the format the fields are empty text. With one, "-" means that
            // it has no result to par or that a status takes its place.
            auto const addFormat = [&](std::string const& name, Standing const* standing) {
                for (char const* member : {"Result", "Total"})
                    result[name + member] = standing ? standing->Score : "";
                result[name + "ToPar"] = !standing                ? ""
                    : standing->ToPar && standing->Status.empty() ? ToParText(*standing->ToPar)
                                                                  : "-";
            };
            addFormat("Primary", FindStanding(standings.Primary, id));
            addFormat("Secondary", FindStanding(standings.Side, id));
            results.push_back(std::move(result));
        }
        AddMissed(game, round, scorers, results);
    }
    return results;
}

}
