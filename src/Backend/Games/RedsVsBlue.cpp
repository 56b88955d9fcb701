#include "Backend/Games/RedsVsBlue.h"

#include <algorithm>
#include <array>
#include <set>

#include "Backend/Courses/Courses.h"
#include "Backend/Games/GameChecks.h"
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
    auto const isManned = [](Json const& group) {
        return !IsDeleted(group) && !std::ranges::all_of(List(group, "Players"), IsDeleted);
    };
    if (std::ranges::none_of(List(game.Record, "Groups"), isManned))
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
    for (Json const& round : List(game.Record, "Rounds")) {
        if (!IsDeleted(round))
            rounds.push_back(JsonObject{{"Id", Member(round, "Id")}, {"Order", ++lastOrder},
                {"State", StateOf(database, game, round)},
                {"Course", ShowRelatedCourse(database, Integer(round, "CourseId"))},
                {"StartTime", Member(round, "StartTime")},
                {"PrimaryGame", Integer(Member(round, "PrimaryConfig"), "Id")},
                {"SecondaryGame", Integer(Member(round, "SecondaryConfig"), "Id")}});
    }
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
    Game const event = ReadEvent(request, GameRight::Edit);
    if (!event.IsOrganiser)
        throw Refusal::Forbidden("Only its organiser adds rounds to an event");
    Json child = request.Body();
    if (List(child, "Rounds").empty())
        throw Refusal(400, 400, 1010, "The game has no round");
    if (List(child, "Players").empty()) // Its groups are made from the event's players.
        child.as_object()["Players"] = List(event.Record, "Players");
    return ShowGame(request, SaveGame(request, Integer(child, "Id"), child, event.Id));
}

int64_t SideOf(Json const& player) { return Integer(Member(player, "SuperTeam"), "Id"); }

void TakeOutOfMatches(Game& game, JsonObject& player)
{
    player["Team"] = JsonObject{{"Id", 0}, {"Order", 0}};
    for (Json& group : EditList(game.Record, "Groups")) {
        for (Json& place : EditList(group.as_object(), "Players")) {
            if (Integer(place, "UserId") == Integer(player, "UserId"))
                place.as_object()["IsDeleted"] = true;
        }
    }
}

// `former` and `player` are the event's entry before and after a change.
void FollowPlayer(Game& game, Json const& former, Json const& player)
{
    int64_t const userId = Integer(player, "UserId");
    Json* const found = FindItem(EditList(game.Record, "Players"), "UserId", userId);
    if (!found)
        return;
    JsonObject& own = found->as_object();
    if (IsDeleted(player) || SideOf(player) != SideOf(*found))
        TakeOutOfMatches(game, own);
    if (IsDeleted(player))
        own["IsDeleted"] = true;
    if (Member(player, "SuperTeam").is_object())
        own["SuperTeam"] = Member(player, "SuperTeam");
    if (Real(player, "Hcp") == Real(former, "Hcp")) // The round may have its own.
        return;
    own["Hcp"] = Member(player, "Hcp");
    for (Json& group : EditList(game.Record, "Groups")) {
        if (Json* const place = FindItem(EditList(group.as_object(), "Players"), "UserId", userId))
            place->as_object()["Hcp"] = Member(player, "Hcp");
    }
}

// Who is in no match of a round under way can still be given a side there: a substitute, say.
void FollowSide(Game& game, Json const& player)
{
    int64_t const userId = Integer(player, "UserId");
    auto const isPlaying = [&](Json const& group) {
        Json const& place = Find(List(group, "Players"), "UserId", userId);
        return !IsDeleted(group) && !place.is_null() && !IsDeleted(place);
    };
    Json* const own = FindItem(EditList(game.Record, "Players"), "UserId", userId);
    if (own && SideOf(*own) != SideOf(player) && std::ranges::none_of(List(game.Record, "Groups"), isPlaying))
        own->as_object()["SuperTeam"] = Member(player, "SuperTeam");
}

void AddNewcomer(Game& game, Json const& player)
{
    JsonArray& players = EditList(game.Record, "Players");
    Json* const known = FindItem(players, "UserId", Integer(player, "UserId"));
    if (!known)
        players.push_back(player);
    else if (IsDeleted(*known))
        *known = player;
    else
        known->as_object()["HasLeft"] = false;
}

using Sides = std::array<int64_t, 2>; // The ids of the left and the right side.

