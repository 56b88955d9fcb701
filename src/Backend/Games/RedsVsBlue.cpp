#include "Backend/Games/RedsVsBlue.h"

#include <algorithm>
#include <array>
#include <set>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameChecks.h"
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/GameSaving.h"
#include "Backend/Games/Standings.h"
#include "Backend/Time.h"
#include "Backend/World.h"

namespace Lark::Backend {

namespace {

// Without a check of rights: only for what the game's relatives may show of it.
Game ReadRelative(Database& database, int64_t gameId)
{
    Row const row = database.SelectOne("SELECT CreatorId, ParentId, Record FROM Games WHERE Id = ?", gameId);
    return {.Id = gameId,
        .CreatorId = row.Int("CreatorId"),
        .ParentId = row.Int("ParentId"),
        .Record = row.Object("Record")};
}

bool HasDayCome(Database& database, Json const& round)
{
    int64_t const courseId = Integer(round, "CourseId");
    Json const zone =
        courseId == 0 ? Json() : Member(ShowCourse(database, courseId, CourseDetail::Summary), "ClubTimezone");
    auto const dayOf = [&](int64_t time) { return ToClubTime(zone, time).substr(0, 10); };
    return dayOf(FromIso(Text(round, "StartTime")).value_or(0)) <= dayOf(UnixNow());
}

// Empty for a round that has its matches and waits for its day.
char const* StateOf(Database& database, Game const& game, Json const& round)
{
    if (IsRoundCompleted(game, round))
        return "finished";
    if (database.Exists("SELECT 1 FROM GameResults WHERE GameId = ? AND RoundId = ?", game.Id, Integer(round, "Id")))
        return "scoring";
    if (std::ranges::none_of(KnownGame(game.Record).Places(), &PlaceView<Json const>::IsIn))
        return "create_groupings";
    return HasDayCome(database, round) ? "open" : "";
}

Json ShowRelatedCourse(Database& database, int64_t courseId)
{
    if (courseId == 0)
        return nullptr;
    JsonObject const course = ShowCourse(database, courseId, CourseDetail::Summary);
    JsonObject shown{{"Id", courseId}, {"Name", Member(course, "CourseName")}};
    for (char const* name : {"ClubName", "Country", "CountryCode", "City", "CountryId", "StateId", "ClubTimezone"})
        shown[name] = Member(course, name);
    return shown;
}

// `lastOrder` counts the rounds through all games of the event.
JsonObject ShowRelated(Database& database, Game const& game, int& lastOrder)
{
    JsonArray rounds;
    for (auto const round : KnownGame(game.Record).Rounds())
        rounds.push_back(
            JsonObject{{"Id", round.Id()}, {"Order", ++lastOrder}, {"State", StateOf(database, game, *round.Data)},
                {"Course", ShowRelatedCourse(database, round.Number("CourseId"))},
                {"StartTime", round.Get("StartTime")}, {"PrimaryGame", Integer(round.Get("PrimaryConfig"), "Id")},
                {"SecondaryGame", Integer(round.Get("SecondaryConfig"), "Id")}});
    return {{"Id", game.Id}, {"Name", Text(game.Record, "Name")},
        {"TournamentType", Text(game.Record, "TournamentType")},
        {"ConfigVersion", Integer(game.Record, "ConfigVersion")}, {"Rounds", std::move(rounds)}};
}

Game ReadEvent(Request const& request, GameRight right)
{
    Game event = ReadGame(request, request.Id("game"), right);
    if (!IsParentEvent(event))
        throw Refusal(400, 400, 1000, "This is no Red-vs-Blue event");
    return event;
}

Answer AddChild(Request& request)
{
    Game event = ReadEvent(request, GameRight::Edit);
    if (!event.IsOrganiser)
        throw Refusal::Forbidden("Only its organiser adds rounds to an event");
    Json child = request.Body();
    if (List(child, "Rounds").empty())
        throw Refusal(400, 400, 1010, "The game has no round");
    if (List(child, "Players").empty()) // Its groups are made from the event's players.
        child.as_object()["Players"] = List(event.Record, "Players");
    int64_t const childId = SaveGame(request, Integer(child, "Id"), child, event.Id).Id;
    PassOnPlayers(request.Db, event, event.Record); // Those that are played later get another number.
    return ShowGame(request, ReadGame(request, childId, GameRight::Edit));
}

using EventPlayer = PlayerView<Json const>;

// `former` and `player` are the event's entry before and after a change.
void FollowPlayer(EditedGame const& game, EventPlayer const& former, EventPlayer const& player)
{
    auto const own = FindIn(game.AllPlayers(), player.UserId());
    if (!own)
        return;
    bool const losesMatch = !player.IsIn() || player.SideId() != own.SideId();
    bool const hasOtherHcp = player.Hcp() != former.Hcp(); // The round may have its own.
    if (losesMatch)
        own.SetTeam(0);
    if (!player.IsIn())
        own.SetIn(false);
    if (player.Get("SuperTeam").is_object())
        own.Set("SuperTeam", player.Get("SuperTeam"));
    if (hasOtherHcp)
        own.Set("Hcp", player.Get("Hcp"));
    for (auto const place : game.AllPlaces()) {
        if (place.UserId() == player.UserId() && losesMatch)
            place.SetIn(false);
        if (place.UserId() == player.UserId() && hasOtherHcp)
            place.Set("Hcp", player.Get("Hcp"));
    }
}

// A player who is in no match of a round under way can still be given a side there: a substitute, say.
void FollowSide(EditedGame const& game, EventPlayer const& player)
{
    auto const own = FindIn(game.AllPlayers(), player.UserId());
    if (own && own.SideId() != player.SideId() && !FindIn(game.Places(), player.UserId()))
        own.Set("SuperTeam", player.Get("SuperTeam"));
}

void AddNewcomer(EditedGame const& game, EventPlayer const& player)
{
    if (auto const known = game.FindPlayer(player.UserId()))
        known.Set("HasLeft", false);
    else
        game.Put<PlayerView<Json>>("Players", *player.Data);
}

using Sides = std::array<int64_t, 2>; // The ids of the left and the right side.

// In a round, the side for which they have played it, whatever it is in the event by now.
int64_t SideOf(Game const& game, std::vector<int64_t> const& userIds)
{
    for (auto const player : KnownGame(game.Record).AllPlayers()) {
        if (std::ranges::count(userIds, player.UserId()) > 0)
            return player.SideId();
    }
    return 0;
}

// A match gives one point, or half a point to each side.
struct Points {
    std::array<double, 2> Won{};
    std::array<double, 2> Projected{}; // With the matches in progress as they stand.

