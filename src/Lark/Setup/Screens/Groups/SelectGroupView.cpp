#include "Core/Hub.h"
#include "Lark/GameSession/Screens/GameView.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameRouting.h"
#include "Lark/GameSession/Services/GameScoringUtils.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Setup/Screens/Groups/SelectGroupBase.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Stage/Templates/ComponentType.h"

namespace Lark::Setup {

using namespace Game;
using namespace GameSession;

// Chooses the group of a single round that the user scores for.
class SelectGroupView final : public GameSession::GameView {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<SelectGroupView, GameView>({
            Field<&SelectGroupView::_selectGroup>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool, GameEventPtr const& game, EventRoundPtr const& round,
        RoundGroupPtr const& group) override
    {
        _viewMode = context.GetParamOrDefault("mode");
        _selectGroup->Initialize(
            game, round, group, [this](RoundGroupPtr const& chosen) { OnClick_Select(*chosen); },
            /*allowGroupEdit=*/true);
    }

    void OnCurrentGameChanged(GameEventPtr const& game, EventRoundPtr const& round, RoundGroupPtr const& group) override
    {
        _selectGroup->UpdateView(game, round, group);
    }

    void OnClose() override { _selectGroup->Cleanup(); }

    void OnClick_Select(RoundGroup const& group)
    {
        GameManager::SetSelectedGroup(group.Id());
        GameManager::SetCurrentHole(GameScoringUtils::GetFirstHoleWithoutScore(
            GameManager::Current(), GameManager::CurrentRound(), GameManager::CurrentGroup()));
        Hub::Publish(group.Id());
        if (_viewMode == "join")
            Services::Need<GameService>().Routing.RouteToEnterScore();
        else
            Shell::Router::PreviousOrDefault();
    }

    Handle<SelectGroupBase> _selectGroup;
    std::string _viewMode;
};

static auto const Registered = Stage::ComponentType::Add<SelectGroupView>("SelectGroupView");

}
