#include "Lark/Results/Screens/Cards/RoundEnd.h"

#include "Lark/Game/Model/Formats/GameFormat.h"
#include "Lark/Game/Model/Formats/GameFormatSettings.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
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
    bool const isOwnGroup = group && group->HasPlayer(Shell::SignedInUserId());
    if (round && IsIndividualCard(*round) && round->HolesType() == Game::HolesType::Full18 && isOwnGroup) {
        Storage::MemoryCache::Set(EndsRoundKey, true);
        Shell::Router::Next("/legacyroundsummary");
        co_return;
    }
    bool const hasMatch = round && isOwnGroup && Game::GameFormatSettings::IsMatchPlayFormat({round->PrimaryGame()});
    auto exit = GameManager::Exit({.EndGame = true, .RouteToLandingPage = !hasMatch});
    if (auto const error = co_await (hasMatch ? Shell::WhilePageIsOpen(exit) : exit))
        error->DebugLog("SendScorecardView::EndGamePressed: ");
    if (!hasMatch)
        co_return;
    Shell::Router::History().Clear(/*keepLatest=*/false); // Back leads home.
    Services::Need<GameSession::GameService>().Routing.RouteToRoundSummaryView(
        GameManager::CurrentRoundId(), Shell::SignedInUserId());
}

}
