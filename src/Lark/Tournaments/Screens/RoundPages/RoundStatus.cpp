/*
 * Works out how a round stands for the signed-in user and turns the result into text. Resolve
 * gathers the user's group and the days left, then applies one of two rule sets, depending on the
 * type of event. In both, the first matching rule wins: finished, then no group, then scoring,
 * then open, then waiting for the day. Text later combines that status with the other stored
 * facts, because the status alone does not tell today from tomorrow.
 */
#include "Lark/Tournaments/Screens/RoundPages/RoundStatus.h"

#include "Lark/Game/Model/Operations/GameTimeUtils.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

namespace Lark::Tournaments {

using enum RoundStatus;
using Texts::ScriptLocalization::Get;
namespace RvBRoundState = Game::RvBRoundState;

namespace {

// Today counts as StartingTomorrow too: 0 and 1 days give that status, 2 gives NotStarted.
// TimeLeft tells the two apart in the text.
RoundStatus Awaited(int daysLeft) { return daysLeft < 2 ? StartingTomorrow : NotStarted; }

std::string TimeLeft(int days)
{
    // 0 days or fewer reads as today and 1 as tomorrow; 3 goes into the placeholder of the last
    // text.
    if (days < 2)
        return Get(days < 1 ? "MRRoundStatus_StartingToday" : "MRRoundStatus_StartingTomorrow");
    return Get("MRRoundStatus_StartingInDays", "Starting in {0}", days);
}

// The server tells the state of such a round, but not with every score.
RoundStatus OfRedVsBlue(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool hasGroup, int daysLeft)
{
    if (round->State == RvBRoundState::Finished)
        return Finished;
    // While groups are still being made, even a user who already has one counts as unassigned.
    if (!hasGroup || round->State == RvBRoundState::CreateGroupings)
        return NoAssignedGroup;
    // Either sign is enough, since the state may lag behind the scores.
    if (round->State == RvBRoundState::Scoring || GameSession::GameScoringUtils::IsScoringStarted(game, round))
        return Scoring;
    return round->State == RvBRoundState::Open ? Open : Awaited(daysLeft);
}

RoundStatus OfTournament(Game::GameEventPtr const& game, Game::EventRoundPtr const& round, bool hasGroup, int daysLeft)
{
    // Comes before the group check, so a user without a group also sees an ended round as
    // finished.
    if (UserTournamentUtils::HasEnded(*game, *round))
        return Finished;
    if (!hasGroup)
        return NoAssignedGroup;
    if (GameSession::GameScoringUtils::IsScoringStarted(game, round))
        return Scoring;
    return Game::GameTimeUtils::IsRoundOpen(*game, round) ? Open : Awaited(daysLeft);
}

}

UserRoundStatus UserRoundStatus::Resolve(Game::GameEventPtr const& game, Game::EventRoundPtr const& round)
{
    auto const group = game->GetGroupByUserId(round->Id(), Shell::SignedInUserId());
    int const daysLeft = Game::GameTimeUtils::DaysUntil(*game, round);
    auto const status = game->GetGameEventType() == Game::GameEventType::RedsVsBlue
        ? OfRedVsBlue(game, round, group != nullptr, daysLeft)
        : OfTournament(game, round, group != nullptr, daysLeft);
    auto const player = game->GetPlayer(Shell::SignedInUserId());
    // Someone who has left the event counts like someone who never joined.
    bool const onlyOrganises = (!player || player->HasLeft) && game->HasPlayers(round->Id());
    return {status, group, daysLeft, GameSession::GameScoringUtils::IsScoringStarted(game, round), onlyOrganises};
}

bool UserRoundStatus::OnlyWatches() const
{
    // StartingTomorrow is not included, although NotStarted is.
    return Status == NoAssignedGroup || Status == NotStarted || Status == Finished;
}

std::string_view UserRoundStatus::Name() const
{
    // Indexed by the enum's value, so the order must follow RoundStatus: Open is 3 and picks the
    // fourth name.
    constexpr std::string_view Names[] = {
        "NoAssignedGroup", "NotStarted", "StartingTomorrow", "Open", "Scoring", "Finished"};
    return Names[int(Status)];
}

std::string UserRoundStatus::Text() const
{
    switch (Status) {
    case NoAssignedGroup:
        // A user without a group still reads that scoring is under way once another group has
        // started.
        if (IsScored)
            return Get("MRRoundStatus_Scoring");
        if (!OnlyOrganises)
            return Get("MRRoundStatus_WaitingForGrouping");
        return DaysLeft < 1 ? Get("MRRoundStatus_Open") : TimeLeft(DaysLeft); // As its players read it.
    case NotStarted:
    case StartingTomorrow:
        return TimeLeft(DaysLeft);
    case Open:
        return Get("MRRoundStatus_Open");
    case Scoring:
        return Get("MRRoundStatus_Scoring");
    case Finished:
        break;
    }
    return Get("MRRoundStatus_Finished");
}

}
