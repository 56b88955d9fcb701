#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/Creation/DraftField.h"
#include "Lark/Tournaments/Screens/MultiroundViewLayer.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::Tournaments {

using Shell::Router;

// The second step of a new tournament, and the editor of a finished one's description.
class MultiroundDescriptionView final : public MultiroundViewLayer {
public:
    static MemberTable const& Members();

private:
    void OnTournamentOpen(Shell::ViewContext const&, bool, Game::GameEventPtr const& game, Game::EventRoundPtr const&,
        Game::RoundGroupPtr const&) override
    {
        if (BeginsAnew())
            _description->Begin(game->Description(), game->IsConfigured() ? 0 : game->Id());
        else
            _description->Follow(game->Description());
        _doneText->SetTerm(game->IsConfigured() ? "Done" : "Next");
    }

    void OnTournamentChanged(
        Game::GameEventPtr const& game, Game::EventRoundPtr const&, Game::RoundGroupPtr const&) override
    {
        _description->Follow(game->Description());
    }

    void OnClick_Next()
    {
        auto const game = GameSession::GameManager::Current();
        game->SetDescription(_description->Text());
        if (game->IsConfigured())
            Router::History().Clear(/*keepLatest=*/false);
        Router::Next(game->IsConfigured() ? "/multiround/landingpage" : "/multiround/gameformat/selection/primary");
    }

    void OnClick_Cancel() { Router::PreviousOrDefault(); }

    Handle<DraftField> _description;
    Handle<Stage::Label> _doneText;
};

MemberTable const& MultiroundDescriptionView::Members()
{
    static auto const table = MemberTable::Of<MultiroundDescriptionView, MultiroundViewLayer>({
        Field<&MultiroundDescriptionView::_description>(),
        Field<&MultiroundDescriptionView::_doneText>(),
        Handler<&MultiroundDescriptionView::OnClick_Next>(),
        Handler<&MultiroundDescriptionView::OnClick_Cancel>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<MultiroundDescriptionView>("MultiroundDescriptionView");

}
