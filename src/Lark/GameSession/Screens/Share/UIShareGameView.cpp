#include "Core/TaskUtils.h"
#include "Lark/Analytics/AdjustManager.h"
#include "Lark/Game/Model/Operations/TournamentUtils.h"
#include "Lark/GameSession/Services/GameAnalytics.h"
#include "Lark/GameSession/Services/GameManager.h"
#include "Lark/GameSession/Services/GameService.h"
#include "Lark/Media/Services/SharingService.h"
#include "Lark/Shell/Navigation/Router.h"
#include "Lark/Shell/Navigation/ViewBase.h"
#include "Lark/Texts/ScriptLocalization.h"
#include "Stage/Templates/ComponentType.h"
#include "Stage/Text/Label.h"

namespace Lark::GameSession {

using namespace Stage;

// Passes on the codes with which others join a game or follow it.
class UIShareGameView final : public Shell::ViewBase {
public:
    static MemberTable const& Members()
    {
        static auto const table = MemberTable::Of<UIShareGameView, ViewBase>({
            Field<&UIShareGameView::_gameCode>(),
            Field<&UIShareGameView::_viewCode>(),
            Field<&UIShareGameView::_shareGameCodeElement>(),
            Handler<&UIShareGameView::OnClick_ShareJoinCode>(),
            Handler<&UIShareGameView::OnClick_ShareViewCode>(),
            Handler<&UIShareGameView::OnClick_ShareLeaderBoardLink>(),
            Handler<&UIShareGameView::OnClick_Back>(),
        });
        return table;
    }

private:
    void OnOpen(Shell::ViewContext const& context, bool) override
    {
        auto const game = GameManager::Current();
        _shareGameCodeElement->SetActive(game->Id() != 0 && !game->Competition.IsActive()
            && !Game::TournamentUtils::IsBusinessTournament(game.get()));
        _gameCode->SetText(context.GetParamOrDefault("gamecode"));
        _viewCode->SetText(context.GetParamOrDefault("viewcode"));
    }

    void OnClick_ShareJoinCode() { Share("ShareJoinCode", _gameCode->Text(), "share_joincode", "ShareJoinCode"); }
    void OnClick_ShareViewCode() { Share("ShareViewCode", _viewCode->Text(), "share_viewcode", "ShareViewCode"); }

    void OnClick_ShareLeaderBoardLink()
    {
        auto const link = Services::Need<Analytics::AdjustManager>().GenerateLink(
            Analytics::TrackerCode::LeaderboardShare, "/leaderboards/link/" + _viewCode->Text());
        Share("ShareLeaderboardLink", link, "share_leaderboard_link", "ShareLeaderboardDeeplink");
    }

    void OnClick_Back() { Shell::Router::PreviousOrDefault(); }

    static void Share(char const* term, std::string const& value, char const* source, char const* event)
    {
        TaskUtils::Forget(Media::SharingService::Share(Texts::ScriptLocalization::Get(term, "{0}", value), source));
        Services::Need<GameService>().Analytics.Log(event);
    }

    Handle<Label> _gameCode;
    Handle<Label> _viewCode;
    Handle<Node> _shareGameCodeElement;
};

static auto const Registered = ComponentType::Add<UIShareGameView>("UIShareGameView");

}
