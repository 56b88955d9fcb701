/*
 * Moves players in and out of teams, both in a single game and in a SuperGameEvent, and finds free
 * numbers, positions and teams. Membership is stored in the player, in Team for a game and in
 * SuperTeam for a SuperGameEvent, so a team is known to be empty only by looking through the
 * players. In a game, PlayedGroups::KeepTeam is called with the player before the team changes.
 * Removing the last player can mark a team as deleted, GetFirstFreeTeam can give it out again, and
 * AddPlayerToTeam for a game then clears the mark.
 */
#include "Lark/Game/Model/Operations/TeamUtils.h"

#include <algorithm>
#include <bitset>
#include <climits>
#include <set>

#include "Core/StringExtensions.h"
#include "Core/Text.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/GameEvent.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/SuperGameEvent.h"

namespace Lark::Game::TeamUtils {

namespace {

// The member pointer chooses between Team and SuperTeam, so one search serves both kinds of event.
// Positions outside 1 to 40, including 0 for none, take up nothing. With 1, 2 and 4 taken the
// result is 3; with all 40 taken it is 0, which a caller stores as no position.
int GetFirstFreeOrder(std::vector<PlayerPtr> const& players, TeamInfo Player::* membership)
{
    constexpr int MaxOrder = 40;
    std::bitset<MaxOrder + 1> taken;
    for (auto const& player : players) {
        int const order = ((*player).*membership).Order;
        if (order >= 1 && order <= MaxOrder)
            taken.set(size_t(order));
    }
    for (int order = 1; order <= MaxOrder; ++order) {
        if (!taken.test(size_t(order)))
            return order;
    }
    return 0;
}

}

bool HasPlayers(GameEvent const& game, int64_t teamId)
{
    return std::ranges::any_of(game.Players, [teamId](PlayerPtr const& player) { return player->Team.Id == teamId; });
}

// A score of the team's own ball carries the team id in UserId, so the scores of its single
// players don't count here.
bool HasScores(GameEvent const& game, int64_t teamId)
{
    return std::ranges::any_of(
        game.PlayedHoles, [teamId](HoleScorePtr const& score) { return score->UserId == teamId && score->IsPlayed(); });
}

std::vector<RoundGroupPtr> GetTeamGroupsByRoundId(
    GameEvent const& game, int64_t teamId, int64_t roundId, bool includeDeleted)
{
    if (roundId == 0)
        return {};
    auto groups = game.GetGroups(roundId, includeDeleted);
    // The team is asked of the place and not of the player, who may be in another team by now.
    // Unless deleted ones are included, the place must also belong to a player whom the game still
    // finds.
    std::erase_if(groups, [&](RoundGroupPtr const& group) {
        return std::ranges::none_of(group->GetPlayers(includeDeleted), [&](PlayerRef const& place) {
            return PlayedGroups::GetTeamId(game, place) == teamId && (includeDeleted || game.GetPlayer(place.UserId));
        });
    });
    return groups;
}

// Singles as the secondary format count only beside a primary format without teams; beside a team
// format the round's teams aren't matches.
bool HasSingles(EventRound const& round)
{
    auto const primary = round.PrimaryGame();
    auto const side = round.SecondaryGame();
    return primary == GameFormat::MatchPlayIndividual
        || (side == GameFormat::MatchPlayIndividual && !GameFormatSettings::IsTeamGame({primary}));
}

std::string GenerateTeamName(
    GameEvent const& game, EventRound const& round, std::vector<TeamPtr> const& teams, bool isMultiround)
{
    std::string_view word = TeamName;
    // Singles are checked first, so a Red-vs-Blue round of singles gets "MATCH" and not "PAIR".
    if (HasSingles(round))
        word = MatchName;
    else if (game.GetGameEventType() == GameEventType::RedsVsBlue)
        word = PairName;
    return std::string(word) + " " + std::to_string(GetFirstFreeNumber(game, teams, isMultiround));
}

// The numbers in use are read from the second word of the names: "TEAM 3" and "TEAM 3 B" both take
// 3. A name without a space takes none. If 1, 2 and 4 are in use, the result is 3.
int GetFirstFreeNumber(GameEvent const& game, std::vector<TeamPtr> const& teams, bool isMultiround)
{
    std::set<int> numbers;
    for (auto const& team : teams) {
        // With several rounds, an empty team still holds its number. Otherwise it needs both a
        // group and a player to hold it.
        if (team->IsDeleted() || (!isMultiround && (team->TeamGroups.empty() || !HasPlayers(game, team->Id))))
            continue;
        std::string_view const name = team->Name();
        size_t const start = name.find(' ');
        if (start == std::string_view::npos)
            continue;
        auto const word = name.substr(start + 1);
        numbers.insert(StringExtensions::AsInt(word.substr(0, word.find(' '))));
    }
    int number = 1;
    while (numbers.contains(number))
        ++number;
    return number;
}

// newName is filled on each path, also when the result is false. Without a team it is the default
// name, whatever the value was.
bool TrySetTeamName(TeamPtr const& team, std::string const& value, std::string& newName, std::string const& defaultName)
{
    auto const fallback = defaultName.empty() ? std::string(TeamName) : defaultName;
    if (!team) {
        newName = fallback;
        return false;
    }
    if (!value.empty() && team->Name() == value) {
        newName = value;
        return false;
    }
    newName = Text::IsBlank(value) ? fallback : value;
    team->SetName(newName);
    return true;
}

void AddPlayerToTeam(GameEvent& game, int64_t teamId, int64_t userId, int order)
{
    auto const player = game.GetPlayer(userId);
    if (!player)
        return;
    // KeepTeam has to get the player while the former team is still set. It isn't needed when only
    // the position changes.
    if (player->Team.Id != teamId)
        PlayedGroups::KeepTeam(game, *player);
    player->Team.Id = teamId;
    player->Team.Order = order ? order : GetFirstFreeOrderNumber(game, teamId);
    // GetFirstFreeTeam may have given out a deleted team, which must count again once somebody is
    // in it.
    if (auto const team = game.GetTeamById(teamId))
        team->SetIsDeleted(false);
    game.OnPropertyChanged();
}

void AddPlayerToTeam(SuperGameEvent& game, int64_t teamId, PlayerPtr const& player, int order, bool ignoreEvent)
{
    // Somebody who is already in the team keeps the position, even if another one is given; the
    // overload for a game sets it anew.
    if (!player || player->SuperTeam.Id == teamId)
        return;
    player->SuperTeam.Id = teamId;
    player->SuperTeam.Order = order ? order : GetFirstFreeOrderNumber(game, teamId);
    if (!ignoreEvent)
        game.OnPropertyChanged();
}

int GetFirstFreeOrderNumber(GameEvent const& game, int64_t teamId)
{
    return GetFirstFreeOrder(game.GetPlayersByTeamId(teamId), &Player::Team);
}

int GetFirstFreeOrderNumber(SuperGameEvent const& game, int64_t teamId)
{
    return GetFirstFreeOrder(game.GetPlayersByTeamId(teamId), &Player::SuperTeam);
}

void RemovePlayerFromTeam(GameEvent& game, int64_t userId, bool retainEmptyTeam)
{
    auto const player = game.GetPlayer(userId, /*includeDeleted=*/true);
    if (!player)
        return;
    PlayedGroups::KeepTeam(game, *player);
    // The exchange empties the membership and hands back the old one, so that HasPlayers below no
    // longer counts this player.
    int64_t const teamId = std::exchange(player->Team, {}).Id;
    // An empty team that has played isn't marked, as its results still refer to it.
    if (auto const team = retainEmptyTeam ? nullptr : game.GetTeamById(teamId))
        team->SetIsDeleted(!HasPlayers(game, teamId) && !PlayedGroups::HasPlayed(game, teamId));
    game.OnPropertyChanged();
}

void RemovePlayerFromTeam(SuperGameEvent& game, int64_t userId, bool retainEmptyTeam, bool ignoreEvent)
{
    auto const player = game.GetPlayer(userId);
    if (!player)
        return;
    int64_t const teamId = std::exchange(player->SuperTeam, {}).Id;
    if (auto const team = retainEmptyTeam ? nullptr : game.GetTeamById(teamId))
        team->SetIsDeleted(game.GetPlayersByTeamId(teamId).empty());
    if (!ignoreEvent)
        game.OnPropertyChanged();
}

// Teams with players or scores are passed over. One without groups, or already in this group, is
// returned as it is. An empty team of another group is taken only if it is deleted, and loses its
// old groups first.
TeamPtr GetFirstFreeTeam(GameEvent& game, int64_t groupId)
{
    for (auto const& team : game.Teams.WithRemoved()) {
        if (HasPlayers(game, team->Id) || HasScores(game, team->Id))
            continue;
        if (team->TeamGroups.empty() || team->HasGroup(groupId))
            return team;
        if (team->IsDeleted()) {
            team->TeamGroups.clear();
            return team;
        }
    }
    return nullptr;
}

void RemoveOrphanTeams(GameEvent& game, bool ignoreEvents)
{
    // A team that has lost its players but still has a group stays, and GetFirstFreeTeam can offer
    // it for that group.
    for (auto const& team : game.GetTeams(/*includeDeleted=*/true)) {
        if (team->TeamGroups.empty() && !HasPlayers(game, team->Id))
            game.DeleteTeam(team, ignoreEvents);
    }
}

bool ShouldResetTeams(EventRound const& round, bool isPrimary, int64_t formatId)
{
    using namespace GameFormatSettings;
    int64_t const oldId = isPrimary ? round.PrimaryGame() : round.SecondaryGame();
    int64_t const otherId = isPrimary ? round.SecondaryGame() : round.PrimaryGame();
    // The teams serve the other format as well, so they stay while that one needs them.
    if (IsTeamGame({otherId}))
        return false;
    if (IsTeamGame({oldId}) != IsTeamGame({formatId}))
        return true;
    auto const maxTeams = [](int64_t id) {
        auto const* const format = Get(id);
        return format ? format->MaxTeams : 0;
    };
    // Both formats now agree on whether they have teams, so the limit decides: going from at most
    // 2 teams to 4 resets them, from 2 to 2 doesn't. An unknown format counts as 0.
    return maxTeams(oldId) != maxTeams(formatId);
}

}
