/*
 * Answers what score entry needs to know about one hole of a group's round: who is scored, who
 * comes next, what is stored and which statistics to ask for. An id stands for a team when
 * ScoresTeams holds and for a player otherwise, and Ids hands out the right kind. IsValid checks
 * that the event, round, group and hole fit together, and the other methods rely on that. Who is
 * entered on this device is kept in the round's configuration, not in the entry.
 */
#include "Lark/Play/Services/HoleEntry.h"

#include <algorithm>

#include "Lark/Base/Services.h"
#include "Lark/Game/Model/Operations/HoleLookups.h"
#include "Lark/Game/Model/Operations/PlayedGroups.h"
#include "Lark/Game/Model/Operations/PlayerUtils.h"
#include "Lark/GameSession/Model/ScoringUnits.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Model/GameFormatUtils.h"
#include "Lark/Shell/CurrentUser.h"
#include "Lark/Shell/SignedInUser.h"

namespace Lark::Play {

using namespace Game;

namespace {

GameSession::RoundConfigStore& RoundConfigs() { return Services::Need<GameSession::GameService>().RoundConfigStore; }

}

bool HoleEntry::IsValid() const
{
    if (!Event || !Round || !Group)
        return false;
    auto const course = Event->GetCourseByRoundId(Round->Id());
    // Holes count from 1: a course with 18 takes 1 to 18, and both 0 and 19 are refused.
    return course && Hole >= 1 && Hole <= std::ssize(course->Holes);
}

bool HoleEntry::IsClosed() const { return GameSession::GroupRound{Event, Round, Group}.IsClosed(); }

// The course is used without a check, so IsValid must have found it before.
int HoleEntry::Par() const { return Event->GetCourseByRoundId(Round->Id())->GetHole(Hole).Par; }

bool HoleEntry::ScoresTeams() const { return Game::GameFormatSettings::IsCombinedTeamGame({Round->PrimaryGame()}); }

std::vector<int64_t> HoleEntry::Ids() const
{
    std::vector<int64_t> ids;
    if (ScoresTeams()) {
        for (auto const& team : Event->GetTeamsByGroupId(Group->Id()))
            ids.push_back(team->Id);
    } else {
        for (auto const& player : Group->GetPlayersInOrder())
            ids.push_back(player.UserId);
    }
    // Filtering keeps the playing order, on which NextWithoutScore depends.
    if (!IncludesWithdrawn)
        std::erase_if(ids, [&](int64_t id) { return !PlayerUtils::IsEligibleForScoring(*Event, Round.get(), id); });
    return ids;
}

bool HoleEntry::IsOwn(int64_t id) const
{
    return id == GameSession::GetScoringUnit(*Event, *Round, Shell::SignedInUserId());
}

bool HoleEntry::IsEnteredHere(int64_t id) const
{
    // The configuration lists the exceptions, so an id it does not name is entered here.
    return std::ranges::count(RoundConfigs().Get(Round->Id()).NotEditablePlayers, id) == 0;
}

void HoleEntry::SetEnteredHere(int64_t id, bool isEnteredHere) const
{
    // A copy is changed and then stored back. Erasing the id before adding it keeps it from being
    // listed twice, however often this is called.
    auto config = RoundConfigs().Get(Round->Id());
    std::erase(config.NotEditablePlayers, id);
    if (!isEnteredHere)
        config.NotEditablePlayers.push_back(id);
    RoundConfigs().Set(Round->Id(), config);
}

std::optional<int64_t> HoleEntry::NextWithoutScore(int64_t after) const
{
    auto ids = Ids();
    // The search goes round the group: with ids 1, 2, 3, 4 and 2 as the last one, the order
    // becomes 3, 4, 1, 2, so that id itself is looked at last. An id that is not in the list
    // leaves the order as it was.
    if (auto const last = std::ranges::find(ids, after); last != ids.end())
        std::ranges::rotate(ids, std::next(last));
    auto const next = std::ranges::find_if(ids, [&](int64_t id) {
        // Those who have left are passed over, but the user's own score is still asked for.
        return !ScoreOf(id).IsPlayed() && IsEnteredHere(id) && (IsOwn(id) || !PlayedGroups::HasLeft(*Event, id));
    });
    return next == ids.end() ? std::nullopt : std::optional(*next);
}

HoleScore HoleEntry::ScoreOf(int64_t id) const
{
    auto const stored = HoleResultExtensions::FindResult(Event->PlayedHoles, Round->Id(), id, Hole);
    // A stored result that does not count as played is treated like a missing one, and the caller
    // gets a default score.
    return stored && stored->IsPlayed() ? *stored : HoleScore();
}

// Lives granted less lives used over the round, this hole included: 3 granted and 2 used leave 1.
int HoleEntry::LivesLeft(int64_t id) const
{
    return Setup::GameFormatUtils::GetRudevCount(Round.get())
        - HoleScoreExtensions::RudevsUsed(Event->GetHoleScoresByUserId(Round->Id(), id));
}

// Gives par plus the player's advance, so par 4 with an advance of 1 makes 5. There is no value in
// other formats, without a life, or on the group's last hole. If all 3 lives are used and one of
// them here, 0 + 1 leaves 1, and the hole still qualifies.
std::optional<int> HoleEntry::NetParToErase(int64_t id) const
{
    auto const lives = LivesLeft(id) + (ScoreOf(id).Rudev ? 1 : 0); // A correction can spend the hole's own life again.
    if (!Setup::GameFormatUtils::IsRudev(Round.get()) || lives <= 0
        || Hole == HolesTypeExtensions::GetAdjustedLastHole(Round->HolesType(), Group->StartHole()))
        return std::nullopt;
    return Par() + GameSession::GameScoringUtils::GetAdvance(Round, id, Hole);
}

bool HoleEntry::HasStats() const
{
    auto const primary = Round->GetGameFormat(/*primary=*/true);
    auto const side = Round->GetGameFormat(/*primary=*/false);
    // One format that ignores statistics is enough to turn them off. The side game may be missing,
    // the primary one may not.
    return !ScoresTeams() && primary && !primary->IgnoreStats && !(side && side->IgnoreStats);
}

std::optional<Statistics::CollectedStats> HoleEntry::StatsToEnter(int64_t id) const
{
    auto const player = Event->GetPlayer(id);
    if (!HasStats() || !player || !player->CollectStats)
        return std::nullopt;
    if (!IsOwn(id)) {
        // The basic setting is tested first, so with it off the advanced one has no effect.
        // Without a loaded user the answer is the default set, not none.
        auto const user = Services::Need<Shell::CurrentUser>().User();
        if (user && !user->EnterBasicStatsForOthers)
            return std::nullopt;
        if (!user || !user->EnterAdvancedStatsForOthers)
            return Statistics::CollectedStats();
    }
    return Statistics::CollectedStats{.PuttLength = player->CollectPuttLengthStats,
        .GreenMiss = player->CollectGreenMissStats,
        .Penalties = player->CollectPenaltyStats};
}

void HoleEntry::FillStatsOfHoleInOne(int64_t id, HoleScore& score) const
{
    auto const player = Event->GetPlayer(id);
    if (!player || !player->CollectStats)
        return;
    score.Putts = 0;
    score.GreenHit = Game::GreenHitType::Hit;
    // On a par 3 the first stroke is aimed at the green, so there is no fairway hit to record.
    if (Par() != 3)
        score.InitialStroke = Game::FairwayHitType::Fairway;
    // These details are filled in just for players who collect them; for others the score keeps
    // what it held.
    if (player->CollectPenaltyStats)
        score.Sands = score.Penalties = score.Chips = 0;
    if (player->CollectPuttLengthStats)
        score.FirstPuttLength = 0;
}

}
