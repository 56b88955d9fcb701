/*
 * Creates the groups of a round, fills them from their teams, checks them against the limits of
 * the formats and works out which hole a group is playing. Membership follows the teams: a refresh
 * first drops entries whose team isn't in the group, then adds the team members who are missing.
 * PlayedGroups decides who keeps a place regardless of that, so that rounds with scores aren't
 * torn apart. The helpers for a new group also serve to rebuild one player's round as a game of
 * its own.
 */
#include "Lark/Game/Model/Operations/GroupUtils.h"

#include <algorithm>
#include <map>
#include <ranges>

#include "Core/IdExtensions.h"
#include "Device/IdGenerator.h"
#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Operations/GameInvariants.h"
#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/Game/Model/Operations/MultiroundTeeboxUtils.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/TeamUtils.h"

namespace Lark::Game::GroupUtils {

using Handicaps::WHSRoundStatus;

namespace {

// The limits of one format or of a whole round, so that both checks share FitsLimits. It has no
// upper limit for the size of a team, so these checks don't notice a team that is too large.
struct TeamLimits {
    int MinTeams;
    int MaxTeams;
    int MinPlayersInTeam;
};

bool FitsLimits(GameEvent const& game, RoundGroup const& group, TeamLimits limits)
{
    auto const teams = game.GetTeamsByGroupId(group.Id());
    // A group without teams never fits, even if the minimum were 0.
    if (teams.empty() || int(teams.size()) < limits.MinTeams || int(teams.size()) > limits.MaxTeams)
        return false;
    return std::ranges::all_of(teams,
        [&](TeamPtr const& team) { return int(game.GetPlayersByTeamId(team->Id).size()) >= limits.MinPlayersInTeam; });
}

template<typename Test>
bool AreAllGroups(GameEvent const& game, EventRoundPtr const& round, Test test)
{
    if (!round)
        return false;
    auto const groups = game.GetGroups(round->Id());
    // The test for emptiness is needed because all_of is true for an empty list.
    return !groups.empty() && std::ranges::all_of(groups, test);
}

}

RoundGroupPtr AddGroupToRound(GameEvent& game, EventRoundPtr const& round, bool ignoreEvent)
{
    if (!round)
        return nullptr;
    auto const groups = game.GetGroups(round->Id());
    // Closes gaps in the numbering before the new name is derived from the count. If Group 2 of
    // three is gone, Group 1 and Group 3 become 1 and 2, and the new one is Group 3. Otherwise
    // there would be two of that name.
    RefreshGroupNames(groups);
    auto const startTime = GameTimeUtils::GetStartTimeForNewGroup(game, round);
    auto const group = std::make_shared<RoundGroup>(Device::IdGenerator::Next(),
        "Group " + std::to_string(groups.size() + 1), round->Id(), round->GenericConfig.DefaultStartHole, startTime);
    return game.AddGroup(group, ignoreEvent);
}

void RefreshGroupNames(std::vector<RoundGroupPtr> const& groups)
{
    int number = 0;
    for (auto const& group : groups)
        group->SetName("Group " + std::to_string(++number));
}

void EnsureMinGroupCount(GameEvent& game, EventRoundPtr const& round, int minGroupCount)
{
    if (!round)
        return;
    // Adds what is missing and never removes a group: with one group and a minimum of 3 it adds
    // two.
    for (int count = int(game.GetGroups(round->Id()).size()); count < minGroupCount; ++count)
        AddGroupToRound(game, round, /*ignoreEvent=*/false);
}

RoundGroupPtr AddCreatorToGame(GameEvent& game, EventRoundPtr const& round, PlayerPtr const& creator)
{
    auto const group = AddGroupToRound(game, round, /*ignoreEvent=*/false);
    if (!group)
        return nullptr;
    // The group has to exist before the team, and both before the player, as each call takes the
    // results of the earlier ones.
    auto const team = game.AddTeam(group, round, /*isMultiroundTeam=*/false);
    game.AddPlayer(round, creator, group, creator->Hcp, team, int(group->GetPlayers().size()) + 1,
        /*addToNewTeam=*/false, WHSRoundStatus::NONE,
        round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(creator->Gender));
    return group;
}

GameEventPtr KeepOwnScores(GameEvent const& gone, int64_t roundId, int64_t userId)
{
    auto const formerRound = gone.GetRoundById(roundId);
    auto const formerGroup = gone.GetGroupByUserId(roundId, userId);
    auto const formerPlayer = gone.GetPlayer(userId);
    auto const course = gone.GetCourseByRoundId(roundId);
    auto const scores = gone.GetHoleScoresByUserId(roundId, userId);
    // Without a score there is nothing to keep, so no game is made.
    if (!formerRound || !formerGroup || !formerPlayer || !course || scores.empty())
        return nullptr;

    auto const game =
        std::make_shared<GameEvent>(Device::IdGenerator::Next(), gone.Name(), userId, gone.SlopeRule, gone.StartTime());
    game->SetIsPrivate(gone.IsPrivate());
    game->Courses = {course};
    Courses::Course place;
    place.CourseId = course->Id;
    auto const round =
        game->AddRound(Device::IdGenerator::Next(), formerRound->StartTime(), place, /*ignoreEvent=*/true);
    round->SetDefaultTeeboxId(formerRound->DefaultTeeboxId());
    round->GenericConfig = formerRound->GenericConfig;
    // One team of one player gives 1 and fits. Two teams of one give 2, so both formats are
    // replaced, by individual stroke play and Stableford.
    bool const fitsAlone = formerRound->MinTeams() * formerRound->MinPlayersInTeam() <= 1;
    auto const choose = [&](GameFormatConfig const& former, int64_t usual) {
        return fitsAlone ? former : GameFormatSettings::GetDefaultConfig(usual);
    };
    game->SetFormat(round->Id(), /*isPrimary=*/true,
        choose(formerRound->PrimaryConfig, GameFormat::StrokePlayIndividual), /*init=*/true);
    game->SetFormat(round->Id(), /*isPrimary=*/false,
        choose(formerRound->SecondaryConfig, GameFormat::StablefordIndividual), /*init=*/true);

    // A copy, so that clearing the teams leaves the player of the former game as it was. Those
    // teams don't exist in the new game.
    auto const player = std::make_shared<Player>(*formerPlayer);
    player->Team = player->SuperTeam = {};
    auto const group = AddCreatorToGame(*game, round, player);
    if (!group)
        return nullptr;
    group->SetStartHole(formerGroup->StartHole());
    group->Status = formerGroup->Status; // What had ended isn't played again.
    auto const entry = formerGroup->GetPlayer(userId);
    // AddCreatorToGame has entered the player's general handicap and the default tee. This puts
    // back the values with which the round was played.
    game->UpdateGroupPlayer(player, group->Id(), entry.Hcp, entry.HcpStatus, entry.TeeboxId);
    for (auto const& score : scores) {
        // The score is copied because its round id changes, and the former game keeps its own.
        auto const kept = std::make_shared<HoleScore>(*score);
        kept->RoundId = round->Id();
        game->TryAddHoleScore(kept, /*ignoreEvents=*/true);
    }
    game->SetIsConfigured(true);
    return game;
}

bool IsValidGroupForGameFormats(GameEvent const& game, EventRoundPtr const& round, RoundGroupPtr const& group)
{
    return round && group
        && FitsLimits(game, *group, {round->MinTeams(), round->MaxTeams(), round->MinPlayersInTeam()});
}

bool IsRoundGroupsValidForGameFormats(GameEvent const& game, EventRoundPtr const& round)
{
    return AreAllGroups(
        game, round, [&](RoundGroupPtr const& group) { return IsValidGroupForGameFormats(game, round, group); });
}

bool IsValidGroupForGameFormat(
    GameEvent const& game, EventRoundPtr const& round, RoundGroupPtr const& group, bool isPrimary)
{
    auto const* const format = round && group ? round->GetGameFormat(isPrimary) : nullptr;
    return format && FitsLimits(game, *group, {format->MinTeams, format->MaxTeams, format->MinPlayersInTeam});
}

bool IsRoundGroupsValidForGameFormat(GameEvent const& game, EventRoundPtr const& round, bool isPrimary)
{
    return AreAllGroups(game, round,
        [&](RoundGroupPtr const& group) { return IsValidGroupForGameFormat(game, round, group, isPrimary); });
}

int GetLastHoleForGroup(GameEvent const& game, RoundGroupPtr const& group)
{
    auto const round = group ? game.GetRoundById(group->RoundId()) : nullptr;
    // On the front nine, a group that starts on hole 4 ends on hole 3. Without a group or its
    // round the answer is 1.
    return round ? HolesTypeExtensions::GetAdjustedLastHole(round->HolesType(), group->StartHole()) : 1;
}

// Returns 0 if the group hasn't begun or is through. Otherwise it finds how many holes the group
// has done, counted from its start hole, and converts the next one to a hole of the course.
int GetHoleInPlay(GameEvent const& game, RoundGroup const& group)
{
    auto const round = game.GetRoundById(group.RoundId());
    std::map<int64_t, int> reached; // By player or team: how many holes on the last score is.
    // In a combined team game the scores are matched by team id instead of user id, so the map
    // must have one line per team.
    if (round && GameFormatSettings::IsCombinedTeamGame({round->PrimaryGame()})) {
        for (auto const& team : game.GetTeamsByGroupId(group.Id()))
            reached[team->Id] = 0;
    } else {
        for (auto const& player : group.Players)
            reached[player.UserId] = 0;
    }
    if (!round || reached.empty())
        return 0;
    int const start = std::max(group.StartHole(), 1);
    int const count = HolesTypeExtensions::HoleCount(round->HolesType());
    for (auto const& score : game.PlayedHoles) {
        auto const line = reached.find(score->UserId);
        // Turns a hole of the course into its place in the group's order. On a full round from
        // hole 10, hole 2 gives (2 - 10 + 18) % 18 + 1 = 11, the eleventh hole.
        if (line != reached.end() && score->RoundId == round->Id() && score->IsPlayed())
            line->second = std::max(line->second, (score->HoleNumber - start + count) % count + 1);
    }
    auto const holes = reached | std::views::values;
    int last = std::ranges::max(holes);
    // If two players have reached the fifth hole and two the fourth, the group is still on the
    // fifth, so last becomes 4. With three against one it stays 5.
    if (last > 0 && std::ranges::count(holes, last) <= std::ranges::count(holes, last - 1))
        --last; // Most scores of this hole are still to come.
    // Having done 11 holes from hole 10 gives 21, which a full round converts to hole 3.
    return last == 0 || last == count ? 0 : HolesTypeExtensions::Convert(round->HolesType(), start + last);
}

void BeginOn(RoundGroup& group, int64_t userId, int hole)
{
    for (auto& entry : group.Players) {
        // Hole 0 comes from GetHoleInPlay for a group that isn't under way. The entry then keeps
        // its first hole.
        if (entry.UserId == userId && hole != 0)
            entry.FirstHole = hole;
    }
}

bool HasAnyPlayers(GameEvent const& game)
{
    return std::ranges::any_of(
        game.GetGroups(), [](RoundGroupPtr const& group) { return !group->GetPlayers().empty(); });
}

void RefreshGroupPlayersByTeams(GameEvent& game, EventRoundPtr const& round)
{
    if (!round)
        return;
    // Lives until the function returns, so the game is compared after all groups are done and not
    // between removing and adding.
    GameInvariants::Check const check(game);
    for (auto const& group : game.GetGroups(round->Id())) {
        if (PlayedGroups::IsOver(game, *group))
            continue;
        auto const teams = game.GetTeamsByGroupId(group->Id());
        RemoveNonTeamPlayersFromGroup(game, group, teams);
        for (auto const& team : teams)
            UpdateGroupPlayersByTeam(game, round, group, team);
    }
}

void RemoveNonTeamPlayersFromGroup(GameEvent& game, RoundGroupPtr const& group, std::vector<TeamPtr> const& teams)
{
    if (!group)
        return;
    // Collected first and deleted together, so that the group doesn't change while its entries are
    // being judged.
    std::vector<int64_t> leaving;
    for (auto const& entry : group->GetPlayers()) {
        auto const player = game.GetPlayer(entry.UserId);
        // False also for an entry whose player is no longer in the game.
        bool const isOfTeam = player && IdExtensions::HasId(teams, player->Team.Id);
        if (!isOfTeam && !PlayedGroups::KeepsPlace(game, *group, entry.UserId))
            leaving.push_back(entry.UserId);
    }
    group->DeletePlayers(leaving);
}

void UpdateGroupPlayersByTeam(
    GameEvent& game, EventRoundPtr const& round, RoundGroupPtr const& group, TeamPtr const& team)
{
    if (!round || !group || !team)
        return;
    bool const isPlayed = PlayedGroups::IsPlayed(game, *group);
    auto const playsForTeam = [&](PlayerRef const& place) { return PlayedGroups::GetTeamId(game, place) == team->Id; };
    for (auto const& player : game.GetPlayersByTeamId(team->Id)) {
        if (group->HasPlayer(player->UserId))
            continue; // Players who stay keep the handicap and the status of this round.
        if (auto const other = game.GetGroupByUserId(round->Id(), player->UserId);
            other && PlayedGroups::KeepsPlace(game, *other, player->UserId))
            continue;
        // Counts places by the team that PlayedGroups gives for them, which needn't be the
        // player's present team. If the limit is 2 and two places already count for this team, a
        // newcomer isn't added.
        if (isPlayed && std::ranges::count_if(group->Players, playsForTeam) >= round->MaxPlayersInTeam())
            continue; // Whoever has been replaced after a score plays the round.
        if (group->HasPlayer(player->UserId, /*includeDeleted=*/true)) { // Whoever comes back finds the old place.
            group->AddPlayer(player, /*hcp=*/std::nullopt, 0, WHSRoundStatus::NONE, /*teeboxId=*/0);
            continue;
        }
        int64_t teeboxId = MultiroundTeeboxUtils::GetTeeboxId(player->UserId, team->Id);
        // No tee is known for this player and team, so the round's default for the gender applies.
        if (teeboxId == 0)
            teeboxId = round->DefaultTeeboxId().GetDefaultTeeboxIdByGender(player->Gender);
        // Must be read before the player is added, since a newcomer without scores would count as
        // a line at 0. If a lone player has done one hole, the answer is the second hole. With the
        // newcomer it would be one against one, last would drop to 0 and the group would seem not
        // to have begun.
        int const firstHole = GetHoleInPlay(game, *group);
        group->AddPlayer(player, player->Hcp, 0, WHSRoundStatus::NONE, teeboxId);
        BeginOn(*group, player->UserId, firstHole);
    }
}

}