    void Add(size_t side, double share, bool isFinal)
    {
        Projected[side] += share;
        Won[side] += isFinal ? share : 0;
    }

    JsonArray Show(Sides const& sides) const
    {
        JsonArray scores;
        for (size_t const side : {0u, 1u})
            scores.push_back(
                JsonObject{{"SuperTeamId", sides[side]}, {"Score", Won[side]}, {"ProjectedScore", Projected[side]}});
        return scores;
    }
};

Answer GetStanding(Request& request)
{
    Game const event = ReadEvent(request, GameRight::See);
    Sides sides{};
    size_t sideCount = 0;
    for (Json const& team : List(event.Record, "SuperTeams")) {
        if (!IsDeleted(team) && sideCount < sides.size())
            sides[sideCount++] = Integer(team, "Id");
    }

    Points total;
    JsonArray rounds;
    bool isFinished = true;
    for (int64_t const childId : ChildIds(request.Db, event.Id)) {
        Game const game = ReadRelative(request.Db, childId);
        for (auto const round : KnownGame(game.Record).Rounds()) {
            bool const isOver = IsRoundCompleted(game, *round.Data);
            Points points;
            std::vector<Standing> const lines = ScoreRound(request.Db, game, *round.Data).Primary;
            for (Standing const& line : lines) {
                auto const opponent = std::ranges::find(lines, line.OpponentId, &Standing::Id);
                int64_t const ownSide = SideOf(game, line.UserIds);
                auto const side =
                    size_t(std::ranges::find(sides, ownSide ? ownSide : SideOf(event, line.UserIds)) - sides.begin());
                if (line.Place != 1 || opponent == lines.end() || side == sides.size())
                    continue;
                double const share = opponent->Place == 1 ? 0.5 : 1;
                points.Add(side, share, isOver || line.IsFinished);
                total.Add(side, share, isOver || line.IsFinished);
            }
            isFinished = isFinished && isOver;
            rounds.push_back(
                JsonObject{{"RoundId", round.Id()}, {"IsFinished", isOver}, {"Results", points.Show(sides)}});
        }
    }
    return JsonObject{{"SuperEventId", std::to_string(event.Id)}, {"Results", total.Show(sides)},
        {"IsFinished", isFinished && !rounds.empty()}, {"RoundResults", rounds}};
}

void AddCalls(Api& api)
{
    api.Add("POST", "3/game/{game}/children", Access::SignedIn, AddChild);
    api.Add("GET", "3/game/{game}/rvb/result", Access::SignedIn, GetStanding);
}

}

extern Feature const RedsVsBlue{"RedsVsBlue", "", AddCalls, nullptr};

std::vector<int64_t> ChildIds(Database& database, int64_t parentId)
{
    return database.SelectInts("SELECT Id FROM Games LEFT JOIN GameRounds ON GameId = Id WHERE ParentId = ? "
                               "GROUP BY Id ORDER BY min(StartTime), Id",
        parentId);
}

void MakeRoundOf(Database& database, int64_t parentId, Game& game)
{
    Row const event = database.SelectOne("SELECT JoinCode, ViewCode FROM Games WHERE Id = ?", parentId);
    game.ParentId = parentId;
    game.JoinCode = event.Text("JoinCode");
    game.ViewCode = event.Text("ViewCode");
    game.Record["Parent"] = JsonObject{{"Id", parentId}, {"TournamentType", "rvb"}}; // For lists of rounds.
    database.Execute("UPDATE Games SET ParentId = ?, JoinCode = NULL, ViewCode = NULL WHERE Id = ?", parentId, game.Id);
}

JsonArray ShowChildren(Database& database, Game const& event)
{
    JsonArray children;
    int lastOrder = 0;
    for (int64_t const childId : ChildIds(database, event.Id))
        children.push_back(ShowRelated(database, ReadRelative(database, childId), lastOrder));
    return children;
}

Json ShowParent(Database& database, Game const& game)
{
    int lastOrder = 0;
    return game.ParentId == 0 ? Json() : ShowRelated(database, ReadRelative(database, game.ParentId), lastOrder);
}

void MarkRoundsOfEvent(Database& database, Game const& game, JsonArray& rounds)
{
    auto const siblings = ChildIds(database, game.ParentId);
    for (Json& round : rounds) {
        round.as_object()["State"] = StateOf(database, game, round);
        round.as_object()["Order"] = std::ranges::find(siblings, game.Id) - siblings.begin() + 1;
    }
}

void MarkPlayersInRounds(Database& database, Game const& event, JsonArray& players)
{
    std::set<int64_t> grouped, scored;
    for (int64_t const childId : ChildIds(database, event.Id)) {
        Game const game = ReadRelative(database, childId);
        KnownGame const record(game.Record);
        for (auto const place : record.Places())
            grouped.insert(place.UserId());
        std::set<int64_t> scorers; // Players, or teams that play one ball.
        for (Score const& score : ReadScores(database, childId))
            scorers.insert(score.UserId);
        for (auto const player : record.AllPlayers()) {
            if (scorers.contains(player.UserId()) || scorers.contains(player.TeamId()))
                scored.insert(player.UserId());
        }
    }
    for (Json& entry : players) {
        PlayerView<Json> const player{{&entry}};
        player.Set("SuperTeam",
            JsonObject{{"Id", player.SideId()}, {"Order", Integer(player.Get("SuperTeam"), "Order")},
                {"PlayerHasResultsEntered", scored.contains(player.UserId())},
                {"PlayerIsGrouped", grouped.contains(player.UserId())}});
    }
}

bool IsMatchUnderWay(Game const& game)
{
    auto const isOver = [&](auto const& round) { return IsRoundCompleted(game, *round.Data); };
    return game.ParentId != 0 && std::ranges::none_of(KnownGame(game.Record).Rounds(), isOver);
}

void KeepSides(Database& database, Game const& event, JsonObject& changed)
{
    auto const hasScores = [&](int64_t childId) { return !ReadScores(database, childId).empty(); };
    if (!IsParentEvent(event) || std::ranges::none_of(ChildIds(database, event.Id), hasScores))
        return;
    for (auto const player : EditedGame(changed).Players()) {
        auto const former = KnownGame(event.Record).FindPlayer(player.UserId());
        if (former.SideId() != 0)
            player.Set("SuperTeam", former.Get("SuperTeam"));
    }
}

static void FollowEvent(Database& database, Game& game, KnownGame const& event, KnownGame const& formerEvent)
{
    EditedGame const record(game.Record);
    auto const isOver = [&](auto const& round) { return IsRoundCompleted(game, *round.Data); };
    bool const hasScores = !ReadScores(database, game.Id).empty();
    if (hasScores && std::ranges::all_of(record.Rounds(), isOver))
        return;
    for (auto const player : event.AllPlayers()) {
        auto const former = formerEvent.FindPlayer(player.UserId());
        if (!former && player.IsIn())
            AddNewcomer(record, player);
        else if (former && !hasScores
            && (!player.IsIn() || player.SideId() != former.SideId() || player.Hcp() != former.Hcp()))
            FollowPlayer(record, former, player);
        if (hasScores && player.IsIn())
            FollowSide(record, player);
    }
}

void PassOnPlayers(Database& database, Game& event, JsonObject const& former)
{
    if (!IsParentEvent(event))
        return;
    int number = 0;
    for (int64_t const childId : ChildIds(database, event.Id)) {
        Game game = ReadRelative(database, childId);
        JsonObject const before = game.Record;
        game.Record["Name"] = Text(event.Record, "Name") + " Round " + std::to_string(++number); // As on its page.
        FollowEvent(database, game, KnownGame(event.Record), KnownGame(former));
        if (game.Record != before || Flag(before, "IsPrivate") != Flag(event.Record, "IsPrivate"))
            WriteGame(database, game);
    }
    event.Record = ReadRelative(database, event.Id).Record; // Its version has risen with theirs.
}

void NumberRounds(Database& database, Game& round)
{
    if (round.ParentId == 0)
        return;
    Game event = ReadRelative(database, round.ParentId);
    PassOnPlayers(database, event, event.Record);
    round.Record = ReadRelative(database, round.Id).Record;
}

void TouchParent(Database& database, Game const& game)
{
    if (game.ParentId == 0)
        return;
    Game parent = ReadRelative(database, game.ParentId);
    WriteGame(database, parent);
}

}
