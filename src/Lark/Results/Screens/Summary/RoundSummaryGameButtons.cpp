#include "Lark/Results/Screens/Summary/RoundSummaryGameButtons.h"

#include "Core/TaskUtils.h"
#include "Core/Text.h"
#include "Lark/Api/UserAPI.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Results/Screens/Summary/RoundSummaryPostGameEditMenu.h"
#include "Lark/Shell/Navigation/URL.h"
#include "Lark/Shell/Prompts/PopupManager.h"
#include "Lark/Shell/SignedInUser.h"
#include "Stage/Node.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Results {

using namespace Game;
using namespace GameSession;

namespace {

// The organiser writes the link, so it may be anything.
bool HasWebSite(GameEvent const& game)
{
    auto const link = Text::ToLower(game.Links.Site);
    return link.starts_with("https://") || link.starts_with("http://");
}

}

void RoundSummaryGameButtons::Setup(GameEvent const& game, int64_t roundId, bool isParticipant, int64_t playerId)
{
    _roundId = roundId;
    _playerId = playerId;
    bool const isBusiness = TournamentUtils::IsBusinessTournament(&game);
    bool const isAppTournament = TournamentUtils::IsAppTournament(&game);
    bool const isCreator = game.CreatorId == Shell::SignedInUserId();
    _editGameButton->SetActive(!isBusiness && (isParticipant || isCreator));
    _tournamentSiteButton->SetActive(isBusiness && HasWebSite(game));
    _userTournamentButton->SetActive(isAppTournament);
    if (!isCreator && !game.GetPlayer(game.CreatorId, /*includeDeleted=*/true)) // The edit menu names the creator.
        TaskUtils::Forget(Services::Need<Api::UserAPI>().GetByID(game.CreatorId));
}

void RoundSummaryGameButtons::OnClick_OpenEditView()
{
    if (auto const round = GameManager::Current()->GetRoundById(_roundId))
        RoundSummaryPostGameEditMenu::Open(GameManager::Current(), round);
}

void RoundSummaryGameButtons::OnClick_OpenLeaderboards()
{
    auto const game = GameManager::Current();
    auto const round = game->GetRoundById(_roundId);
    if (TournamentUtils::IsUserTournament(game.get()) && game->CreatorId == Shell::SignedInUserId() && round
        && round->IsCompleted == true)
        GameManager::UpdateSpectateState(/*forceSpectate=*/true);
    Services::Need<GameService>().Routing.RouteToLeaderboards(_roundId, _playerId);
}

void RoundSummaryGameButtons::OnClick_OpenUserTournament()
{
    auto& games = Services::Need<GameService>();
    if (auto const error = games.Routing.TryOpenUserTournament()) {
        games.Analytics.Error(error);
        Shell::PopupManager::Error(error);
    }
}

void RoundSummaryGameButtons::OnClick_OpenTournamentSite()
{
    if (auto const& game = *GameManager::Current(); HasWebSite(game))
        Shell::URL::Open(game.Links.Site);
}

MemberTable const& RoundSummaryGameButtons::Members()
{
    static auto const table = MemberTable::Of<RoundSummaryGameButtons>({
        Field<&RoundSummaryGameButtons::_editGameButton>(),
        Field<&RoundSummaryGameButtons::_tournamentSiteButton>(),
        Field<&RoundSummaryGameButtons::_userTournamentButton>(),
        Handler<&RoundSummaryGameButtons::OnClick_OpenEditView>(),
        Handler<&RoundSummaryGameButtons::OnClick_OpenLeaderboards>(),
        Handler<&RoundSummaryGameButtons::OnClick_OpenUserTournament>(),
        Handler<&RoundSummaryGameButtons::OnClick_OpenTournamentSite>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RoundSummaryGameButtons>("RoundSummaryGameButtons");

}
