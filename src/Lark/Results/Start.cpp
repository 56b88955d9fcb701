/*
 * Builds the round history service with the dialogs that it needs and registers it at startup. The
 * same object serves as UserRoundsService and as IRoundCounts, so both share its state. Deletions
 * that are still unsent go out whenever the connection comes back.
 */
#include "Lark/Results/Start.h"

#include "Core/TaskUtils.h"
#include "Lark/Api/Connection.h"
#include "Lark/Api/Session.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Play/Screens/Rounds/RemoveRoundAsCreatorOverlay.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"

namespace Lark::Results {

void Start(Shell::Startup& app)
{
    // The type of the parent tournament picks the dialog, which then gets onDone to report the
    // outcome.
    auto const deleteEvent = [](LegacyRoundPtr const& round, auto onDone) {
        auto const ask = Game::TournamentUtils::IsRvBTournament(round->Parent.TournamentType)
            ? RedVsBlue::RvBUtils::OpenDeleteConfirmation
            : Tournaments::UserTournamentUtils::OpenDeleteConfirmation;
        return ask(round->RoundId, RoundHistory::GetEventId(*round), std::move(onDone));
    };
    auto const rounds = std::make_shared<UserRoundsService>(Services::Need<Api::ISession>(),
        Services::Need<GameSession::GameService>(), &Play::RemoveRoundAsCreatorOverlay::Open, deleteEvent);
    app.Register<UserRoundsService>(rounds);
    app.Register<Shell::IRoundCounts>(rounds);
    // The lambda refers to a member of the service without owning it, so the service must outlive
    // this listener.
    app.Listen(Api::Connection::OnBack(), [&games = rounds->GamesAPI] { TaskUtils::Forget(games.SendDeletions()); });
}

}
