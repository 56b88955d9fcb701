/*
 * Chooses between two ways out of a finished game: the summary page for the signed-in golfer's own
 * individual 18-hole round, and GameManager::Exit for the rest.
 */
#include "Lark/Results/Screens/Cards/RoundEnd.h"

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Storage/MemoryCache.h"

namespace Lark::Results::RoundEnd {

namespace GameManager = GameSession::GameManager;

bool IsIndividualCard(Game::EventRound const& round)
{
    return round.PrimaryGame() == Game::GameFormat::StrokePlayIndividual
        || round.PrimaryGame() == Game::GameFormat::StablefordIndividual;
}

Task<> EndGame(Game::RoundGroupPtr group)
{
    auto const round = GameManager::CurrentRound();
    // A null group counts as not the golfer's own, so it takes the way through Exit.
    bool const isOwnGroup = group && group->HasPlayer(Shell::SignedInUserId());
    if (round && IsIndividualCard(*round) && round->HolesType() == Game::HolesType::Full18 && isOwnGroup) {
        // Set before the route changes, so that the flag is in the cache when the summary opens.
        Storage::MemoryCache::Set(EndsRoundKey, true);
        Shell::Router::Next("/legacyroundsummary");
        co_return;
    }
    if (auto const error = co_await GameManager::Exit({.EndGame = true, .RouteToLandingPage = true}))
        error->DebugLog("SendScorecardView::EndGamePressed: ");
}

}
