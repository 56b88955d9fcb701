#include "Core/TaskUtils.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/Setup/Screens/Contests/ContestHolePicker.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

// The contests of a single round.
class ContestSetupView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<ContestSetupView, GameView>({
            Field<&ContestSetupView::_picker>(),
            Handler<&ContestSetupView::OnClick_Previous>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const&, bool, Game::GameEventPtr const& game, Game::EventRoundPtr const& round,
        Game::RoundGroupPtr const&) override
    {
        _picker->Setup(game, round);
    }

    // An answer of the server replaces the round that the picker edits.
    void OnCurrentGameChanged(
        Game::GameEventPtr const&, Game::EventRoundPtr const& round, Game::RoundGroupPtr const&) override
    {
        _picker->Update(round);
    }

    void OnClose() override
    {
        _picker->Clear();
        TaskUtils::Forget(GameSession::GameManager::ForceIndependentSync());
    }

    void OnClick_Previous() { Shell::Router::PreviousOrDefault(); }

    Handle<ContestHolePicker> _picker;
};

static auto const Registered = Stage::ComponentType::Add<ContestSetupView>("ContestSetupView");

}
