#include "Backend/Games/EventSeating.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "Backend/Games/GameChecks.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Scoring/Formats.h"

namespace Lark::Backend {

namespace {

constexpr int64_t PlacesInGroup = 4;

JsonObject NoTeam() { return {{"Id", 0}, {"Order", 0}}; }

int64_t TeamOf(Json const& player) { return Integer(Member(player, "Team"), "Id"); }

// The organiser of a tournament may use two devices. Whom one has put into a team that the other has removed is in the pool
// again, in every round.
void SettleTeams(JsonObject& merged)
{
    if (!merged.contains("Groups"))
        return;
    std::set<int64_t> freed;
    for (Json& player : EditList(merged, "Players")) {
        Json const* const team = FindItem(List(merged, "Teams"), "Id", TeamOf(player));
        if (!team || !IsDeleted(*team))
            continue;
        player.as_object()["Team"] = NoTeam();
        freed.insert(Integer(player, "UserId"));
    }
    for (Json& group : EditList(merged, "Groups")) {
        for (Json& place : EditList(group.as_object(), "Players")) {
            if (freed.contains(Integer(place, "UserId")) && Integer(place, "TeamId") == 0)
                place.as_object()["IsDeleted"] = true;
        }
    }
}

bool IsInSlot(JsonObject const& game, Json const& group, JsonObject const& place)
{
    Json const& there = Find(
        List(Find(List(game, "Groups"), "Id", Integer(group, "Id")), "Players"), "UserId", Integer(place, "UserId"));
    return Integer(there, "Order") == Integer(place, "Order");
}

// Who has been put into a place that the organiser's other device has given away stays there, and the former one gets the
// next free place of the group, or is in the pool again.
void SettleGroups(JsonObject const& sent, JsonObject& merged)
{
    if (!merged.contains("Groups"))
        return;
    for (Json& group : EditList(merged, "Groups")) {
        if (IsDeleted(group))
            continue;
        std::map<int64_t, JsonObject*> slots;
        std::vector<JsonObject*> displaced;
        for (Json& place : EditList(group.as_object(), "Players")) {
            int64_t const slot = Integer(place, "Order");
            if (IsDeleted(place))
                continue;
            JsonObject* leaving = &place.as_object();
            auto const [other, isFree] = slots.emplace(slot, leaving);
            if (isFree || slot == 0)
                continue;
            if (IsInSlot(sent, group, *leaving))
                std::swap(leaving, other->second);
            displaced.push_back(leaving);
        }
        Json const& round = Find(List(merged, "Rounds"), "Id", Integer(group, "RoundId"));
        int64_t const size = Integer(Member(round, "GenericConfig"), "GroupSize", 4);
        for (JsonObject* const place : displaced) {
            int64_t slot = 1;
            while (slots.contains(slot))
                ++slot;
            if (slot <= size)
                (*place)["Order"] = slot;
            else
                (*place)["IsDeleted"] = true;
            slots.emplace(slot, place);
        }
    }
}

// Nobody can be scored without a team. Where players have no partners, any team does.
void EnsureTeams(Database& database, Game const& game, JsonObject& merged)
{
    JsonArray& teams = EditList(merged, "Teams");
    for (Json& player : EditList(merged, "Players")) {
        auto const isHere = [&](Json const& group) {
            Json const& place = Find(List(group, "Players"), "UserId", Integer(player, "UserId"));
            return !IsDeleted(group) && !place.is_null() && !IsDeleted(place) && Integer(place, "TeamId") == 0;
        };
        if (IsDeleted(player) || TeamOf(player) != 0 || std::ranges::none_of(List(merged, "Groups"), isHere))
            continue;
        auto const hasRoom = [&](Json const& team) {
            auto const isMember = [&](Json const& other) { return TeamOf(other) == Integer(team, "Id"); };
            return std::ranges::count_if(List(merged, "Players"), isMember) < PlacesInGroup;
        };
        auto team = std::ranges::find_if(teams, hasRoom);
        if (team == teams.end()) {
            int64_t const id = MakeTeamId(database);
            AddGamePart(database, game.Id, "Teams", id);
            team = teams.insert(teams.end(), JsonObject{{"Id", id}, {"Name", ""}});
        }
        team->as_object()["IsDeleted"] = false;
        player.as_object()["Team"] = JsonObject{{"Id", Integer(*team, "Id")}, {"Order", 0}};
    }
}

// Both devices may have filled the same team. Those stay whom the sender has put there, as many as the formats allow, or as
// one of the devices has let in.
void LimitTeams(JsonObject const& sent, JsonObject const& current, JsonObject& merged)
{
    int64_t const teamSize = TeamSizeIn(merged);
    if (teamSize < 2 || !merged.contains("Groups") || !merged.contains("Teams"))
        return;
    auto const countIn = [](JsonObject const& game, int64_t teamId) {
        return std::ranges::count_if(
            List(game, "Players"), [&](Json const& player) { return !IsDeleted(player) && TeamOf(player) == teamId; });
    };
    std::map<int64_t, std::vector<JsonObject*>> members;
    for (Json& player : EditList(merged, "Players")) {
        if (Flag(player, "HasLeft"))
            player.as_object()["Team"] = NoTeam();
        else if (!IsDeleted(player) && TeamOf(player) != 0)
            members[TeamOf(player)].push_back(&player.as_object());
    }
    for (auto& [teamId, players] : members) {
        std::ranges::stable_partition(players, [&, id = teamId](JsonObject* player) {
            return TeamOf(Find(List(sent, "Players"), "UserId", Integer(*player, "UserId"))) == id;
        });
        int64_t const limit = std::max({teamSize, countIn(sent, teamId), countIn(current, teamId)});
        for (size_t index = size_t(limit); index < players.size(); ++index)
            (*players[index])["Team"] = NoTeam();
    }
}

// Fills a group with whole teams. Who had a place there before finds it again.
void Fill(JsonObject& group, JsonObject const& merged, std::vector<int64_t> const& teams, auto const& isFree)
{
    JsonArray& places = EditList(group, "Players");
    Json const& tees = Member(Find(List(merged, "Rounds"), "Id", Integer(group, "RoundId")), "DefaultTeeboxId");
    std::vector<int64_t> seated; // Partners stand together.
    for (int64_t const teamId : teams) {
        for (Json const& player : List(merged, "Players")) {
            int64_t const userId = Integer(player, "UserId");
            if (IsDeleted(player) || Flag(player, "HasLeft") || TeamOf(player) != teamId || !isFree(userId))
                continue;
            seated.push_back(userId);
            if (!FindItem(places, "UserId", userId))
                places.push_back(JsonObject{{"UserId", userId}, {"Order", 0}, {"Hcp", Member(player, "Hcp")},
                    {"HcpStatus", "NONE"}, {"IsDeleted", true},
                    {"TeeboxId", Member(tees, Text(player, "Gender") == "female" ? "Women" : "Men")}});
        }
    }
    std::set<int64_t> slots;
    bool isChanged = false;
    for (Json const& place : places) {
        bool const isSeated = std::ranges::count(seated, Integer(place, "UserId")) > 0;
        isChanged |= isSeated == IsDeleted(place) || (isSeated && !slots.insert(Integer(place, "Order")).second);
    }
    if (!isChanged)
        return;
    for (Json& place : places) {
        auto const seat = std::ranges::find(seated, Integer(place, "UserId"));
        place.as_object()["IsDeleted"] = seat == seated.end();
        if (seat != seated.end())
            place.as_object()["Order"] = seat - seated.begin() + 1;
    }
}

// One device may have changed a team while the other put it into a group. Each team plays whole and in one group of a
// round, if there is room for it, and is in the pool otherwise.
void SeatTeams(JsonObject const& sent, JsonObject& merged, std::set<int64_t> const& fixed, int64_t teamSize)
{
    auto const teamAt = [&](Json const& place) {
        Json const& player = Find(List(merged, "Players"), "UserId", Integer(place, "UserId"));
        return IsDeleted(place) || player.is_null() || IsDeleted(player) ? 0 : TeamOf(player);
    };
    std::set<std::pair<int64_t, int64_t>> hasPlayed; // By round and golfer.
    std::map<std::pair<int64_t, int64_t>, int64_t> groups; // By round and team.
    for (Json const& group : List(merged, "Groups")) {
        Json const& own = Find(List(sent, "Groups"), "Id", Integer(group, "Id"));
        for (Json const& place : List(group, "Players")) {
            int64_t const roundId = Integer(group, "RoundId"), userId = Integer(place, "UserId");
            if (IsDeleted(group) || teamAt(place) == 0)
                continue;
            if (fixed.contains(Integer(group, "Id"))) {
                hasPlayed.emplace(roundId, userId);
                continue;
            }
            auto const [known, isFirst] = groups.emplace(std::pair(roundId, teamAt(place)), Integer(group, "Id"));
            Json const& chosen = Find(List(own, "Players"), "UserId", userId);
            if (!isFirst && !chosen.is_null() && !IsDeleted(chosen))
                known->second = Integer(group, "Id");
        }
    }
    for (Json& group : EditList(merged, "Groups")) {
        if (IsDeleted(group) || fixed.contains(Integer(group, "Id")))
            continue;
        int64_t const roundId = Integer(group, "RoundId");
        std::vector<std::pair<int64_t, int64_t>> teams; // With the slots of their players.
        for (Json const& place : List(group, "Players")) {
            int64_t const teamId = teamAt(place);
            if (teamId != 0 && groups.at({roundId, teamId}) == Integer(group, "Id"))
                teams.emplace_back(Integer(place, "Order"), teamId);
        }
        std::ranges::stable_sort(teams, {}, &std::pair<int64_t, int64_t>::first);
        std::vector<int64_t> seated;
        for (auto const& [slot, teamId] : teams) {
            if (std::ranges::count(seated, teamId) == 0 && std::ssize(seated) < PlacesInGroup / teamSize)
                seated.push_back(teamId);
        }
        Fill(group.as_object(), merged, seated, [&](int64_t userId) { return !hasPlayed.contains({roundId, userId}); });
    }
}

// ---- The matches of a round, whose groups have four slots. Slots 1 and 2 share a team, and so do 3 and 4.

Json* FindPlayer(JsonObject& round, JsonObject const& place)
{
    return FindItem(EditList(round, "Players"), "UserId", Integer(place, "UserId"));
}

JsonObject& EditTeamOf(JsonObject& round, JsonObject const& place)
{
    Json& team = FindPlayer(round, place)->as_object()["Team"];
    return team.is_object() ? team.as_object() : team.emplace_object();
}

bool HasPlayers(JsonObject const& round, int64_t teamId)
{
    return std::ranges::any_of(
        List(round, "Players"), [&](Json const& player) { return !IsDeleted(player) && TeamOf(player) == teamId; });
}

// The one who stays takes the other's team, with its scores.
void MakeWay(JsonObject& round, JsonObject& leaving, JsonObject const& staying)
{
    leaving["IsDeleted"] = true;
    JsonObject& team = EditTeamOf(round, leaving);
    if (Integer(team, "Id") != 0)
        EditTeamOf(round, staying) = team;
    team = NoTeam();
}

// Gives the players of two slots a team that nobody else has.
void ShareTeam(Database& database, int64_t gameId, JsonObject& round, std::vector<JsonObject*> const& teams)
{
    std::set<int64_t> formerIds;
    for (JsonObject* const team : teams) {
        formerIds.insert(Integer(*team, "Id"));
        (*team)["Id"] = 0;
    }
    formerIds.erase(0);
    if (teams.empty())
        return;
    auto const free = std::ranges::find_if(formerIds, [&](int64_t id) { return !HasPlayers(round, id); });
    int64_t const sharedId = free != formerIds.end() ? *free : MakeTeamId(database);
    for (JsonObject* const team : teams)
        (*team)["Id"] = sharedId;

    JsonArray& all = EditList(round, "Teams");
    if (free == formerIds.end()) {
        AddGamePart(database, gameId, "Teams", sharedId);
        all.push_back(JsonObject{{"Id", sharedId}, {"Name", ""}});
    } else if (Json* const team = FindItem(all, "Id", sharedId)) {
        team->as_object()["IsDeleted"] = false; // The other phone may have removed it.
    }
    for (int64_t const id : formerIds) {
        if (Json* const team = HasPlayers(round, id) ? nullptr : FindItem(all, "Id", id))
            team->as_object()["IsDeleted"] = true;
    }
}

// Opponents share a team in singles, and partners in all other formats.
int64_t SideOfSlot(JsonObject const& round, int64_t slot)
{
    bool const isSingles = Integer(List(round, "Rounds").at(0), "PrimaryGame") == Scoring::SinglesFormat;
    return (isSingles ? slot % 2 == 1 : slot <= 2) ? 1 : 2;
}

}

int64_t TeamSizeIn(JsonObject const& game)
{
    Json const& formats = Member(game, "RoundTemplate");
    int const primary = Scoring::TeamSizeOf(int(Integer(Member(formats, "PrimaryConfig"), "Id")));
    int const side = Scoring::TeamSizeOf(int(Integer(Member(formats, "SecondaryConfig"), "Id")));
    return primary > 1 && side > 1 ? std::min(primary, side) : std::max(primary, side);
}

void SettlePlayers(Database& database, Game const& game, JsonObject const& sent, JsonObject& merged)
{
    if (Text(game.Record, "TournamentType") != "user" || !merged.contains("Groups") || !merged.contains("Teams"))
        return;
    int64_t const teamSize = TeamSizeIn(merged);
    if (teamSize < 2)
        return EnsureTeams(database, game, merged);
    std::set<int64_t> fixed = FindPlayedGroups(database, game);
    for (Json const& group : List(merged, "Groups")) {
        bool playsForFormerTeams = false, isWhole = true;
        for (Json const& place : List(group, "Players")) {
            playsForFormerTeams |= !IsDeleted(place) && Integer(place, "TeamId") != 0;
            Json const& team = Find(List(merged, "Teams"), "Id", TeamIdIn(merged, place));
            isWhole &= IsDeleted(place) || (!team.is_null() && !IsDeleted(team));
        }
        if (playsForFormerTeams && isWhole)
            fixed.insert(Integer(group, "Id"));
    }
    SeatTeams(sent, merged, fixed, teamSize);
}

void SettleTournament(Database& database, Game const& game, JsonObject const& base, JsonObject const& sent,
    JsonObject const& current, JsonObject& merged)
{
    SettleTeams(merged);
    SettleGroups(sent, merged);
    if (base == current)
        return;
    LimitTeams(sent, current, merged);
    SettlePlayers(database, game, sent, merged);
}

void SettleMatches(Database& database, int64_t gameId, JsonObject const& sent, JsonObject& merged, bool hasOtherFormat)
{
    if (!merged.contains("Groups"))
        return;
    for (Json& group : EditList(merged, "Groups")) {
        std::map<int64_t, JsonObject*> slots;
        for (Json& place : EditList(group.as_object(), "Players")) {
            int64_t const slot = Integer(place, "Order");
            JsonObject* player = &place.as_object();
            if (IsDeleted(group) || IsDeleted(place) || slot == 0 || !FindPlayer(merged, *player))
                continue;
            Json const& own = Find(List(sent, "Players"), "UserId", Integer(place, "UserId"));
            auto const sideOf = [](Json const& golfer) { return Integer(Member(golfer, "SuperTeam"), "Id"); };
            int64_t const side = sideOf(*FindPlayer(merged, *player));
            bool const hasOtherSide = !own.is_null() && sideOf(own) != side; // In the event, meanwhile.
            if (hasOtherSide || (hasOtherFormat && side != 0 && side != SideOfSlot(merged, slot))) {
                (*player)["IsDeleted"] = true;
                EditTeamOf(merged, *player) = NoTeam();
                continue;
            }
            auto const [other, isFree] = slots.emplace(slot, player);
            if (isFree)
                continue;
            if (IsInSlot(sent, group, *player))
                std::swap(player, other->second);
            MakeWay(merged, *player, *other->second);
        }
        for (int64_t const first : {1, 3}) {
            std::vector<JsonObject*> teams;
            for (auto const& [slot, place] : slots) {
                if (slot == first || slot == first + 1)
                    teams.push_back(&EditTeamOf(merged, *place));
            }
            ShareTeam(database, gameId, merged, teams);
        }
    }
}

}
