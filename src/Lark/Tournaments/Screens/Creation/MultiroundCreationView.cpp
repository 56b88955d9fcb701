#include "Core/ViewInterfaces.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Screens/Creation/DraftField.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Lark/Tournaments/Services/UserTournamentUtils.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Tournaments {

using Shell::Router;
namespace GameManager = GameSession::GameManager;

// Asks for a tournament's name. It makes a new tournament, or renames the current one.
class MultiroundCreationView final : public MultiroundViewLayer, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

private:
    void OnGameViewOpen(Shell::ViewContext const& context, bool isPrevious) override
    {
        if (!isPrevious && !context.RouteParams.contains("edit"))
            GameManager::Clear(); // Or the tournament that was last looked at would be renamed.
    }

    void OnTournamentOpen(Shell::ViewContext const&, bool, Game::GameEventPtr const& game, Game::EventRoundPtr const&,
        Game::RoundGroupPtr const&) override
    {
        _isCreatingGame = game->Id() == 0;
        if (BeginsAnew())
            _name->Begin(game->Name());
        else
            _name->Follow(game->Name());
    }

    void OnTournamentChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const&, Game::RoundGroupPtr const&) override
    {
        if (!_isCreatingGame)
            _name->Follow(game->Name());
    }

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Back(); }

    Task<> OnClick_Next()
    {
        if (!_name->Validate())
            co_return;
        auto error = TryCreateOrUpdateCurrentGame();
        bool const isConfigured = GameManager::Current()->IsConfigured();
        if (!error && isConfigured)
            error = co_await _sending.Only(GameManager::ForceRefreshCurrentGame());
        if (error)
            co_return EventScreens::ShowAndReport(error, "MultiroundCreationView::OnClick_Next");
        if (isConfigured)
            Router::History().Clear(/*keepLatest=*/false);
        Router::Next(isConfigured ? "/multiround/landingpage" : "/multiround/description");
    }

    ErrorPtr TryCreateOrUpdateCurrentGame()
    {
        auto const user = Shell::SignedInUser();
        if (!user)
            return Error::ServiceNotFound();
        if (_isCreatingGame) {
            auto const game = UserTournamentUtils::CreateTournament(*user, _name->Text());
            GameManager::SetGame(game, /*round=*/nullptr, /*group=*/nullptr, /*invokeEvents=*/false);
        } else if (GameManager::Current()->RoundTemplate) {
            GameManager::Current()->SetName(_name->Text());
        } else {
            return Error::InvalidGame();
        }
        return nullptr;
    }

    void OnClick_Back()
    {
        if (_isCreatingGame || !GameManager::Current()->IsConfigured())
            GameManager::Clear();
        Router::PreviousOrDefault();
    }

    Handle<DraftField> _name;

    bool _isCreatingGame = false;
    Stage::LatestLoad _sending{this};
};

MemberTable const& MultiroundCreationView::Members()
{
    static auto const table = MemberTable::Of<MultiroundCreationView, MultiroundViewLayer>({
        Field<&MultiroundCreationView::_name>(),
        Handler<&MultiroundCreationView::OnClick_Next>(),
        Handler<&MultiroundCreationView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundCreationView>("MultiroundCreationView");

}
