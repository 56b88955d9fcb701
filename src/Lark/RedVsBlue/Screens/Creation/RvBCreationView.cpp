#include "Core/ViewInterfaces.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/RedVsBlue/Screens/RvBGameView.h"
#include "Lark/RedVsBlue/Services/RvBUtils.h"
#include "Lark/Results/Services/UserRoundsService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/SignedInUser.h"
#include "Lark/Tournaments/Screens/Creation/DraftField.h"
#include "Lark/Tournaments/Screens/EventScreens.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::RedVsBlue {

namespace EventScreens = Tournaments::EventScreens;

// Asks for a new event's name, and makes the event on the server.
class RvBCreationView final : public RvBGameView, public IAndroidBackButtonOverride {
public:
    static MemberTable const& Members();

private:
    static GameSession::RvBService& Events() { return Services::Need<GameSession::GameService>().RvBService; }

    void OnEventOpen(Shell::ViewContext const&, bool, Game::SuperGameEventPtr const&) override
    {
        if (!BeginsAnew())
            return _name->Follow(CurrentSuperGame()->Name());
        _draft = nullptr;
        EventScreens::LeaveEvent(); // Or the event that was last looked at would be renamed.
        _name->Begin("");
    }

    void OnCurrentSuperGameChanged(Game::SuperGameEventPtr const& superGame) override
    {
        _name->Follow(superGame->Name());
    }

    bool AllowClose() const override { return false; }
    void OnBackNavigationRequested() override { OnClick_Back(); }

    Task<> OnClick_Next()
    {
        if (!_name->Validate())
            co_return;
        auto const error = co_await _sending.Only(CreateOrRename());
        if (error)
            EventScreens::ShowAndReport(error, "RvBCreationView::OnClick_Next");
        else
            Shell::Router::Next("/rvb/description");
    }

    Task<ErrorPtr> CreateOrRename()
    {
        if (!Shell::SignedInUser())
            co_return Error::ServiceNotFound();
        auto event = CurrentSuperGame();
        if (event->Id() == 0) {
            if (!_draft)
                _draft = RvBUtils::CreateSuperGame(_name->Text(), /*isPrivate=*/false);
            event = _draft;
        }
        event->SetName(_name->Text());
        co_return co_await Events().SyncSuperGame(event);
    }

    void OnClick_Back()
    {
        auto const current = CurrentSuperGame();
        // The server may have the draft too, although its answer hasn't come.
        auto const event = current->Id() == 0 && _draft ? _draft : current;
        if (event->Id() != 0 && !event->IsConfigured())
            Services::Need<Results::UserRoundsService>().GamesAPI.GiveUp(event->Id());
        EventScreens::LeaveEvent();
        Shell::Router::PreviousOrDefault();
    }

    Handle<Tournaments::DraftField> _name;

    Game::SuperGameEventPtr _draft; // Kept, so that a second attempt after a lost answer makes no second event.
    Stage::LatestLoad _sending{this};
};

MemberTable const& RvBCreationView::Members()
{
    static auto const table = MemberTable::Of<RvBCreationView, RvBGameView>({
        Field<&RvBCreationView::_name>(),
        Handler<&RvBCreationView::OnClick_Next>(),
        Handler<&RvBCreationView::OnClick_Back>(),
    });
    return table;
}

static auto const Registered = Stage::ComponentType::Add<RvBCreationView>("RvBCreationView");

}
