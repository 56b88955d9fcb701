#include "Lark/Play/Screens/Keyboard/HoleQuestions.h"

#include <algorithm>

#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Setup/Model/ContestLeaderboard.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Play::HoleQuestions {

bool HasContest(HoleEntry const& entry)
{
    return entry.Round->Contests.GetByHole(entry.Hole).Type != Setup::ContestType::None;
}

Task<bool> AskForContestResults(HoleEntry entry)
{
    auto const results =
        Setup::ContestLeaderboard(entry.Round->Contests, entry.Event->ContestResults, entry.Round->Id())
            .GetByHole(entry.Hole);
    auto const isOfGroup = [&](auto const& result) {
        return entry.Group->HasPlayer(result.PlayerId, /*includeDeleted=*/false);
    };
    if (std::ranges::any_of(results, isOfGroup))
        co_return false;
    // TODO(Setup): show the ContestCallToActionOverlay with the leader, and on yes the EnterContestScoreOverlay.
    co_return true;
}

bool HasStartedElsewhere(HoleEntry const& entry)
{
    return entry.Hole != entry.Group->StartHole()
        && GameSession::GameScoringUtils::IsFirstHoleToBeEnteredForGroup(entry.Event, entry.Group, entry.Hole);
}

Task<bool> AskToChangeStartHole() { co_return co_await Shell::PopupManager::Show("ChangeStartHole") == "change"; }

}
