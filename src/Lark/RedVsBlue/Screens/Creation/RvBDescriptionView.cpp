#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/RvBGameView.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Tournaments/Screens/Creation/DraftField.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::RedVsBlue {

using Shell::Router;

// The last step of a new event, and the editor of a finished one's description.
class RvBDescriptionView final : public RvBGameView {
public:
    static MemberTable const& Members();

private:
    void OnEventOpen(Shell::ViewContext const&, bool, Game::SuperGameEventPtr const& superGame) override
    {
        if (BeginsAnew())
            _description->Begin(superGame->Description(), superGame->IsConfigured() ? 0 : superGame->Id());
        else
            _description->Follow(superGame->Description());
        _doneText->SetTerm(superGame->IsConfigured() ? "Done" : "Next");
        _backIcon->SetIcon(superGame->IsConfigured() ? "close" : "arrow_back");
    }

    void OnCurrentSuperGameChanged(Game::SuperGameEventPtr const& superGame) override
    {
        _description->Follow(superGame->Description());
    }

    void OnClick_Next()
    {
        auto const event = CurrentSuperGame();
        event->SetDescription(_description->Text());
        if (event->Id() != 0 && !event->IsConfigured()) {
            event->SetIsConfigured(true);
            Services::Need<GameSession::GameService>().Analytics.TrackRvBTournamentCreated(event);
        }
        Router::History().Clear(/*keepLatest=*/false);
        Router::Next("/rvb/landingpage");
    }

    void OnClick_Cancel() { Router::PreviousOrDefault(); }

    Handle<Tournaments::DraftField> _description;
    Handle<Stage::Label> _doneText;
    Handle<Stage::Label> _backIcon;
};

MemberTable const& RvBDescriptionView::Members()
{
    static auto const table = MemberTable::Of<RvBDescriptionView, RvBGameView>({
        Field<&RvBDescriptionView::_description>(),
        Field<&RvBDescriptionView::_doneText>(),
        Field<&RvBDescriptionView::_backIcon>(),
        Handler<&RvBDescriptionView::OnClick_Next>(),
        Handler<&RvBDescriptionView::OnClick_Cancel>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBDescriptionView>("RvBDescriptionView");

}
