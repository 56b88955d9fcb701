#include "Backend/Games/EventSeating.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "Backend/Games/GameChecks.h"
#include "Backend/Games/GameRecord.h"
#include "Backend/Games/PlayedGroups.h"
#include "Backend/Games/RedsVsBlue.h"
#include "Scoring/Formats.h"

namespace Lark::Backend {

namespace {

auto CountMembers(auto const& game, int64_t teamId)
{
    return std::ranges::count_if(game.Players(), [&](auto const& player) { return player.TeamId() == teamId; });
}

ItemView<Json> AddTeam(Database& database, int64_t gameId, EditedGame const& game)
{
    int64_t const id = MakeTeamId(database);
    AddGamePart(database, gameId, "Teams", id);
    return game.Put("Teams", JsonObject{{"Id", id}, {"Name", ""}});
}

// The organiser of a tournament may use two devices. A player whom one has put into a team that the other has removed
// is in the pool again, in every round.
void SettleTeams(EditedGame const& merged)
{
    std::set<int64_t> freed;
    for (auto const player : merged.AllPlayers()) {
        auto const team = FindIn(merged.AllTeams(), player.TeamId());
        if (!team || team.IsIn())
            continue;
        player.SetTeam(0);
        freed.insert(player.UserId());
    }
    for (auto const group : merged.AllGroups()) {
        for (auto const place : group.AllPlaces()) {
            if (freed.contains(place.UserId()) && place.FormerTeamId() == 0)
                place.SetIn(false);
        }
    }
}

bool IsInSlot(KnownGame const& game, GroupView<Json> const& group, PlaceView<Json> const& place)
{
    return game.FindGroup(group.Id()).FindPlace(place.UserId()).Slot() == place.Slot();
}

// A player who has been put into a place that the organiser's other device has given away stays there, and the former
// one gets the next free place of the group, or is in the pool again.
void SettleGroups(KnownGame const& sent, EditedGame const& merged)
{
    for (auto const group : merged.Groups()) {
        std::map<int64_t, PlaceView<Json>> slots;
        std::vector<PlaceView<Json>> displaced;
        for (auto const place : group.Places()) {
            auto const [other, isFree] = slots.emplace(place.Slot(), place);
            if (isFree || place.Slot() == 0)
                continue;
            displaced.push_back(IsInSlot(sent, group, place) ? std::exchange(other->second, place) : place);
        }
        auto const round = merged.FindRound(group.RoundId());
        int64_t const size = Integer(round.Get("GenericConfig"), "GroupSize", PlacesInGroup);
        for (auto const& place : displaced) {
            int64_t slot = 1;
            while (slots.contains(slot))
                ++slot;
            if (slot <= size)
                place.SetSlot(slot);
            else
                place.SetIn(false);
            slots.emplace(slot, place);
        }
    }
}

// Nobody can be scored without a team. Where players have no partners, any team does.
void EnsureTeams(Database& database, Game const& game, EditedGame const& merged)
{
    for (auto const player : merged.Players()) {
        auto const isHere = [&](auto const& group) {
            auto const place = group.FindPlace(player.UserId());
            return place && place.FormerTeamId() == 0;
        };
        if (player.TeamId() != 0 || std::ranges::none_of(merged.Groups(), isHere))
            continue;
        auto const hasRoom = [&](auto const& team) {
            auto const isMember = [&](auto const& other) { return other.TeamId() == team.Id(); };
            return std::ranges::count_if(merged.AllPlayers(), isMember) < PlacesInGroup;
        };
        auto const teams = merged.AllTeams();
        auto const found = std::ranges::find_if(teams, hasRoom);
        auto const team = found != teams.end() ? *found : AddTeam(database, game.Id, merged);
        team.SetIn(true);
        player.SetTeam(team.Id());
    }
}

// Both devices may have filled the same team. Those stay whom the sender has put there, as many as the formats allow, or as
// one of the devices has let in.
void LimitTeams(KnownGame const& sent, KnownGame const& current, EditedGame const& merged, int64_t teamSize)
{
    std::map<int64_t, std::vector<PlayerView<Json>>> members;
    for (auto const player : merged.AllPlayers()) {
        if (player.HasLeft())
            player.SetTeam(0);
        else if (player.IsIn() && player.TeamId() != 0)
            members[player.TeamId()].push_back(player);
    }
    for (auto& [teamId, players] : members) {
        std::ranges::stable_partition(
            players, [&, id = teamId](auto const& player) { return sent.FindPlayer(player.UserId()).TeamId() == id; });
        int64_t const limit = std::max({teamSize, CountMembers(sent, teamId), CountMembers(current, teamId)});
        for (size_t index = size_t(limit); index < players.size(); ++index)
            players[index].SetTeam(0);
    }
}

// Fills a group with whole teams. Players who had a place there before find it again.
void Fill(GroupView<Json> const& group, EditedGame const& merged, std::vector<int64_t> const& teams, auto const& isFree)
{
    JsonArray& places = EditList(group.Data->as_object(), "Players");
    auto const round = merged.FindRound(group.RoundId());
    std::vector<int64_t> seated; // Partners stand together.
    for (int64_t const teamId : teams) {
        for (auto const player : merged.Players()) {
            if (player.HasLeft() || player.TeamId() != teamId || !isFree(player.UserId()))
                continue;
            seated.push_back(player.UserId());
            if (!FindIn(group.AllPlaces(), player.UserId()))
                places.push_back(JsonObject{{"UserId", player.UserId()}, {"Order", 0}, {"Hcp", player.Get("Hcp")},
                    {"HcpStatus", "NONE"}, {"IsDeleted", true}, {"TeeboxId", UsualTee(round, player)}});
        }
    }
    std::set<int64_t> slots;
    bool isChanged = false;
    for (auto const place : group.AllPlaces()) {
        bool const isSeated = std::ranges::count(seated, place.UserId()) > 0;
        isChanged |= isSeated != place.IsIn() || (isSeated && !slots.insert(place.Slot()).second);
    }
    if (!isChanged)
        return;
    for (auto const place : group.AllPlaces()) {
        auto const seat = std::ranges::find(seated, place.UserId());
        place.SetIn(seat != seated.end());
        if (seat != seated.end())
            place.SetSlot(seat - seated.begin() + 1);
    }
}

// One device may have changed a team while the other put it into a group. Each team plays whole and in one group of a
// round, if there is room for it, and is in the pool otherwise.
void SeatTeams(KnownGame const& sent, EditedGame const& merged, std::set<int64_t> const& fixed, int64_t teamSize)
{
    auto const teamAt = [&](auto const& place) { return merged.FindPlayer(place.UserId()).TeamId(); };
    std::set<std::pair<int64_t, int64_t>> hasPlayed; // By round and golfer.
    std::map<std::pair<int64_t, int64_t>, int64_t> groups; // By round and team.
    for (auto const group : merged.Groups()) {
        auto const own = sent.FindGroup(group.Id());
        for (auto const place : group.Places()) {
            if (teamAt(place) == 0)
                continue;
            if (fixed.contains(group.Id())) {
                hasPlayed.emplace(group.RoundId(), place.UserId());
                continue;
            }
            auto const [known, isFirst] = groups.emplace(std::pair(group.RoundId(), teamAt(place)), group.Id());
            if (!isFirst && own.FindPlace(place.UserId()))
                known->second = group.Id();
        }
    }
    for (auto const group : merged.Groups()) {
        if (fixed.contains(group.Id()))
            continue;
        int64_t const roundId = group.RoundId();
        std::vector<std::pair<int64_t, int64_t>> teams; // With the slots of their players.
        for (auto const place : group.Places()) {
            int64_t const teamId = teamAt(place);
            if (teamId != 0 && groups.at({roundId, teamId}) == group.Id())
                teams.emplace_back(place.Slot(), teamId);
        }
        std::ranges::stable_sort(teams, {}, &std::pair<int64_t, int64_t>::first);
        std::vector<int64_t> seated;
        for (auto const& [slot, teamId] : teams) {
            if (std::ranges::count(seated, teamId) == 0 && std::ssize(seated) < PlacesInGroup / teamSize)
                seated.push_back(teamId);
        }
        Fill(group, merged, seated, [&](int64_t userId) { return !hasPlayed.contains({roundId, userId}); });
    }
}

// ---- The matches of a round, whose groups have four slots. Slots 1 and 2 share a team, and so do 3 and 4.

// The one who stays takes the other's team, with its scores.
void MakeWay(EditedGame const& round, PlaceView<Json> const& leaving, PlaceView<Json> const& staying)
{
    leaving.SetIn(false);
    auto const player = round.FindPlayer(leaving.UserId());
    if (player.TeamId() != 0)
        round.FindPlayer(staying.UserId()).EditTeam() = player.EditTeam();
    player.SetTeam(0);
}

// Gives the players of two slots a team that nobody else has.
void ShareTeam(
    Database& database, int64_t gameId, EditedGame const& round, std::vector<PlayerView<Json>> const& players)
{
    std::set<int64_t> formerIds;
    for (auto const& player : players) {
        formerIds.insert(player.TeamId());
        player.EditTeam()["Id"] = 0;
    }
    formerIds.erase(0);
    if (players.empty())
        return;
    auto const free = std::ranges::find_if(formerIds, [&](int64_t id) { return CountMembers(round, id) == 0; });
    int64_t const sharedId = free != formerIds.end() ? *free : AddTeam(database, gameId, round).Id();
    for (auto const& player : players)
        player.EditTeam()["Id"] = sharedId;
    for (int64_t const id : formerIds) {
        auto const team = FindIn(round.AllTeams(), id);
        if (team && (id == sharedId || CountMembers(round, id) == 0))
            team.SetIn(id == sharedId); // The other phone may have removed it.
    }
}

// Opponents share a team in singles, and partners in all other formats.
int64_t SideOfSlot(EditedGame const& game, int64_t slot)
{
    auto const rounds = game.AllRounds();
    bool const isSingles = !rounds.empty() && rounds.front().Number("PrimaryGame") == Scoring::SinglesFormat;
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
    GameView const next(merged);
    int64_t const teamSize = TeamSizeIn(merged);
    if (teamSize < 2)
        return EnsureTeams(database, game, next);
    std::set<int64_t> fixed = FindFinishedGroups(database, game);
    for (auto const group : next.AllGroups()) {
        auto const playsForFormer = [](auto const& place) { return place.FormerTeamId() != 0; };
        auto const hasTeam = [&](auto const& place) { return bool(next.FindTeam(next.TeamOf(place))); };
        if (std::ranges::any_of(group.Places(), playsForFormer) && std::ranges::all_of(group.Places(), hasTeam))
            fixed.insert(group.Id());
    }
    SeatTeams(GameView(sent), next, fixed, teamSize);
}

void SettleTournament(Database& database, Game const& game, JsonObject const& base, JsonObject const& sent,
    JsonObject const& current, JsonObject& merged)
{
    GameView const next(merged);
    SettleTeams(next);
    SettleGroups(GameView(sent), next);
    if (base == current)
        return;
    if (int64_t const teamSize = TeamSizeIn(merged); teamSize > 1)
        LimitTeams(GameView(sent), GameView(current), next, teamSize);
    SettlePlayers(database, game, sent, merged);
}

void SettleMatches(Database& database, int64_t gameId, JsonObject const& sent, JsonObject& merged, bool hasOtherFormat)
{
    GameView const round(merged);
    for (auto const group : round.Groups()) {
        std::map<int64_t, PlaceView<Json>> slots;
        for (auto const place : group.Places()) {
            auto const player = round.FindPlayer(place.UserId());
            if (place.Slot() == 0 || !player)
                continue;
            auto const own = GameView(sent).FindPlayer(place.UserId());
            int64_t const side = player.SideId();
            bool const hasOtherSide = own && own.SideId() != side; // In the event, meanwhile.
            if (hasOtherSide || (hasOtherFormat && side != 0 && side != SideOfSlot(round, place.Slot()))) {
                place.SetIn(false);
                player.SetTeam(0);
                continue;
            }
            auto const [other, isFree] = slots.emplace(place.Slot(), place);
            if (isFree)
                continue;
            auto leaving = place;
            if (IsInSlot(GameView(sent), group, place))
                std::swap(leaving, other->second);
            MakeWay(round, leaving, other->second);
        }
        for (int64_t const first : {1, 3}) {
            std::vector<PlayerView<Json>> players;
            for (auto const& [slot, place] : slots) {
                if (slot == first || slot == first + 1)
                    players.push_back(round.FindPlayer(place.UserId()));
            }
            ShareTeam(database, gameId, round, players);
        }
    }
}

}