// In a round, the side for which they have played it, whatever it is in the event by now.
int64_t SideOf(Game const& game, std::vector<int64_t> const& userIds)
{
    for (Json const& player : List(game.Record, "Players")) {
        if (std::ranges::count(userIds, Integer(player, "UserId")) > 0)
            return SideOf(player);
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
        for (Json const& round : List(game.Record, "Rounds")) {
            if (IsDeleted(round))
                continue;
            bool const isOver = IsRoundCompleted(game, round);
            Points points;
            std::vector<Standing> const lines = ScoreRound(request.Db, game, round).Primary;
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
                JsonObject{{"RoundId", Member(round, "Id")}, {"IsFinished", isOver}, {"Results", points.Show(sides)}});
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
        for (Json const& group : List(game.Record, "Groups")) {
            for (Json const& place : List(group, "Players")) {
                if (!IsDeleted(group) && !IsDeleted(place))
                    grouped.insert(Integer(place, "UserId"));
            }
        }
        std::set<int64_t> scorers; // Players, or teams that play one ball.
        for (Score const& score : ReadScores(database, childId))
            scorers.insert(score.UserId);
        for (Json const& player : List(game.Record, "Players")) {
            if (scorers.contains(Integer(player, "UserId")) || scorers.contains(Integer(Member(player, "Team"), "Id")))
                scored.insert(Integer(player, "UserId"));
        }
    }
    for (Json& player : players) {
        int64_t const userId = Integer(player, "UserId");
        JsonObject side{{"Id", SideOf(player)}, {"Order", Integer(Member(player, "SuperTeam"), "Order")},
            {"PlayerHasResultsEntered", scored.contains(userId)}, {"PlayerIsGrouped", grouped.contains(userId)}};
        player.as_object()["SuperTeam"] = std::move(side);
    }
}

bool IsMatchUnderWay(Game const& game)
{
    auto const isOver = [&](Json const& round) { return IsRoundCompleted(game, round); };
    return game.ParentId != 0 && std::ranges::none_of(List(game.Record, "Rounds"), isOver);
}

void KeepSides(Database& database, Game const& event, JsonObject& changed)
{
    auto const hasScores = [&](int64_t childId) { return !ReadScores(database, childId).empty(); };
    if (!IsParentEvent(event) || std::ranges::none_of(ChildIds(database, event.Id), hasScores))
        return;
    for (Json& player : EditList(changed, "Players")) {
        Json const* const former = FindItem(List(event.Record, "Players"), "UserId", Integer(player, "UserId"));
        if (former && !IsDeleted(*former) && !IsDeleted(player) && SideOf(*former) != 0)
            player.as_object()["SuperTeam"] = Member(*former, "SuperTeam");
    }
}

static void FollowEvent(Database& database, Game& game, JsonArray const& players, JsonArray const& formerPlayers)
{
    auto const isOver = [&](Json const& round) { return IsDeleted(round) || IsRoundCompleted(game, round); };
    bool const hasScores = !ReadScores(database, game.Id).empty();
    if (hasScores && std::ranges::all_of(List(game.Record, "Rounds"), isOver))
        return;
    for (Json const& player : players) {
        Json const* const former = FindItem(formerPlayers, "UserId", Integer(player, "UserId"));
        bool const wasIn = former && !IsDeleted(*former);
        if (!wasIn && !IsDeleted(player))
            AddNewcomer(game, player);
        else if (wasIn && !hasScores
            && (IsDeleted(player) || SideOf(player) != SideOf(*former) || Real(player, "Hcp") != Real(*former, "Hcp")))
            FollowPlayer(game, *former, player);
        if (hasScores && !IsDeleted(player))
            FollowSide(game, player);
    }
}

void PassOnPlayers(Database& database, Game& event, JsonArray const& formerPlayers)
{
    if (!IsParentEvent(event))
        return;
    for (int64_t const childId : ChildIds(database, event.Id)) {
        Game game = ReadRelative(database, childId);
        JsonObject const before = game.Record;
        FollowEvent(database, game, List(event.Record, "Players"), formerPlayers);
        if (game.Record != before || Flag(before, "IsPrivate") != Flag(event.Record, "IsPrivate"))
            WriteGame(database, game);
    }
    event.Record = ReadRelative(database, event.Id).Record; // Its version has risen with theirs.
}

void TouchParent(Database& database, Game const& game)
{
    if (game.ParentId == 0)
        return;
    Game parent = ReadRelative(database, game.ParentId);
    WriteGame(database, parent);
}

}
