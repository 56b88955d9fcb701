/*
 * Finds out what an edit would take from the players of a round. The free FindLosses runs the edit
 * on a copy of the game, takes a RoundRecord before and after it, and compares the two. A record
 * holds the holes on which each player has a score, the contest results, and the named winners of
 * match play with the sides of their match.
 */
#include "Lark/Setup/Services/RoundLosses.h"

#include <algorithm>

#include "Core/Json.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/Setup/Model/ContestLeaderboard.h"

namespace Lark::Setup {

using namespace Game;

RoundRecord::RoundRecord(GameEvent const& game, EventRound const& round)
{
    for (auto const& player : game.GetPlayersByRoundId(round.Id())) {
        // Makes an entry for a player without scores too, which FindLosses needs to notice a lost
        // place.
        auto& holes = _holes[player->UserId];
        auto const unit = GameSession::GetScoringUnit(game, round, player->UserId);
        for (auto const& score : game.GetHoleScoresByUserId(round.Id(), unit)) {
            if (score->Unplayed == UnplayedHole::No)
                holes.insert(score->HoleNumber);
        }
    }
    for (auto const& [type, holes] : ContestLeaderboard(game, round).Get()) {
        for (auto const& [hole, results] : holes) {
            for (auto const& result : results)
                _contests.emplace(type, hole, result.PlayerId);
        }
    }
    if (!GameFormatSettings::IsMatchPlayFormat({round.PrimaryGame(), round.SecondaryGame()}))
        return;
    for (auto const& score : game.PlayedHoles) {
        if (score->RoundId == round.Id() && score->HoleNumber == HoleScore::MatchPlayEndHole && score->Strokes > 0)
            _winners[score->UserId] = GetSides(game, round, score->UserId);
    }
}

RoundRecord::Sides RoundRecord::GetSides(GameEvent const& game, EventRound const& round, int64_t id)
{
    // Sets of sets, so that order doesn't matter. Team 1, 2 against team 3, 4 gives {{1, 2}, {3,
    // 4}}; single players 1 and 2 give {{1}, {2}}.
    Sides sides;
    auto const add = [&](Team const& team, bool isAlone) {
        std::set<int64_t> members;
        for (auto const& player : PlayedGroups::GetMembers(game, round.Id(), team.Id)) {
            members.insert(player->UserId);
            if (isAlone)
                sides.insert(std::exchange(members, {}));
        }
        if (!members.empty())
            sides.insert(members);
    };
    // For a team's id, the teams of its group are the sides. For a player's id, each member of the
    // player's team is a side alone.
    if (game.GetTeamById(id)) {
        auto const group = game.GetGroupByUserId(round.Id(), id);
        for (auto const& team : group ? game.GetTeamsByGroupId(group->Id()) : std::vector<TeamPtr>())
            add(*team, /*isAlone=*/false);
    } else if (auto const match = PlayedGroups::GetTeam(game, round.Id(), id)) {
        add(*match, /*isAlone=*/true);
    }
    return sides;
}

bool RoundRecord::Losses::IsEmpty() const
{
    return Places.empty() && Rounds.empty() && Holes.empty() && Contests.empty() && Winners.empty();
}

RoundRecord::Losses RoundRecord::FindLosses(RoundRecord const& later) const
{
    Losses losses;
    // With scores on 1, 2 and 3 before: if only 1 is left, 2 and 3 go into Holes; if none is left,
    // the player goes into Rounds instead.
    for (auto const& [userId, holes] : _holes) {
        auto const now = later._holes.find(userId);
        if (holes.empty()) {
            if (now == later._holes.end())
                losses.Places.push_back(userId);
        } else if (now == later._holes.end() || now->second.empty()) {
            losses.Rounds.push_back(userId);
        } else {
            std::ranges::set_difference(holes, now->second, std::inserter(losses.Holes, losses.Holes.end()));
        }
    }
    for (auto const& contest : _contests) {
        // The player is dropped here, so two results lost on the same hole of a contest give one
        // entry.
        if (!later._contests.contains(contest))
            losses.Contests.emplace(std::get<Game::ContestType>(contest), std::get<int>(contest));
    }
    for (auto const& [id, sides] : _winners) {
        auto const now = later._winners.find(id);
        // A winner is also lost if the match has other players or sides now.
        if (now == later._winners.end() || now->second != sides)
            losses.Winners.push_back(id);
    }
    return losses;
}

RoundRecord::Losses FindLosses(GameEvent& game, int64_t roundId, RoundEdit const& edit)
{
    GameEvent trial;
    auto scores = std::exchange(game.PlayedHoles, {}); // A tournament has thousands, most of them in other rounds.
    auto const error = Json::ReadInto(trial, Json::Write(game));
    // Put back before the error is looked at, so that the game has its scores again on either way
    // out.
    game.PlayedHoles = std::move(scores);
    if (error)
        return {};
    // Copies the scores themselves, not just the pointers, as the edit may change them.
    for (auto const& score : game.PlayedHoles) {
        if (score->RoundId == roundId)
            trial.PlayedHoles.push_back(std::make_shared<HoleScore>(*score));
    }
    auto const round = trial.GetRoundById(roundId);
    RoundRecord const record(trial, *round);
    edit(trial, round);
    return record.FindLosses(RoundRecord(trial, *round));
}

}
