/*
 * Closes a handicap round, either after its card was sent or by taking it out of the handicap. The
 * route given on opening decides where the button leads: to the round summary after a sync, or
 * through the usual end of the game. The new index is fetched after that, without the view waiting
 * for it. EndWithoutHandicap needs no open view, so other screens can call it.
 */
#include "Lark/Handicaps/Screens/Rounds/WHSSubmit.h"

#include "Core/Format.h"
#include "Core/TaskUtils.h"
#include "Lark/Game/Model/HolesType.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Handicaps/Screens/HandicapScreens.h"
#include "Lark/Handicaps/Services/WHSService.h"
#include "Lark/Results/Screens/Cards/RoundEnd.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/WhilePageIsOpen.h"
#include "Lark/Shell/Overlays/LoadingIndicator.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/PoolingSystem.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Handicaps {

using namespace Stage;
using Shell::LoadingIndicator;
using Shell::Router;
namespace GameManager = GameSession::GameManager;

namespace {

Task<> ReturnToSummary()
{
    LoadingIndicator::Scope const loading({.PreventInput = true});
    (void)co_await Shell::WhilePageIsOpen(GameManager::ForceIndependentSync());
    // The history is emptied before the route is added, latest page included, so that going back
    // from the summary doesn't lead into the pages before it.
    Router::History().Clear(/*keepLatest=*/false);
    Router::Next(Format::Text("/roundsummaryview/{0}/{1}", GameManager::CurrentRoundId(), Shell::SignedInUserId()));
}

// A changed index announces itself.
Task<> FetchNewIndex()
{
    auto const error = co_await Whs().Manager.TrySyncHcpWithProvider();
    // An error is reported here but doesn't stop the history update.
    ReportError(error, "WHSSubmit::FetchNewIndex");
    (void)co_await Whs().Manager.UpdateHistory();
}

}

void WHSSubmit::Open(std::string const& fromRoute)
{
    auto const overlay = OpenOverlay<WHSSubmit>("UI/Views/WHSSubmit");
    overlay->_fromRoute = fromRoute;
    overlay->_text->SetTerm(Whs().Theme().ScorecardSubmittedKey);
}

Task<> WHSSubmit::EndGame()
{
    LoadingIndicator::Scope const loading(BlockingWait);
    co_await Results::RoundEnd::EndGame(GameManager::CurrentGroup());
}

Task<bool> WHSSubmit::EndWithoutHandicap()
{
    LoadingIndicator::Scope const loading(BlockingWait);
    // Kept for the check after the wait: EndGame works on the current group, which may belong to
    // another game by then.
    auto const game = GameManager::Current();
    auto const error =
        co_await Whs().Rounds.ToggleHandicapRound(game, /*enabled=*/false, GameManager::CurrentRoundId());
    ShowError(error, "WHSSubmit::EndWithoutHandicap");
    // The end isn't awaited, so the caller gets its answer and can close its view meanwhile.
    if (!error && GameManager::Current() == game) // Else a link has opened another one.
        TaskUtils::Forget(EndGame());
    co_return !error;
}

Task<> WHSSubmit::OnClick_End()
{
    auto const leaving = _fromRoute == WHSService::RoutingIdentifierRoundSummary ? ReturnToSummary() : EndGame();
    co_await leaving;
    // Uses nothing of this view, so it may go on after the release.
    TaskUtils::Forget(FetchNewIndex());
    PoolingSystem::Release(this);
}

MemberTable const& WHSSubmit::Members()
{
    static auto const table = MemberTable::Of<WHSSubmit>({
        Field<&WHSSubmit::_text>(),
        Handler<&WHSSubmit::OnClick_End>(),
    });
    return table;
}

static auto const Registered = ComponentType::Add<WHSSubmit>("WHSSubmit");

}
