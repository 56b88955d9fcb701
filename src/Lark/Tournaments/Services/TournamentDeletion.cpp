/*
 * Asks the user before an event is deleted, then deletes it and leaves it. OfferChoice either
 * passes its callback on to Confirm, which puts a second question, or goes to the round's screen.
 * Confirm alone calls the deletion, and the callback hears of success before the game is left.
 */
#include "Lark/Tournaments/Services/TournamentDeletion.h"

#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Prompts/PopupManager.h"

namespace Lark::Tournaments::TournamentDeletion {

using Shell::PopupManager;

namespace {

void Tell(OnDone const& onDone, bool isDeleted)
{
    // An empty std::function throws when it is called, hence the test.
    if (onDone)
        onDone(isDeleted);
}

}

Task<> OfferChoice(std::string roundRoute, int64_t roundId, int64_t eventId, OnDone onDone)
{
    if (roundId == 0) // It has no round yet.
        co_return co_await Confirm(eventId, std::move(onDone));
    auto const choice = co_await PopupManager::Show("RvBDeleteChoice");
    if (choice == "tournament")
        co_await Confirm(eventId, std::move(onDone));
    else if (choice != "round")
        Tell(onDone, /*isDeleted=*/false);
    else
        Shell::Router::Next(roundRoute + std::to_string(roundId));
}

Task<> Confirm(int64_t eventId, OnDone onDone)
{
    auto const choice = co_await PopupManager::Show("RvBTournamentDelete");
    if (choice != "confirm")
        co_return Tell(onDone, /*isDeleted=*/false);
    // An event without an id can't be deleted, so this ends in an error and without a call of
    // onDone.
    if (eventId == 0)
        co_return PopupManager::Error(Error::InvalidGame(), /*devOnly=*/true);

    auto& rounds = Services::Need<Results::UserRoundsService>();
    auto const error = co_await rounds.DeleteGame(eventId, /*deleteForAll=*/true, /*newCreatorId=*/0);
    auto& games = Services::Need<GameSession::GameService>();
    if (!error) {
        Tell(onDone, /*isDeleted=*/true);
        co_return games.Current.LeaveForgotten(); // A link may have opened one of its rounds behind the question.
    }
    // onDone stays silent here, so the caller must not wait for it to end a busy state.
    error->DebugLog("TournamentDeletion::Confirm: ");
    PopupManager::Error(error);
    games.Analytics.Error(error);
}

}
