/*
 * Keeps a game on the phone in step with the server's answers: it picks out the results still to
 * be sent, puts the server's game in place of the local one, and drops or revives results that the
 * server has ignored, refused or lost. The IsDirty flags of scores and contest results are the
 * state that these steps share. FormerIds has to be built before an answer is taken over, since it
 * notes the old ids in their order; afterwards it leads from an old id to the one now in its
 * place.
 */
#include "Lark/GameSession/Model/LocalGame.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "Core/MemberTable.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"

namespace Lark::GameSession {

using Game::ContestResult;
using Game::GameEvent;
using Game::HoleScorePtr;
namespace HoleResults = Game::HoleResultExtensions;
namespace HoleScores = Game::HoleScoreExtensions;
namespace Contests = Setup::ContestResultExtensions;

namespace {

template<typename Result>
bool NamesNegativeId(Result const& result)
{
    // One negative id is enough, be it the round's or the player's.
    return result.RoundId < 0 || HoleResults::PlayerIdOf(result) < 0;
}

// The id of the item in the place that `id` had, else of the first one, else 0.
template<typename Items>
int64_t IdInSamePlace(std::vector<int64_t> const& formerIds, int64_t id, Items const& items)
{
    // With former ids {-1, -2} and items {40, 41}, -2 stands in place 1 and gives 41. An id that
    // isn't among the former ones gets a place equal to their number, fails the check below and
    // falls back to the first item.
    auto const place = size_t(std::ranges::find(formerIds, id) - formerIds.begin());
    if (place < formerIds.size() && place < items.size())
        return items[place]->Id();
    return items.empty() ? 0 : items.front()->Id();
}

}

bool LocalGame::HasMarks() const
{
    // RefusedPlayer and IsMissing don't count as marks.
    return HasUnsentEdits() || !GroupsToClose.empty()
        || std::ranges::any_of(Game->PlayedHoles, &Game::HoleScore::IsDirty)
        || std::ranges::any_of(Game->ContestResults, &ContestResult::IsDirty);
}

bool LocalGame::HasResultsWithNegativeIds() const
{
    auto const isSuch = [](auto const& result) { return result.IsDirty && NamesNegativeId(result); };
    return std::ranges::any_of(Game->PlayedHoles, [&](HoleScorePtr const& score) { return isSuch(*score); })
        || std::ranges::any_of(Game->ContestResults, isSuch);
}

Game::HoleScores LocalGame::GetScoresToSend() const
{
    auto scores = HoleScores::GetDirty(Game->PlayedHoles);
    // Only the copied list of pointers is thinned out; the scores left out stay in the game, still
    // dirty.
    std::erase_if(scores, [](HoleScorePtr const& score) { return NamesNegativeId(*score); });
    return scores;
}

Setup::ContestResults LocalGame::GetContestResultsToSend() const
{
    auto results = Contests::GetDirty(Game->ContestResults);
    std::erase_if(results, NamesNegativeId<ContestResult>);
    return results;
}

void LocalGame::TakeOver(GameEvent&& answer)
{
    // The answer has those with negative ids under their real ones.
    auto scores = std::move(Game->PlayedHoles);
    std::erase_if(scores, [](HoleScorePtr const& score) { return NamesNegativeId(*score); });
    HoleScores::Merge(scores, answer.PlayedHoles, {});
    answer.PlayedHoles = std::move(scores);

    // A confirmed contest result that the answer lacks was withdrawn on another phone.
    auto contestResults = GetContestResultsToSend();
    Contests::Merge(contestResults, answer.ContestResults, {});
    answer.ContestResults = std::move(contestResults);

    // The local entries replace those of the answer, and this must happen before the game takes
    // the answer over.
    answer.Entries = std::move(Game->Entries);
    Game->TakeOver(std::move(answer));
    // GroupsToClose isn't cleared here, so HasMarks can still be true afterwards.
    HasUnsyncedData = false;
    RefusedPlayer = 0;
    IsMissing = false;
}

void LocalGame::DropIgnored(Game::HoleScores const& sent, Game::HoleScores const& answer)
{
    // All four conditions must hold: the score was sent, the answer lacks it, and its player is
    // still known here, but only as deleted. A missing score of a present player is kept.
    std::erase_if(Game->PlayedHoles, [&](HoleScorePtr const& score) {
        return HoleResults::FindResult(sent, *score) && !HoleResults::FindResult(answer, *score)
            && Game->HasPlayer(score->UserId, /*includeDeleted=*/true) && !Game->HasPlayer(score->UserId);
    });
}

bool LocalGame::MarkLost(Game::HoleScores const& answer, int64_t golferId)
{
    auto const keyOf = [](Game::HoleScore const& score) {
        return std::tuple(score.RoundId, score.UserId, score.HoleNumber);
    };
    std::map<std::tuple<int64_t, int64_t, int>, int64_t> standing; // A large field has thousands of scores.
    for (auto const& score : answer) {
        // Null scores are skipped, and of two with the same key the first one counts.
        if (score)
            standing.emplace(keyOf(*score), score->Change);
    }

    bool hasLost = false;
    for (auto const& score : Game->PlayedHoles) {
        auto const found = standing.find(keyOf(*score));
        // A local Change of 7 against 5 in the answer means that the server has fallen behind. A
        // score missing there counts as 0, so any positive Change marks it as lost; equal numbers
        // don't. Dirty ones are to be sent anyway.
        if (score->IsDirty || score->Change <= (found == standing.end() ? 0 : found->second))
            continue;
        auto const group = Game->GetGroupByUserId(score->RoundId, golferId);
        // Without a group of the golfer's own nothing is marked; the null check also keeps two
        // missing groups from passing as the same one.
        if (!group || group != Game->GetGroupByUserId(score->RoundId, score->UserId))
            continue;
        score->IsDirty = hasLost = true;
    }
    return hasLost;
}

void LocalGame::DropRefused(Game::HoleScores const& sent, GameEvent const& answer)
{
    // Beside a correction that came too late, the scores that the server lacks are sent once more by themselves.
    auto const isMissing = [&](HoleScorePtr const& score) {
        auto const standing = HoleResults::FindResult(answer.PlayedHoles, *score);
        return score->IsPlayed()
            && (!standing || !standing->IsPlayed() || standing->Unplayed != Game::UnplayedHole::No);
    };
    // If the server lacks every score that was sent, there is no correction to blame, and all of
    // them are dropped. If one of three is a correction and two are missing there, only the
    // correction goes and the two stay to be sent again.
    bool const isWholeRefused = std::ranges::all_of(sent, isMissing);
    for (auto const& refused : sent) {
        if (!isWholeRefused && isMissing(refused))
            continue;
        // Nothing erased means that the score was edited after sending, so the newer value stays
        // and the server's isn't brought back.
        if (!std::erase_if(
                Game->PlayedHoles, [&](HoleScorePtr const& score) { return score->HasSameValues(*refused); }))
            continue;
        // The old value has to be gone before the server's one is added for the same hole.
        if (auto const standing = HoleResults::FindResult(answer.PlayedHoles, *refused))
            HoleScores::AddOrIgnoreDuplicate(Game->PlayedHoles, standing, /*isMerge=*/true);
    }
}

void LocalGame::DropRefused(Setup::ContestResults const& sent, GameEvent const& answer)
{
    for (auto const& refused : sent) {
        auto const isUnchanged = [&](ContestResult const& result) { return Contests::HasSameValues(result, refused); };
        if (!std::erase_if(Game->ContestResults, isUnchanged))
            continue;
        // Here the lookup yields a result that may be invalid, not a pointer; then the refused one
        // is dropped without a replacement.
        if (auto const standing = HoleResults::FindResult(answer.ContestResults, refused); standing.IsValid())
            Contests::AddOrIgnoreDuplicate(Game->ContestResults, standing, /*isMerge=*/true);
    }
}

void LocalGame::DropResultsOfStrangers(GameEvent const& answer)
{
    // The id of a result may be a team's, so both are looked up before it counts as unknown.
    auto const isStranger = [&](int64_t id) {
        return !answer.HasPlayer(id, /*includeDeleted=*/true) && !answer.GetTeamById(id);
    };
    std::erase_if(Game->PlayedHoles, [&](HoleScorePtr const& score) { return isStranger(score->UserId); });
    std::erase_if(Game->ContestResults, [&](ContestResult const& result) { return isStranger(result.PlayerId); });
}

MemberTable const& LocalGame::Members()
{
    static auto const table = MemberTable::Of<LocalGame>({
        Field<&LocalGame::Game>(),
        Field<&LocalGame::HasUnsyncedData>(),
        Field<&LocalGame::GroupsToClose>(),
        Field<&LocalGame::RefusedPlayer>(),
        Field<&LocalGame::IsMissing>(),
        Field<&LocalGame::Row>(),
        Field<&LocalGame::SaveNumber>(),
    });
    return table;
}

FormerIds::FormerIds(GameEvent const& game)
{
    // The order is kept, as a place in these lists later stands for the item itself.
    for (auto const& round : game.Rounds)
        _rounds.push_back(round->Id());
    for (auto const& group : game.GetGroups()) {
        _groups.push_back(group->Id());
        for (auto const& player : group->GetPlayers())
            _places.emplace(group->Id(), player.UserId);
    }
    for (auto const& team : game.Teams)
        _teams.push_back(team->Id);
}

int64_t FormerIds::FindRound(GameEvent const& game, int64_t roundId) const
{
    if (game.GetRoundById(roundId))
        return roundId;
    // A single new round is taken as the one sought, whatever its place. With former rounds {-1,
    // 20} and now {20, 31}, -1 leads to 31, where going by place would give 20.
    std::vector<Game::EventRoundPtr> added;
    std::ranges::copy_if(game.Rounds, std::back_inserter(added),
        [this](auto const& round) { return std::ranges::count(_rounds, round->Id()) == 0; });
    return added.size() == 1 ? added.front()->Id() : IdInSamePlace(_rounds, roundId, game.Rounds);
}

int64_t FormerIds::FindGroup(GameEvent const& game, int64_t groupId) const
{
    if (game.GetGroupById(groupId))
        return groupId;
    return IdInSamePlace(_groups, groupId, game.GetGroups());
}

bool FormerIds::WasInGroup(int64_t groupId, int64_t userId) const { return _places.contains({groupId, userId}); }

bool FormerIds::HadPlace(int64_t userId) const
{
    // The pairs are sorted by group first, so finding a user in any group takes a walk through all
    // of them.
    return std::ranges::any_of(_places, [&](auto const& place) { return place.second == userId; });
}

int64_t FormerIds::FindTeam(GameEvent const& game, int64_t teamId) const
{
    auto const place = size_t(std::ranges::find(_teams, teamId) - _teams.begin());
    // An id that was never noted comes back unchanged, just like one that the game still has.
    if (game.GetTeamById(teamId) || place >= _teams.size())
        return teamId;
    // Places are compared only while the number of teams is the same; otherwise a team added or
    // removed could shift them, and the answer is 0.
    return game.Teams.size() == _teams.size() ? game.Teams[place]->Id : 0;
}

}
