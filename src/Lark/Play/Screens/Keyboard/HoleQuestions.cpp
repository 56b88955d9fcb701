/*
 * Decides whether a hole calls for a question and wraps the overlays and popups that ask it into
 * tasks. The two checks answer at once, while the two Ask functions suspend until the user has
 * responded. AskForContestResults doesn't test for a contest itself; HasContest does that.
 */
#include "Lark/Play/Screens/Keyboard/HoleQuestions.h"

#include <algorithm>

#include "Lark/GameSession/Services/GamePermissions.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/Setup/Model/ContestLeaderboard.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Contests/ContestPrompts.h"
#include "Lark/Setup/Screens/Contests/ContestTexts.h"
#include "Lark/Setup/Screens/Contests/EnterContestScoreOverlay.h"
#include "Lark/Shell/Display/AppCanvas.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Play::HoleQuestions {

namespace GameManager = GameSession::GameManager;

bool HasContest(HoleEntry const& entry)
{
    return entry.Round->Contests.GetByHole(entry.Hole).Type != Game::ContestType::None;
}

// The entry is taken by value because it is read again after the first co_await, when a caller's
// temporary could be gone.
Task<> AskForContestResults(HoleEntry entry)
{
    auto const results = Setup::ContestLeaderboard(*entry.Event, *entry.Round).GetByHole(entry.Hole);
    auto const isOfGroup = [&](auto const& result) { return entry.Group->HasPlayer(result.PlayerId); };
    // One result from anyone in the group is enough to end without a question.
    if (std::ranges::any_of(results, isOfGroup))
        co_return;

    auto const contest = entry.Round->Contests.GetByHole(entry.Hole);
    // Null when nobody has a result yet. The text below depends on the same check, since front()
    // must not be called on an empty list.
    auto const leader = results.empty() ? nullptr : entry.Event->GetPlayer(results.front().PlayerId);
    // The callback captures a copy of the source, and setting the value through it resumes the
    // co_await below.
    TaskSource<bool> const answer;
    Shell::AppCanvas::Instance()
        ->OpenResourceToView<Setup::ContestCallToActionOverlay>("UI/Elements/ContestCallToActionOverlay")
        ->Setup(
            leader, contest.Type, [answer](bool shouldEnter) { answer.SetValue(shouldEnter); },
            leader ? Setup::ContestTexts::Result(contest, results.front().Value) : "");
    if (co_await answer.GetTask()) {
        TaskSource<bool> const closed;
        Setup::EnterContestScoreOverlay::Open(entry.Event, GameManager::CurrentRound(), GameManager::CurrentGroup(),
            entry.Hole, [closed] { closed.SetValue(true); });
        // Keeps the task unfinished until the entry overlay has closed, so whatever awaits it
        // doesn't go on underneath.
        co_await closed.GetTask();
    }
}

bool HasStartedElsewhere(HoleEntry const& entry)
{
    // For the start hole itself the comparison settles the answer, and neither the permission nor
    // the scores are looked up.
    return entry.Hole != entry.Group->StartHole() && GameSession::GamePermissions::IsAllowedToEditGame(entry.Event)
        && GameSession::GameScoringUtils::IsFirstHoleToBeEnteredForGroup(entry.Event, entry.Group, entry.Hole);
}

// Every result other than "change" counts as a no.
Task<bool> AskToChangeStartHole() { co_return co_await Shell::PopupManager::Show("ChangeStartHole") == "change"; }

}
