#include "Backend/Games/PlayedGroups.h"

#include <algorithm>
#include <map>

#include "Backend/Games/EventSeating.h"
#include "Backend/Games/GameRecord.h"

namespace Lark::Backend {

namespace {

// In Red vs Blue with their slots, which tell who plays whom.
std::set<std::pair<int64_t, int64_t>> PlayersOf(Game const& game, auto const& group)
{
    std::set<std::pair<int64_t, int64_t>> players;
    for (auto const place : group.Places())
        players.emplace(place.UserId(), game.ParentId != 0 ? place.Slot() : 0);
    return players;
}

using Scorers = std::map<int64_t, std::set<int64_t>>; // The players and teams that have scores, by round.

Scorers FindScorers(Database& database, Game const& game)
{
    Scorers scorers;
    for (Json const& score : ReadResults(database, game.Id, ResultKind::Score)) {
        if (Integer(score, "Strokes", -1) >= 0)
            scorers[Integer(score, "RoundId")].insert(Integer(score, "UserId"));
    }
    return scorers;
}

// Whether the player of the place has a score in the round, or a team's one ball has.
bool IsScorer(Scorers const& scorers, auto const& game, int64_t roundId, auto const& place)
{
    auto const found = scorers.find(roundId);
    return found != scorers.end()
        && (found->second.contains(place.UserId()) || found->second.contains(game.TeamOf(place)));
}

bool IsOver(Game const& game, auto const& group)
{
    return group.HasEnded() || IsRoundCompleted(game, Find(List(game.Record, "Rounds"), "Id", group.RoundId()));
}

// The round of a restored group may have moved to another time or course.
void FollowRound(Game const& game, JsonObject const& changed, GroupView<Json> const& group)
{
    KnownGame const next(changed);
    auto const former = KnownGame(game.Record).FindRound(group.RoundId());
    auto const round = next.FindRound(group.RoundId());
    auto const time = group.StartTime(), planned = former.StartTime(), start = round.StartTime();
    if (time && planned && start && planned != start)
        group.Set("StartTime", ToIso(*time + *start - *planned));
    if (former.Number("CourseId") == round.Number("CourseId"))
        return;
    for (auto const place : group.AllPlaces()) {
        if (Json const& tee = UsualTee(round, next.FindPlayer(place.UserId())); !tee.is_null())
            place.Set("TeeboxId", tee);
    }
}

// Until a group of a tournament is over anything can be done with it, but whoever leaves after a score stays there.
bool KeepsPlayers(Game const& game, Scorers const& scorers, GroupView<Json const> const& group, JsonObject& changed)
{
    GameView const next(changed);
    if (game.ParentId != 0 || IsOver(game, group)) {
        auto const kept = next.FindGroup(group.Id());
        return kept && PlayersOf(game, kept) == PlayersOf(game, group);
    }
    return std::ranges::all_of(group.Places(), [&](auto const& place) {
        return next.FindPlayer(place.UserId()) || next.HasPlace(group.RoundId(), place.UserId())
            || !IsScorer(scorers, GameView(game.Record), group.RoundId(), place);
    });
}

// A round keeps all of its groups when a played one would change, so that nobody gets two places or none.
// Returns those rounds.
std::set<int64_t> RestoreGroups(
    Game const& game, Scorers const& scorers, std::set<int64_t> const& played, JsonObject& changed)
{
    GameView const former(game.Record);
    GameView const next(changed);
    std::set<int64_t> rounds;
    for (auto const group : former.AllGroups()) {
        if (played.contains(group.Id()) && !KeepsPlayers(game, scorers, group, changed))
            rounds.insert(group.RoundId());
    }
    for (auto const group : next.AllGroups()) {
        if (rounds.contains(group.RoundId()))
            group.SetIn(false);
    }
    for (auto const group : former.AllGroups()) {
        if (!rounds.contains(group.RoundId()))
            continue;
        GroupView<Json> const now{next.Put("Groups", *group.Data)};
        FollowRound(game, changed, now);
        if (played.contains(group.Id()))
            continue;
        for (auto const place : now.AllPlaces()) {
            if (!next.FindPlayer(place.UserId()))
                place.SetIn(false);
        }
    }
    return rounds;
}

// Whoever has left a tournament after a score plays on, perhaps alone: the organiser can rearrange only the others.
void KeepLeavers(Game const& game, Scorers const& scorers, std::set<int64_t> const& played, JsonObject& changed)
{
    GameView const former(game.Record);
    GameView const next(changed);
    for (auto const group : former.Groups()) {
        for (auto const place : group.Places()) {
            auto const team = FindIn(next.AllTeams(), former.TeamOf(place));
            bool const isTeamGone = team && !team.IsIn(); // Put back, it would get new players in the next format.
            if (isTeamGone || !played.contains(group.Id()) || !next.FindPlayer(place.UserId()).HasLeft()
                || next.HasPlace(group.RoundId(), place.UserId()) || !IsScorer(scorers, former, group.RoundId(), place))
                continue;
            GroupView<Json> now = FindIn(next.AllGroups(), group.Id());
            if (!now.IsIn()) {
                now = {next.Put("Groups", *group.Data)};
                for (auto const other : now.AllPlaces())
                    other.SetIn(false);
            }
            PlaceView<Json> const kept{GameView(now.Data->as_object()).Put<PlaceView<Json>>("Players", *place.Data)};
            kept.SetSlot(0); // Somebody else may have the former one.
        }
    }
}

void KeepPlayer(Game const& game, std::set<int64_t> const& played, Json const& former, JsonObject& changed)
{
    bool hasPlayed = false;
    bool hasOtherPlace = false;
    for (auto const group : GameView(changed).Groups()) {
        if (group.FindPlace(Integer(former, "UserId")))
            (played.contains(group.Id()) ? hasPlayed : hasOtherPlace) = true;
    }
    if (!hasPlayed)
        return;

    JsonArray& players = EditList(changed, "Players");
    Json* found = FindItem(players, "UserId", Integer(former, "UserId"));
    if (!found)
        found = &players.emplace_back(JsonObject{{"UserId", Member(former, "UserId")}, {"IsDeleted", true}});
    JsonObject& player = found->as_object();
    if (IsDeleted(player)) {
        JsonObject kept = former.as_object();
        kept["Team"] = JsonObject{{"Id", 0}, {"Order", 0}}; // Another one can take the place.
        kept["HasLeft"] = true;
        player = std::move(kept);
    } else if (hasOtherPlace) {
        player["HasLeft"] = false;
    }

    if (game.ParentId != 0) { // The game has no other round.
        player["SuperTeam"] = Member(former, "SuperTeam");
        player["Team"] = Member(former, "Team");
    }
}

// Whoever has another team by now plays the round for the former one. Those without a score change teams there too.
void KeepTeams(Game const& game, Scorers const& scorers, std::set<int64_t> const& played,
    std::set<int64_t> const& restoredRounds, JsonObject& changed)
{
    GameView const next(changed);
    for (auto const group : next.AllGroups()) {
        bool const isRestored = restoredRounds.contains(group.RoundId());
        if (!isRestored && !played.contains(group.Id()))
            continue;
        bool const areAllKept = isRestored || IsOver(game, FindIn(GameView(game.Record).AllGroups(), group.Id()));
        for (auto const place : group.Places()) {
            if (!areAllKept && !IsScorer(scorers, GameView(game.Record), group.RoundId(), place))
                continue;
            auto const former = FindIn(GameView(game.Record).AllPlayers(), place.UserId());
            auto const player = FindIn(next.AllPlayers(), place.UserId());
            if (!player || place.FormerTeamId() != 0 || former.TeamId() == 0 || former.TeamId() == player.TeamId())
                continue;
            place.Set("TeamId", former.TeamId());
            place.Set("TeamOrder", Integer(former.Get("Team"), "Order"));
        }
    }
}

void RestoreTeams(Game const& game, std::set<int64_t> const& played, JsonObject& changed)
{
    GameView const next(changed);
    for (auto const group : next.Groups()) {
        if (!played.contains(group.Id()))
            continue;
        for (auto const place : group.Places()) {
            int64_t const teamId = next.TeamOf(place);
            auto const former = GameView(game.Record).FindTeam(teamId);
            if (teamId != 0 && former && !next.FindTeam(teamId))
                next.Put("Teams", *former.Data);
        }
    }
}

std::set<int64_t> FindPlayed(Scorers const& scorers, Game const& game)
{
    std::set<int64_t> played;
    GameView const record(game.Record);
    for (auto const group : record.Groups()) {
        for (auto const place : group.Places()) {
            if (IsScorer(scorers, record, group.RoundId(), place))
                played.insert(group.Id());
        }
    }
    return played;
}

}

std::set<int64_t> FindPlayedGroups(Database& database, Game const& game)
{
    return FindPlayed(FindScorers(database, game), game);
}

std::set<int64_t> FindFinishedGroups(Database& database, Game const& game)
{
    std::set<int64_t> groups = FindPlayedGroups(database, game);
    std::erase_if(groups, [&](int64_t id) { return !IsOver(game, GameView(game.Record).FindGroup(id)); });
    return groups;
}

bool HasScored(Database& database, Game const& game, int64_t userId)
{
    int64_t const teamId = FindIn(GameView(game.Record).AllPlayers(), userId).TeamId();
    return std::ranges::any_of(FindScorers(database, game), [&](auto const& round) {
        return round.second.contains(userId) || (teamId != 0 && round.second.contains(teamId));
    });
}

bool KeepPlayedGroups(Database& database, Game const& game, JsonObject& changed)
{
    if (!IsOfEvent(game))
        return false;
    auto const scorers = FindScorers(database, game);
    std::set<int64_t> played = FindPlayed(scorers, game);
    GameView const next(changed);
    std::erase_if(played, [&](int64_t id) {
        auto const round = FindIn(next.AllRounds(), GameView(game.Record).FindGroup(id).RoundId());
        return round && !round.IsIn();
    });
    if (played.empty())
        return false;
    auto const restored = RestoreGroups(game, scorers, played, changed);
    if (game.ParentId == 0)
        KeepLeavers(game, scorers, played, changed);
    for (Json const& former : List(game.Record, "Players")) {
        if (!IsDeleted(former))
            KeepPlayer(game, played, former, changed);
    }
    if (game.ParentId == 0) {
        KeepTeams(game, scorers, played, restored, changed);
        for (auto const group : next.AllGroups()) {
            if (restored.contains(group.RoundId()))
                played.insert(group.Id());
        }
    }
    RestoreTeams(game, played, changed);
    return !restored.empty();
}

}
