/*
 * Describes each broken rule of a game as a sentence, and in debug builds compares the game before
 * and after a change. The guard's constructor records the faults and the stored items, and its
 * destructor computes both again and subtracts. Faults that were there before the change therefore
 * don't count. A static flag tells nested guards that an outer one is at work.
 */
#include "Lark/Game/Model/Operations/GameInvariants.h"

#include <algorithm>
#include <cstdlib>
#include <map>

#include <fmt/format.h>

#include "Core/Log.h"
#include "Lark/Game/Model/GameEvent.h"

namespace Lark::Game::GameInvariants {

std::set<std::string> FindFaults(GameEvent const& game)
{
    std::set<std::string> faults;
    std::map<std::pair<int64_t, int64_t>, int64_t> places; // Group by round and user.
    for (auto const& group : game.GetGroups()) {
        for (auto const& entry : group->GetPlayers()) {
            // An emplace for a known key keeps the old entry, so place->second is the group where
            // the player was met first. Somebody who is twice in group 7 is reported with groups 7
            // and 7.
            auto const [place, isFirst] = places.emplace(std::pair(group->RoundId(), entry.UserId), group->Id());
            if (!isFirst)
                faults.insert(fmt::format("Player {} stands in groups {} and {} of round {}", entry.UserId,
                    place->second, group->Id(), group->RoundId()));
            auto const player = game.GetPlayer(entry.UserId);
            if (!player) {
                faults.insert(fmt::format("Group {} has player {}, who is not in the game", group->Id(), entry.UserId));
                continue;
            }
            // A team id of 0 means that the player has no team, which is no fault.
            auto const team = player->Team.Id ? game.GetTeamById(player->Team.Id) : nullptr;
            if (player->Team.Id && (!team || team->IsDeleted()))
                faults.insert(
                    fmt::format("Player {} belongs to team {}, which is gone", entry.UserId, player->Team.Id));
        }

        auto const round = game.GetRoundById(group->RoundId());
        if (!round || !round->GetGameFormat(/*primary=*/true))
            continue;
        for (auto const& entry : group->GetPlayers()) {
            auto const team = game.GetTeamByUserId(entry.UserId);
            if (team && int(game.GetPlayersByTeamId(team->Id).size()) > round->MaxPlayersInTeam())
                faults.insert(fmt::format("Team {} is larger than round {} allows", team->Id, round->Id()));
        }
    }
    return faults;
}

#ifndef NDEBUG

static bool s_isChecking = false;

static std::set<std::string> FindKnown(GameEvent const& game)
{
    std::set<std::string> known;
    auto const add = [&known](std::string_view kind, int64_t id) {
        // Ids of 0 or below are left out, so such items may vanish without a trace.
        if (id > 0)
            known.insert(fmt::format("{} {}", kind, id));
    };
    for (auto const& player : game.Players.WithRemoved())
        add("player", player->UserId);
    for (auto const& round : game.Rounds.WithRemoved())
        add("round", round->Id());
    for (auto const& team : game.Teams.WithRemoved())
        add("team", team->Id);
    for (auto const& group : game.Groups.WithRemoved()) {
        add("group", group->Id());
        // The 0 makes add skip the entries of a group that is itself left out.
        for (auto const& entry : group->Players.WithRemoved())
            add(fmt::format("group {}, player", group->Id()), group->Id() > 0 ? entry.UserId : 0);
    }
    return known;
}

Check::Check(GameEvent const& game) : _game(game), _isOuter(!s_isChecking)
{
    if (!_isOuter)
        return;
    s_isChecking = true;
    _faults = FindFaults(game);
    _known = FindKnown(game);
}

Check::~Check()
{
    if (!_isOuter)
        return;
    s_isChecking = false;
    std::set<std::string> problems;
    // Both differences need sorted ranges, which std::set provides. The first finds new faults,
    // the second finds items that are missing even among the removed ones.
    std::ranges::set_difference(FindFaults(_game), _faults, std::inserter(problems, problems.end()));
    std::ranges::set_difference(_known, FindKnown(_game), std::inserter(problems, problems.end()));
    for (auto const& problem : problems)
        Log::Error("A change has broken the game: " + problem);
    // Aborts after the loop, so that the log names all problems and not just the first.
    if (!problems.empty())
        std::abort();
}

#endif

}
