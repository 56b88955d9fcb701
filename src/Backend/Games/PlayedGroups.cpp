#include "Backend/Games/PlayedGroups.h"

#include <algorithm>
#include <map>

#include "Backend/Time.h"

namespace Lark::Backend {

namespace {

// In Red vs Blue with their slots, which tell who plays whom.
std::set<std::pair<int64_t, int64_t>> PlayersOf(Game const& game, Json const& group)
{
    std::set<std::pair<int64_t, int64_t>> players;
    for (Json const& place : List(group, "Players")) {
        if (!IsDeleted(place))
            players.emplace(Integer(place, "UserId"), game.ParentId != 0 ? Integer(place, "Order") : 0);
    }
    return players;
}

// The players and teams that have scores, by round.
std::map<int64_t, std::set<int64_t>> FindScorers(Database& database, Game const& game)
{
    std::map<int64_t, std::set<int64_t>> scorers;
    for (Json const& score : ReadResults(database, game.Id, "PlayedHoles")) {
        if (Integer(score, "Strokes", -1) >= 0)
            scorers[Integer(score, "RoundId")].insert(Integer(score, "UserId"));
    }
    return scorers;
}

// The round of a restored group may have moved to another time or course.
void FollowRound(Game const& game, JsonObject const& changed, JsonObject& group)
{
    Json const& former = Find(List(game.Record, "Rounds"), "Id", Integer(group, "RoundId"));
    Json const& round = Find(List(changed, "Rounds"), "Id", Integer(group, "RoundId"));
    auto const time = FromIso(Text(group, "StartTime"));
    auto const planned = FromIso(Text(former, "StartTime")), start = FromIso(Text(round, "StartTime"));
    if (time && planned && start && planned != start)
        group["StartTime"] = ToIso(*time + *start - *planned);
    if (Integer(former, "CourseId") == Integer(round, "CourseId"))
        return;
    for (Json& place : EditList(group, "Players")) {
        Json const& player = Find(List(changed, "Players"), "UserId", Integer(place, "UserId"));
        char const* const gender = Text(player, "Gender") == "female" ? "Women" : "Men";
        if (Json const& tee = Member(Member(round, "DefaultTeeboxId"), gender); !tee.is_null())
            place.as_object()["TeeboxId"] = tee;
    }
}

// A round keeps all of its groups when a played one would change, so that nobody gets two places or none.
// Returns those rounds.
std::set<int64_t> RestoreGroups(Game const& game, std::set<int64_t> const& played, JsonObject& changed)
{
    JsonArray const& formerGroups = List(game.Record, "Groups");
    JsonArray& groups = EditList(changed, "Groups");
    std::set<int64_t> rounds;
    for (Json const& former : formerGroups) {
        Json const* const group = FindItem(groups, "Id", Integer(former, "Id"));
        if (played.contains(Integer(former, "Id"))
            && (!group || IsDeleted(*group) || PlayersOf(game, *group) != PlayersOf(game, former)))
            rounds.insert(Integer(former, "RoundId"));
    }
    for (Json& group : groups) {
        if (rounds.contains(Integer(group, "RoundId")))
            group.as_object()["IsDeleted"] = true;
    }
    for (Json const& former : formerGroups) {
        if (!rounds.contains(Integer(former, "RoundId")))
            continue;
        Json* group = FindItem(groups, "Id", Integer(former, "Id"));
        if (group)
            *group = former;
        else
            group = &groups.emplace_back(former);
        FollowRound(game, changed, group->as_object());
        if (played.contains(Integer(former, "Id")))
            continue;
        for (Json& place : EditList(group->as_object(), "Players")) {
            Json const* const player = FindItem(List(changed, "Players"), "UserId", Integer(place, "UserId"));
            if (!player || IsDeleted(*player))
                place.as_object()["IsDeleted"] = true;
        }
    }
    return rounds;
}

void KeepPlayer(Game const& game, std::set<int64_t> const& played, Json const& former, JsonObject& changed)
{
    bool hasPlayed = false;
    bool hasOtherPlace = false;
    for (Json& group : EditList(changed, "Groups")) {
        Json* const place = FindItem(EditList(group.as_object(), "Players"), "UserId", Integer(former, "UserId"));
        if (!place || IsDeleted(*place) || IsDeleted(group))
            continue;
        if (played.contains(Integer(group, "Id")))
            hasPlayed = true;
        else
            hasOtherPlace = true;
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

// Whoever has another team by now plays the round for the former one.
void KeepTeams(Game const& game, std::set<int64_t> const& groupIds, JsonObject& changed)
{
    for (Json& group : EditList(changed, "Groups")) {
        if (!groupIds.contains(Integer(group, "Id")))
            continue;
        for (Json& place : EditList(group.as_object(), "Players")) {
            int64_t const userId = Integer(place, "UserId");
            Json const* const former = FindItem(List(game.Record, "Players"), "UserId", userId);
            Json const* const player = FindItem(List(changed, "Players"), "UserId", userId);
            if (!former || !player || IsDeleted(place) || Integer(place, "TeamId") != 0)
                continue;
            Json const& team = Member(*former, "Team");
            int64_t const teamId = Integer(team, "Id");
            if (teamId != 0 && teamId != Integer(Member(*player, "Team"), "Id")) {
                place.as_object()["TeamId"] = teamId;
                place.as_object()["TeamOrder"] = Integer(team, "Order");
            }
        }
    }
}

void RestoreTeams(Game const& game, std::set<int64_t> const& played, JsonObject& changed)
{
    JsonArray& teams = EditList(changed, "Teams");
    for (Json const& group : List(changed, "Groups")) {
        if (!played.contains(Integer(group, "Id")))
            continue;
        for (Json const& place : List(group, "Players")) {
            int64_t const teamId = IsDeleted(place) ? 0 : TeamIdIn(changed, place);
            Json const* const former = teamId == 0 ? nullptr : FindItem(List(game.Record, "Teams"), "Id", teamId);
            if (!former)
                continue;
            if (Json* const team = FindItem(teams, "Id", teamId); !team)
                teams.push_back(*former);
            else if (IsDeleted(*team))
                *team = *former;
        }
    }
}

}

int64_t TeamIdIn(JsonObject const& game, Json const& place)
{
    if (int64_t const teamId = Integer(place, "TeamId"))
        return teamId;
    Json const* const player = FindItem(List(game, "Players"), "UserId", Integer(place, "UserId"));
    return player ? Integer(Member(*player, "Team"), "Id") : 0;
}

std::set<int64_t> FindPlayedGroups(Database& database, Game const& game)
{
    std::set<int64_t> played;
    auto const scorers = FindScorers(database, game);
    for (Json const& group : List(game.Record, "Groups")) {
        auto const found = scorers.find(Integer(group, "RoundId"));
        if (found == scorers.end() || IsDeleted(group))
            continue;
        for (Json const& place : List(group, "Players")) {
            if (!IsDeleted(place)
                && (found->second.contains(Integer(place, "UserId"))
                    || found->second.contains(TeamIdIn(game.Record, place))))
                played.insert(Integer(group, "Id"));
        }
    }
    return played;
}

bool HasScored(Database& database, Game const& game, int64_t userId)
{
    Json const* const player = FindItem(List(game.Record, "Players"), "UserId", userId);
    int64_t const teamId = player ? Integer(Member(*player, "Team"), "Id") : 0;
    return std::ranges::any_of(FindScorers(database, game), [&](auto const& round) {
        return round.second.contains(userId) || (teamId != 0 && round.second.contains(teamId));
    });
}

bool KeepPlayedGroups(Database& database, Game const& game, JsonObject& changed, std::set<int64_t> const& newFormats)
{
    if (!IsOfEvent(game))
        return false;
    std::set<int64_t> played = FindPlayedGroups(database, game);
    std::erase_if(played, [&](int64_t id) {
        int64_t const roundId = Integer(*FindItem(List(game.Record, "Groups"), "Id", id), "RoundId");
        Json const* const round = FindItem(List(changed, "Rounds"), "Id", roundId);
        Json const* const group = FindItem(List(changed, "Groups"), "Id", id);
        return (round && IsDeleted(*round)) || (group && IsDeleted(*group) && newFormats.contains(roundId));
    });
    if (played.empty())
        return false;
    auto const restored = RestoreGroups(game, played, changed);
    for (Json const& former : List(game.Record, "Players")) {
        if (!IsDeleted(former))
            KeepPlayer(game, played, former, changed);
    }
    if (game.ParentId == 0) {
        for (Json const& group : List(changed, "Groups")) {
            if (restored.contains(Integer(group, "RoundId")))
                played.insert(Integer(group, "Id"));
        }
        KeepTeams(game, played, changed);
    }
    RestoreTeams(game, played, changed);
    return !restored.empty();
}

}
